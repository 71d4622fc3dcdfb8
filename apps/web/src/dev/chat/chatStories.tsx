import type { GalleryStory } from '../story'
import { AttachmentStatesStory } from './AttachmentStatesStory'
import { ChatLogStory } from './ChatLogStory'
import { ChatScrollerStory } from './ChatScrollerStory'
import { CodeBlockStory } from './CodeBlockStory'
import { CommandPaletteStory } from './CommandPaletteStory'
import { ComposerStatesStory } from './ComposerStatesStory'
import { ComposerStory } from './ComposerStory'
import { MessageActionsStory } from './MessageActionsStory'
import { MessageStatesStory } from './MessageStatesStory'
import { MessageStory } from './MessageStory'
import { PollStatesStory } from './PollStatesStory'
import { PollStory } from './PollStory'
import { ReactionStory } from './ReactionStory'
import { SystemMessageStory } from './SystemMessageStory'
import { VoiceMessageStory } from './VoiceMessageStory'

export const CHAT_STORIES: readonly GalleryStory[] = [
  { id: 'Message', group: 'Chat', title: 'Message', render: () => <MessageStory /> },
  { id: 'MessageStates', group: 'Chat', title: 'Message · durumlar', render: () => <MessageStatesStory /> },
  { id: 'MessageActions', group: 'Chat', title: 'MessageActions', render: () => <MessageActionsStory /> },
  { id: 'Reaction', group: 'Chat', title: 'Reaction', render: () => <ReactionStory /> },
  { id: 'ImageAttachment', group: 'Chat', title: 'ImageAttachment', render: () => null },
  { id: 'FileAttachment', group: 'Chat', title: 'FileAttachment', render: () => null },
  { id: 'LinkEmbed', group: 'Chat', title: 'LinkEmbed', render: () => null },
  { id: 'CodeBlock', group: 'Chat', title: 'CodeBlock', render: () => <CodeBlockStory /> },
  { id: 'AttachmentStates', group: 'Chat', title: 'Ekler · durumlar', render: () => <AttachmentStatesStory /> },
  { id: 'Poll', group: 'Chat', title: 'Poll', render: () => <PollStory /> },
  { id: 'PollStates', group: 'Chat', title: 'Poll · çoklu seçim ve sona erdi', render: () => <PollStatesStory /> },
  { id: 'VoiceMessage', group: 'Chat', title: 'VoiceMessage', render: () => <VoiceMessageStory /> },
  { id: 'SystemMessage', group: 'Chat', title: 'SystemMessage', render: () => <SystemMessageStory /> },
  { id: 'TypingIndicator', group: 'Chat', title: 'TypingIndicator', render: () => null },
  { id: 'Composer', group: 'Chat', title: 'Composer', render: () => <ComposerStory /> },
  { id: 'ComposerStates', group: 'Chat', title: 'Composer · durumlar', render: () => <ComposerStatesStory /> },
  { id: 'SlashCommands', group: 'Chat', title: 'SlashCommands', render: () => null },
  { id: 'CommandPalette', group: 'Navigation', title: 'Komut paleti', render: () => <CommandPaletteStory /> },
  { id: 'ChatLog', group: 'Screens', title: 'ChatLog · Master Chat', render: () => <ChatLogStory /> },
  { id: 'ChatScroller', group: 'Chat', title: 'Canlı sohbet · ChatScroller', render: () => <ChatScrollerStory /> },
]
