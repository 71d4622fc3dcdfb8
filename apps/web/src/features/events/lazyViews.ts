import { lazyComponent } from '../../core/frame/lazyCode'

/** Loaded with its texts when it is first shown; see `browser/EventBrowser` for its properties. */
export const EventBrowser = lazyComponent(
  () => import('./browser/EventBrowser').then((module) => module.EventBrowser),
  ['events', 'community'],
)
