/** What the rest of the application may use of chat. Screens arrive through the lazy tables. */
export { ChatView } from './lazyViews'
export { LinkGuardDialog } from './markdown/LinkGuardDialog'
export { openGuardedLink } from './markdown/linkGuard'
export { Markdown, type MarkdownProps } from './markdown/Markdown'
export { type MarkdownEnv, MarkdownEnvProvider, markdownEnv, useMarkdownEnv } from './markdown/markdownEnv'
export { RichText, type RichTextProps } from './markdown/RichText'
export { useMessageStore } from './messages/messageStore'
export type { ChatViewProps } from './view/ChatView'
