import { lazyComponent } from '../../../core/frame/lazyCode'

/** The ratings of one session; see `RatingModal` for its properties. */
export const RatingModal = lazyComponent(() => import('./RatingModal').then((module) => module.RatingModal), ['arena'])
