import { lazyComponent } from '../../core/frame/lazyCode'

/** A whole conversation, loaded with its texts when it is first shown; see `view/ChatView` for its properties. */
export const ChatView = lazyComponent(async () => {
  const [{ ChatView }, { installThreadSync }] = await Promise.all([
    import('./view/ChatView'),
    import('./threads/threadSync'),
  ])
  installThreadSync()
  return ChatView
}, ['chat', 'social', 'notifications'])

/** The posts of a forum channel; see `forum/ForumPostList` for its properties. */
export const ForumPostList = lazyComponent(async () => {
  const [{ ForumPostList }, { installThreadSync }] = await Promise.all([
    import('./forum/ForumPostList'),
    import('./threads/threadSync'),
  ])
  installThreadSync()
  return ForumPostList
}, ['chat', 'threads'])

/** A thread in any place, or a post of a forum; see `threads/ThreadView` for its properties. */
export const ThreadView = lazyComponent(
  () => import('./threads/ThreadView').then((module) => module.ThreadView),
  ['chat', 'threads'],
)
