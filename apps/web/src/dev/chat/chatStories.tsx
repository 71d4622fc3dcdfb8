/*
 * Lists the chat stories for the gallery, each with an id, a group, a title and a function that
 * draws it. Stories that need state are components of their own, so their hooks run inside that
 * component and not in whatever calls `render`. Those that just need fixed props are written in
 * place. Nothing is drawn while the list is built, because each entry holds a function and not an
 * element.
 */
import { FileAttachment, ImageAttachment, ImageGrid, TypingIndicator } from '@kelva/ui'
import { doNothing } from '../sample/doNothing'
import { SAMPLE_LINK_EMBED } from '../sample/media'
import { people } from '../sample/people'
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
import { SlashCommandsStory } from './SlashCommandsStory'
import { SystemMessageStory } from './SystemMessageStory'
import { VoiceMessageStory } from './VoiceMessageStory'

/**
 * Sizes are passed in bytes, so 148 × `MIB` is 155,189,248.
 */
const MIB = 1024 * 1024
/**
 * Plain names, because the indicator takes strings and not people. The order matters: the story
 * cuts its rows from the front of this array.
 */
const TYPING = [people.lavo, people.nuve, people.pirel].map((person) => person.name)

/** Messages with all that they carry, and what one writes them with. */
export const CHAT_STORIES: readonly GalleryStory[] = [
  { id: 'Message', group: 'Chat', title: 'Message', render: () => <MessageStory /> },
  { id: 'MessageStates', group: 'Chat', title: 'Message · durumlar', render: () => <MessageStatesStory /> },
  { id: 'MessageActions', group: 'Chat', title: 'MessageActions', render: () => <MessageActionsStory /> },
  { id: 'Reaction', group: 'Chat', title: 'Reaction', render: () => <ReactionStory /> },
  {
    id: 'ImageAttachment',
    group: 'Chat',
    title: 'ImageAttachment',
    // The single image gets a width and a caption, while the grid gets nothing but its items. The
    // images are chosen by the name of an artwork, so the story loads no picture by address.
    render: () => (
      <div className="qv-stage">
        <ImageAttachment art="peaks" width={400} meta="elden-ring-manzara.png · 2560×1440" />
        <ImageGrid items={[{ art: 'aurora' }, { art: 'forest' }, { art: 'ocean' }]} />
      </div>
    ),
  },
  {
    id: 'FileAttachment',
    group: 'Chat',
    title: 'FileAttachment',
    // Two stages of a file: the first is complete and offers a download, the second is 62 percent
    // through and offers to cancel. `doNothing` fills the handlers, since the story has no real
    // transfer to act on.
    render: () => (
      <div className="qv-stage col">
        <FileAttachment name="turnuva-kurallari.pdf" size={2.4 * MIB} onDownload={doNothing} />
        <FileAttachment name="montaj-final.mp4" size={148 * MIB} progress={62} onCancel={doNothing} />
      </div>
    ),
  },
  {
    id: 'LinkEmbed',
    group: 'Chat',
    title: 'LinkEmbed',
    // `SAMPLE_LINK_EMBED` is a ready-made node and not a component, so it is placed as a value and
    // just needs the stage around it.
    render: () => <div className="qv-stage">{SAMPLE_LINK_EMBED}</div>,
  },
  { id: 'CodeBlock', group: 'Chat', title: 'CodeBlock', render: () => <CodeBlockStory /> },
  { id: 'AttachmentStates', group: 'Chat', title: 'Ekler · durumlar', render: () => <AttachmentStatesStory /> },
  { id: 'Poll', group: 'Chat', title: 'Poll', render: () => <PollStory /> },
  { id: 'PollStates', group: 'Chat', title: 'Poll · çoklu seçim ve sona erdi', render: () => <PollStatesStory /> },
  { id: 'VoiceMessage', group: 'Chat', title: 'VoiceMessage', render: () => <VoiceMessageStory /> },
  { id: 'SystemMessage', group: 'Chat', title: 'SystemMessage', render: () => <SystemMessageStory /> },
  {
    id: 'TypingIndicator',
    group: 'Chat',
    title: 'TypingIndicator',
    // One row each for one, two and three people, as the wording may depend on the number: a count
    // of 2 takes the first two names of `TYPING`. A further row would need a further name there,
    // or it would repeat the row before it.
    render: () => (
      <div className="qv-stage col">
        {[1, 2, 3].map((count) => (
          <TypingIndicator key={count} names={TYPING.slice(0, count)} />
        ))}
      </div>
    ),
  },
  { id: 'Composer', group: 'Chat', title: 'Composer', render: () => <ComposerStory /> },
  { id: 'ComposerStates', group: 'Chat', title: 'Composer · durumlar', render: () => <ComposerStatesStory /> },
  { id: 'SlashCommands', group: 'Chat', title: 'SlashCommands', render: () => <SlashCommandsStory /> },
  { id: 'CommandPalette', group: 'Navigation', title: 'Komut paleti', render: () => <CommandPaletteStory /> },
  { id: 'ChatLog', group: 'Screens', title: 'ChatLog · Master Chat', render: () => <ChatLogStory /> },
  { id: 'ChatScroller', group: 'Chat', title: 'Canlı sohbet · ChatScroller', render: () => <ChatScrollerStory /> },
]
