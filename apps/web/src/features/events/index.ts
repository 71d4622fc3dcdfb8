/** What the rest of the application may use of events. Screens are loaded through the lazy tables. */
export type { EventBrowserProps } from './browser/EventBrowser'
export { EventBrowser } from './lazyViews'
