import { lazyComponent } from '../../core/frame/lazyCode'

/** Loaded with its texts when it is first shown; for its props see `browser/EventBrowser`. */
export const EventBrowser = lazyComponent(
  () => import('./browser/EventBrowser').then((module) => module.EventBrowser),
  ['events', 'community'],
)
