/*
 * Joins the draft, uploads, suggestions, commands, pickers and voice notes around one text box,
 * and decides what becomes of the text when it is submitted. Typed text goes into the draft.
 * Submitting checks the uploads, tries the text as a command, puts mentions in the place of picked
 * names, and only then empties the box and hands the message to the sender. The sender gets
 * restore, which can put a refused text back together with its reply. The reply itself belongs to
 * the parent and changes only through onReplyChange.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake, User } from '@kelva/contract/records'
import { Composer, claimFocus, useCoarsePointer, useToast } from '@kelva/ui'
import { PRIMARY_KEY } from '@kelva/ui/primaryKey'
import { type KeyboardEvent, type Ref, useContext, useImperativeHandle, useRef, useState } from 'react'
import { lazyComponent } from '../../../core/frame/lazyCode'
import type { ComposerDraft } from '../../../core/messages/drafts'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useGifEnabled } from '../emoji/gifSwitch'
import { MediaStampContext } from '../view/chatActions'
import type { ChatPermissions } from '../view/permissions'
import { applyMentionMap } from './mentionMap'
import { isStillIn, useOpeningFocus } from './openingFocus'
import type { ReplyTarget } from './sending'
import { parseSlashCommand } from './slashCommands'
import { useAttachments } from './useAttachments'
import { useAutocomplete } from './useAutocomplete'
import { useComposerLock } from './useComposerLock'
import { useComposerSend } from './useComposerSend'
import { useComposerShortcuts } from './useComposerShortcuts'
import { useDraft } from './useDraft'
import { useLongText } from './useLongText'
import { usePicker } from './usePicker'
import { useSlashCommands } from './useSlashCommands'
import { useSlowmodeLabel } from './useSlowmodeLabel'
import { useTypingNames, useTypingSignal } from './useTyping'
import { useVoiceNote } from './voice/useVoiceNote'
import './composer.css'

/**
 * A dynamic import, so that the dialog can be loaded apart from the composer.
 */
const PollDialog = lazyComponent(() => import('./PollDialog').then((module) => module.PollDialog), ['chat'])

/** The box takes more than a message, so that a text can be written first and shortened then. */
const BOX_LENGTH = 2 * LIMITS.messageLength

export type { ReplyTarget }

/**
 * What a parent may do to the box from outside, through the ref.
 */
export interface ChatComposerHandle {
  focus(): void
  addFiles(files: File[]): void
  /** Replaces the selection by a text. */
  insertText(text: string): void
}

export interface ChatComposerProps {
  channelId: Snowflake
  channelName: string
  communityId?: Snowflake
  /** The channel whose permissions count, when the conversation is a thread of it. */
  permissionChannelId?: Snowflake
  /** Slow mode in seconds. */
  rateLimitPerUser?: number
  perms: ChatPermissions
  /**
   * Sets slow mode to 0 here, whatever rateLimitPerUser says.
   */
  slowmodeExempt: boolean
  /** The user has blocked the other person. */
  blocked: boolean
  /**
   * The people offered as mentions in a direct conversation.
   */
  dmRecipients: readonly User[]
  /**
   * Held by the parent; the composer asks for a change and sees it in the next render.
   */
  reply: ReplyTarget | null
  onReplyChange: (reply: ReplyTarget | null) => void
  onEditLast: () => void
  /**
   * Runs on cancelling when there is neither a reply nor a notice about a long text to close
   * first.
   */
  onMarkRead: () => void
  /** Runs just before a message is sent. */
  onSent: () => void
  /** Off beside another composer, which answers the window's shortcuts. */
  globalShortcuts?: boolean
  /** The conversation opens at a certain message, which is to be read before anything is written. */
  comesToRead?: boolean
  /**
   * Takes the place of the notice that comes with the media stamp.
   */
  notice?: string | null
  lockMessage?: string | null
  placeholder?: string
  ref?: Ref<ChatComposerHandle>
}

/** The message box of a conversation. Mounted again for every conversation. */
export function ChatComposer({
  channelId,
  channelName,
  communityId,
  permissionChannelId = channelId,
  rateLimitPerUser = 0,
  perms,
  slowmodeExempt,
  blocked,
  dmRecipients,
  reply,
  onReplyChange,
  onEditLast,
  onMarkRead,
  onSent,
  globalShortcuts = true,
  comesToRead = false,
  notice,
  lockMessage,
  placeholder,
  ref,
}: ChatComposerProps) {
  const { t } = useI18nNamespace('chat')
  const { toast } = useToast()
  const area = useRef<HTMLTextAreaElement>(null)
  // Written at each render, because restore may run long after the render that made it and must
  // see the reply of that moment.
  const latestReply = useRef(reply)
  latestReply.current = reply
  // State and not a ref: the picker is anchored to this element, so it needs a new render once the
  // element exists.
  const [buttons, setButtons] = useState<HTMLElement | null>(null)
  // Null keeps the dialog closed. An empty text opens it with an empty question, and a command can
  // open it with one filled in.
  const [pollQuestion, setPollQuestion] = useState<string | null>(null)

  const meId = useGatewayStore((state) => state.me?.id)
  const stamp = useContext(MediaStampContext)
  const gifEnabled = useGifEnabled()
  const draft = useDraft(channelId, area)
  const typing = useTypingSignal(channelId)
  const typingNames = useTypingNames(channelId, communityId)
  const files = useAttachments(channelId, perms.attach)
  const longText = useLongText({ draft, mayAttach: perms.attach, addFiles: files.addFiles })
  const lock = useComposerLock({ communityId, blocked, maySend: perms.send, message: lockMessage })
  const slowmode = slowmodeExempt ? 0 : rateLimitPerUser
  const slowmodeLabel = useSlowmodeLabel(slowmode)
  // restore is written further down, but function declarations are hoisted, and it runs only after
  // the hooks have returned.
  const sender = useComposerSend({ channelId, communityId, slowmode, onSent, restore })

  const isTouchFirst = useCoarsePointer()
  /** After an action of the box's own menu, the text gets the focus, which closing layers would return to the menu. */
  const writeOn = () => {
    // On a touch screen the focus would bring up the keyboard unasked.
    if (!isTouchFirst && area.current) claimFocus(area.current)
  }
  // The text gets the focus before the file dialog opens, so that writing can go on after it.
  function chooseFiles() {
    writeOn()
    files.choose()
  }
  const picker = usePicker({
    draft,
    area,
    anchor: buttons,
    locked: lock !== null,
    communityId,
    permissionChannelId,
    // A GIF answers the open reply as a text does, and closes it.
    onGif: (gif) => void sender.sendGif(gif, takeReply()),
  })
  const commands = useSlashCommands({
    channelId,
    communityId,
    mayCreatePolls: perms.createPolls,
    gifEnabled,
    emptyBox: draft.clear,
    // The null leaves the reply alone. While a reply is open, restore refuses and returns false.
    restore: (written) => restore(written, null),
    openPoll: setPollQuestion,
    openGifs: (query) => picker.open('gif', query),
  })
  const autocomplete = useAutocomplete(draft, lock !== null, {
    commands: commands.available,
    communityId,
    permissionChannelId,
    recipients: dmRecipients,
    mentionEveryone: perms.mentionEveryone,
  })
  const voice = useVoiceNote({
    channelId,
    communityId,
    enabled: perms.voice && !lock && files.uploads.length === 0,
    locked: lock !== null,
    onSent,
    keep: files.addFiles,
    // Waits a frame, so that the text box can be back in the place of the recording strip. The
    // focus falls to the body when the element that had it is removed, which is what the check
    // looks for.
    onFinished: () =>
      requestAnimationFrame(() => {
        // Unless the user has moved the focus elsewhere meanwhile.
        if (!isTouchFirst && document.activeElement === document.body) area.current?.focus()
      }),
  })
  useComposerShortcuts(globalShortcuts && !lock, area, {
    openEmoji: () => picker.open('emoji'),
    chooseFiles,
  })
  useOpeningFocus(channelId, area, comesToRead)
  // Without a list of dependencies the handle is made anew at each render, so a parent calls the
  // current functions.
  useImperativeHandle(ref, () => ({
    focus: () => area.current?.focus(),
    addFiles: files.addFiles,
    insertText: draft.insert,
  }))

  /** Puts a refused text back, unless the box is gone or has a new text. */
  function restore(written: ComposerDraft, target: ReplyTarget | null): boolean {
    // Reads refs and not the values of its own render, since the user may have typed or chosen
    // another reply while the request ran. False tells the caller that the text is not in the box.
    if (!area.current || draft.latest.current.text || latestReply.current) return false
    // The map returns with the text, so picked names are sent as mentions the second time too. The
    // caret goes to the end, and the focus is asked for only if the user has not gone elsewhere.
    draft.write(written.text, { map: written.map, caret: written.text.length, focus: isStillIn(area.current) })
    if (target) onReplyChange(target)
    return true
  }

  // Closes the reply and still returns it: the parent's change shows only in the next render, so
  // reply keeps its value here.
  function takeReply(): ReplyTarget | null {
    if (reply) onReplyChange(null)
    return reply
  }

  // Every early return leaves the box as it is. A failed upload is named in a warning, while one
  // under way just makes Enter do nothing.
  function submit(boxText: string) {
    const { uploads } = files
    if (uploads.some(({ status }) => status === 'failed')) {
      toast({ tone: 'warning', title: t('upload.removeFailed') })
      return
    }
    if (uploads.some(({ status }) => status !== 'ready')) return

    const written = draft.latest.current
    const withMentions = (text: string) => applyMentionMap(text, written.map)
    // With uploads a text is not tried as a command, so '/nick Kaptan' beside a file is sent as it
    // stands. A command of the kind 'send' only changes the content and goes on as a message.
    const command = uploads.length === 0 ? parseSlashCommand(boxText, commands.available, withMentions) : null
    if (command && command.kind !== 'send') return commands.run(command, written)
    const content = command ? command.content : withMentions(boxText.trim())
    if (content.length > LIMITS.messageLength) {
      longText.offer(boxText)
      toast({ tone: 'warning', title: t('send.tooLong', { n: LIMITS.messageLength }) })
      return
    }
    // A text of nothing but spaces needs a file beside it. Without the user's own id, nothing is
    // sent and the text stays.
    if ((!content && uploads.length === 0) || !meId) return
    // Emptied before the request starts, so a second Enter cannot send the text again, and restore
    // finds an empty box unless something new is typed.
    draft.clear()
    longText.forget()
    typing.sent()
    void sender.sendText(content, written, takeReply(), uploads)
  }

  function onKeyDown(event: KeyboardEvent<HTMLTextAreaElement>) {
    // An open list of suggestions comes first; a key that it uses goes no further.
    if (autocomplete.handleKey(event)) return
    const { key, ctrlKey, metaKey, shiftKey, altKey } = event
    // Lower case also covers Caps Lock. Shift and Alt are left out, so that other combinations
    // with this key keep their meaning.
    if (key.toLowerCase() !== 'e' || !(ctrlKey || metaKey) || shiftKey || altKey) return
    event.preventDefault()
    picker.open('emoji')
  }

  // Closes one thing at a time: the reply, then the notice about the long text. Only with neither
  // of them is the conversation marked as read.
  function cancel() {
    if (reply) onReplyChange(null)
    else if (longText.notice) longText.dismiss()
    else onMarkRead()
  }

  // There is room for one thing above the box: suggestions hide the notice about a long text,
  // which hides the voice banner, which hides this notice.
  const notices = notice ?? stamp?.notice
  const above =
    autocomplete.list ||
    longText.notice ||
    voice.banner ||
    (notices && <p className="chat-composer-notice">{notices}</p>)

  return (
    <>
      <Composer
        ref={area}
        toolsRef={setButtons}
        channel={channelName}
        placeholder={placeholder}
        value={draft.text}
        maxLength={BOX_LENGTH}
        onValueChange={(text) => {
          draft.write(text)
          typing.typed(text)
        }}
        onSubmit={submit}
        onKeyDown={onKeyDown}
        onEditLast={onEditLast}
        onCancel={cancel}
        inputProps={{ ...autocomplete.inputProps, onPaste: longText.onPaste }}
        attachments={files.chips}
        onRemoveAttachment={files.remove}
        onRetryAttachment={files.retry}
        onToggleSpoiler={files.toggleSpoiler}
        onAdd={chooseFiles}
        onFiles={perms.attach ? files.addFiles : undefined}
        addMenu={
          perms.createPolls
            ? [
                perms.attach && {
                  id: 'upload',
                  icon: 'upload',
                  label: t('composerMenu.upload'),
                  keys: [PRIMARY_KEY, 'Shift', 'U'],
                  onSelect: chooseFiles,
                },
                { id: 'poll', icon: 'poll', label: t('composerMenu.poll'), onSelect: () => setPollQuestion('') },
              ]
            : undefined
        }
        gifEnabled={gifEnabled}
        onGif={() => picker.toggle('gif')}
        onEmoji={() => picker.toggle('emoji')}
        tools={
          <>
            {stamp?.tool}
            {voice.button}
          </>
        }
        override={voice.strip}
        reply={
          reply && {
            author: reply.author,
            ping: reply.ping,
            onPingChange: reply.msg.author?.id === meId ? undefined : (ping) => onReplyChange({ ...reply, ping }),
            onCancel: () => onReplyChange(null),
          }
        }
        slowmode={slowmodeLabel}
        slowmodeEndsAt={sender.slowmodeEndsAt}
        lock={lock}
        typing={typingNames}
        above={above}
      />
      {files.chooser}
      {picker.popover}
      {pollQuestion !== null && (
        <PollDialog
          onClose={() => {
            // Null takes the dialog away with its state, so the next one starts afresh from its
            // initial question.
            setPollQuestion(null)
            writeOn()
          }}
          communityId={communityId}
          channelId={permissionChannelId}
          initialQuestion={pollQuestion}
          onSubmit={(poll) => void sender.sendPoll(poll)}
        />
      )}
    </>
  )
}
