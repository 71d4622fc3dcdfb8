/*
 * Puts the thread list and the creation dialog behind dynamic imports, so their code loads
 * separately.
 */
import { lazyComponent } from '../../../core/frame/lazyCode'

export const ThreadsPanel = lazyComponent(
  () => import('./ThreadsPanel').then((module) => module.ThreadsPanel),
  ['threads'],
)
export const CreateThreadDialog = lazyComponent(
  () => import('./CreateThreadDialog').then((module) => module.CreateThreadDialog),
  ['threads'],
)
