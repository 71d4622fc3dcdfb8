/*
 * Turns one message record into a row: a context menu around a message frame that holds the body,
 * attachments, reactions and action buttons. The record is first reduced to a few facts, namely
 * the reader's rights, the source of a crosspost and whether the row can be acted on, and these
 * decide which handlers are passed down. An action is withheld by passing undefined in place of
 * its handler. Presses travel separately: the capture handlers note in a ref where the press
 * landed, and the menu reads that ref when it is asked for its entries.
 */
import type { LocaleCode, MessageRecord } from '@kelva/contract/records'
import { MessageFlags } from '@kelva/contract/tables'
import { Badge, Button, ContextMenu, Icon, isOwnEvent, Message, Tooltip } from '@kelva/ui'
import { type SyntheticEvent, useRef } from 'react'
import { isGifUrl } from '../../../core/markup/gifUrl'
import { formatDateTimeLong } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { MessageAttachments } from '../attachments/MessageAttachments'
import { GifMessage } from '../emoji/GifMessage'
import { Markdown } from '../markdown/Markdown'
import { type ChatActions, useChatActions } from '../view/chatActions'
import { crosspostSource } from './authors'
import { MessageEditBox } from './MessageEditBox'
import type { MessageRowProps } from './MessageRow'
import { type MessageRights, messageMenu, messageRights } from './messageMenu'
import { CrosspostSourceLine, FilmStamp } from './SourceLines'
import { useQuoteText } from './useQuoteText'
import { useReactionItems } from './useReactionItems'
import { type NameOf, useShownName } from './useShownName'

/** A message younger than this, in ms, may come in with a motion. */
const NEW_MS = 5000

/** A message that a person wrote. */
export function UserMessage(props: MessageRowProps) {
  const { row, author, replyAuthor, editing, meId, perms, quick, developerMode, compact, locale, nameOf } = props
  const message = row.msg
  const { t } = useI18nNamespace('chat')
  const actions = useChatActions()
  const element = useRef<HTMLElement>(null)
  // This hook and the next run for deleted messages too, because hooks must be called in the same
  // order on each render; the JSX below drops the reactions of a deleted message.
  const reactions = useReactionItems(message.reactions)
  const quote = useQuoteText(message.reference)

  // Worked out once here and handed to the menu, the attachments and the publish area, so that
  // they agree on what the reader may do.
  const rights = messageRights(message, meId, perms)
  const source = crosspostSource(message)
  const { reference, thread } = message
  // A local message has no place for replies or reactions yet: a failed one is handled through
  // failedActions and the short menu for local messages. An open editor also takes the action
  // buttons away.
  const interactive = !message.local && !message.deleted && !editing
  const mayReact = perms.react && interactive
  // A function, not a list, so the entries are built from the state at the time of the call. The
  // context menu and the "more" button share it.
  const menu = () =>
    messageMenu({
      t,
      message,
      rights,
      perms,
      quick,
      developerMode,
      actions,
      // Read when called, since the ref is still null while the first render runs.
      element: () => element.current,
    })
  /**
   * Set where somebody presses: the author's name or picture has the menu of that person. Not for fingers, whose press
   * browsers move to a button beside it: the first line of a message would have the menu of the name above it.
   */
  const pressedAuthor = useRef<HTMLElement | null>(null)
  // Runs in the capture phase, before handlers deeper in the row, and for both pointerdown and
  // contextmenu, so the ref is set before the menu asks for it. Each own press overwrites the last
  // one: pressing the name and then the text leaves null, and the message's menu comes back.
  function rememberPressed(event: SyntheticEvent) {
    // A click in the open menu is not a click on the message.
    if (!isOwnEvent(event)) return
    const isFinger = (event.nativeEvent as PointerEvent).pointerType === 'touch'
    // The press may land on a child, such as the image within the picture, so the search climbs to
    // the nearest matching ancestor. It gives null anywhere else in the row.
    const author = (event.target as Element).closest<HTMLElement>('.qv-msg-name, .qv-msg-avatar')
    pressedAuthor.current = isFinger ? null : author
  }
  // Both halves are needed: a message without an author record has no person to show a menu for,
  // even if its name was pressed, and falls back to the message's menu.
  const contextMenu = () =>
    message.author && pressedAuthor.current ? actions.userMenu(message.author, pressedAuthor.current) : menu()
  const pickReaction = (part: HTMLElement) => {
    if (element.current) actions.openReactionPicker(message, element.current, part)
  }

  return (
    <ContextMenu label={t('menu.label')} items={contextMenu}>
      <Message
        ref={element}
        id={`msg-${message.id}`}
        onPointerDownCapture={rememberPressed}
        onContextMenuCapture={rememberPressed}
        data-msg-id={message.id}
        className={[compact && 'is-compact', perms.announcement && !row.cont && 'is-announcement']
          .filter(Boolean)
          .join(' ')}
        author={author.person}
        timestamp={new Date(message.createdAt)}
        cont={row.cont}
        mention={props.mention}
        highlight={props.highlight}
        reply={
          reference
            ? {
                author: replyAuthor ?? { id: 'unknown', name: t('reply.unknown') },
                text: quote,
                onClick: reference.deleted ? undefined : () => actions.jump(reference.id),
              }
            : undefined
        }
        badge={source ? { label: t('announce.badge'), tone: 'accent' } : author.badge}
        bot={!!message.author?.bot && !message.webhookId}
        webhook={!!message.webhookId && !source}
        state={message.deleted ? 'deleted' : message.local}
        isNew={!!message.live && Date.now() - Date.parse(message.createdAt) < NEW_MS}
        attachments={
          !message.deleted && (
            <>
              <Attachments message={message} rights={rights} props={props} actions={actions} />
              {perms.announcement && <PublishArea message={message} rights={rights} actions={actions} />}
            </>
          )
        }
        reactions={message.deleted ? undefined : reactions}
        onToggleReaction={mayReact ? (key) => actions.react(message, key) : undefined}
        onAddReaction={mayReact ? pickReaction : undefined}
        onAuthorClick={
          message.author ? (person, event) => actions.userClick(person.id, event.currentTarget) : undefined
        }
        failedActions={{ onRetry: () => actions.retry(message), onDelete: () => actions.discard(message) }}
        actions={
          interactive
            ? {
                quick: perms.react ? quick : [],
                onQuickReact: (emoji) => actions.react(message, emoji),
                onReact: perms.react ? pickReaction : undefined,
                onReply: perms.send ? () => actions.reply(message) : undefined,
                // An existing thread is opened instead of starting a second one. The handler is
                // passed in either case; that no thread can be started is told by the hint below.
                onThread: () => (thread ? actions.openThread(thread.id) : actions.startThread(message)),
                threadLabel: thread ? t('menu.openThread') : undefined,
                threadDisabledHint: thread || rights.threadable ? undefined : t('thread.cannotCreate'),
                moreItems: menu,
              }
            : undefined
        }
      >
        {!message.deleted && !editing && (
          <>
            {typeof message.mediaTsMs === 'number' && <FilmStamp ms={message.mediaTsMs} />}
            {source && <CrosspostSourceLine source={source} />}
          </>
        )}
        <Body message={message} editing={editing} locale={locale} nameOf={nameOf} />
      </Message>
    </ContextMenu>
  )
}

interface BodyProps {
  message: MessageRecord
  editing: boolean
  locale: LocaleCode
  nameOf: NameOf
}

/**
 * The order of the cases matters: a message deleted while its editor is open shows the tombstone,
 * not the editor. Content counts as a GIF when isGifUrl accepts the whole text.
 */
function Body({ message, editing, locale, nameOf }: BodyProps) {
  const { content, deleted } = message
  if (deleted) return <Tombstone message={message} nameOf={nameOf} />
  if (editing) return <MessageEditBox message={message} />
  // Built once and placed by each branch below: after the GIF, at the end of the Markdown, or
  // alone.
  const marks = <Marks message={message} locale={locale} />
  if (isGifUrl(content)) {
    return (
      <>
        <GifMessage url={content} />
        {marks}
      </>
    )
  }
  // Empty content, as with a message of attachments alone, still shows its marks.
  return content ? <Markdown content={content} trailing={marks} /> : marks
}

function Tombstone({ message, nameOf }: Pick<BodyProps, 'message' | 'nameOf'>) {
  const { t } = useI18nNamespace('chat')
  // Names whoever deleted the message and falls back to its author when that is not recorded. If a
  // moderator with id 5 removed a message by 8, the name is that of 5.
  const name = useShownName(nameOf, message.deleted?.by ?? message.author?.id)
  return (
    <span className="qv-msg-tombstone">
      <Icon name="delete" size={16} />
      {t('deleted.by', { name })}
    </span>
  )
}

/** Edited, pinned. */
function Marks({ message, locale }: Pick<BodyProps, 'message' | 'locale'>) {
  const { t } = useI18nNamespace('chat')
  return (
    <>
      {message.editedAt && (
        <Tooltip content={t('edited.at', { date: formatDateTimeLong(Date.parse(message.editedAt), locale) })}>
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip opens with the focus */}
          <span className="qv-msg-edited" tabIndex={0}>
            {t('edited.mark')}
          </span>
        </Tooltip>
      )}
      {message.pinned && (
        <Tooltip content={t('pinned.mark')}>
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip opens with the focus */}
          <span className="qv-msg-pinmark" role="img" aria-label={t('pinned.mark')} tabIndex={0}>
            <Icon name="pin" size={14} />
          </span>
        </Tooltip>
      )}
    </>
  )
}

interface PartProps {
  message: MessageRecord
  rights: MessageRights
  actions: ChatActions
}

/**
 * A local message gets neither poll handlers nor a way to open a thread. Ending a poll is open to
 * its author and to those who may manage, while showResults is set for the author alone.
 */
function Attachments({ message, rights, props, actions }: PartProps & { props: MessageRowProps }) {
  const { locale, perms } = props
  return (
    <MessageAttachments
      attachments={message.attachments}
      embeds={message.embeds}
      poll={message.poll}
      thread={message.thread}
      locale={locale}
      onOpenMedia={(attachmentId) => actions.openMedia(message.id, attachmentId)}
      onOpenThread={message.local ? undefined : actions.openThread}
      pollHandlers={
        message.local
          ? undefined
          : {
              onVote: (optionIds) => actions.vote(message, optionIds),
              // Withdrawing is a vote with no options, so both ways go through the same action.
              onUnvote: () => actions.vote(message, []),
              onEnd: rights.mine || perms.manage ? () => actions.endPoll(message) : undefined,
              showResults: rights.mine,
            }
      }
    />
  )
}

/** Under an announcement: the button that publishes it to the followers of the channel. */
function PublishArea({ message, rights, actions }: PartProps) {
  const { t } = useI18nNamespace('chat')
  // Has to come before the check of the right: publishable is false once this flag is set, so in
  // the other order the badge would not appear.
  if (message.flags & MessageFlags.CROSSPOSTED) {
    return (
      <div className="chat-publish">
        <Badge tone="outline" icon="check">
          {t('announce.published')}
        </Badge>
      </div>
    )
  }
  if (!rights.publishable) return null
  return (
    <div className="chat-publish">
      <Button size="sm" variant="secondary" icon="announcement" onClick={() => actions.crosspost(message)}>
        {t('announce.publish')}
      </Button>
    </div>
  )
}
