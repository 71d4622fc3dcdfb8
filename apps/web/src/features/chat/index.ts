/** What the rest of the application may use of chat. Screens arrive through the lazy tables. */

export { MessagePollCard } from './attachments/MessagePollCard'
export { ChatView, ForumPostList, ThreadView } from './lazyViews'
export { Markdown, type MarkdownProps } from './markdown/Markdown'
export { type MarkdownEnv, MarkdownEnvProvider, markdownEnv, useMarkdownEnv } from './markdown/markdownEnv'
export { RichText, type RichTextProps } from './markdown/RichText'
export { pollAfterVote } from './messages/windowChanges'
export { SystemRow } from './rows/SystemRow'
export type { ThreadMode } from './threads/ThreadView'
export { useThreadStore } from './threads/threadStore'
export { votePoll } from './view/api'
export type { ChatViewProps } from './view/ChatView'
export { type MediaStamp, MediaStampContext } from './view/chatActions'
