import type { LocaleCode, MessageAuthor, MessageRecord, Snowflake } from '@kelva/contract/records'
import { useCoarsePointer } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useRef } from 'react'
import { useNavigate } from 'react-router'
import { openingThread, threadPath } from '../../../core/communities/threadPath'
import { EmojiPopover } from '../../../core/frame/shellModules'
import { useIsShown } from '../../../core/hooks/useIsShown'
import { knownPlainText } from '../../../core/markup/knownText'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { ChannelMediaViewer } from '../attachments/ChannelMediaViewer'
import { writeNextIn } from '../composer/openingFocus'
import { reactionKey } from '../emoji/reactionKeys'
import { useMessageStore } from '../messages/messageStore'
import { canTombstoneDeletes } from '../messages/messageSync'
import { CreateThreadDialog } from '../threads/lazyThreads'
import { threadNameFrom } from '../threads/threadName'
import { useThreadStore } from '../threads/threadStore'
import { endPoll } from './api'
import type { ChatActions } from './chatActions'
import type { ViewDialog } from './useViewActions'

const QUOTE_LENGTH = 280

interface ViewDialogsProps {
  channelId: Snowflake
  communityId: Snowflake | undefined
  /** The channel whose permissions count: the parent of a thread, else the channel itself. */
  permissionChannelId: Snowflake
  dialog: ViewDialog | null
  onChange: (dialog: ViewDialog | null) => void
  actions: ChatActions
  personOf: (author: MessageAuthor | null) => PersonView
  locale: LocaleCode
}

/** The dialogs and pickers that the actions of a conversation open. */
export function ViewDialogs({
  channelId,
  communityId,
  permissionChannelId,
  dialog,
  onChange,
  actions,
  personOf,
  locale,
}: ViewDialogsProps) {
  const { t } = useI18nNamespace('chat')
  const navigate = useNavigate()
  // While a dialog fades out, it still shows its message.
  const last = useRef(dialog)
  if (dialog) last.current = dialog
  const message = last.current && 'message' in last.current ? last.current.message : null
  const picker = last.current?.kind === 'react' ? last.current : null
  const isShown = useIsShown()
  const isTouch = useCoarsePointer()
  const close = () => onChange(null)

  async function remove({ id }: MessageRecord) {
    await useMessageStore.getState().remove(channelId, id, { tombstone: canTombstoneDeletes(channelId) })
  }

  async function end({ id }: MessageRecord) {
    useMessageStore.getState().applyUpdate(await endPoll(channelId, id))
  }

  async function startThread(name: string) {
    if (!message) return
    const thread = await useThreadStore.getState().startFromMessage(channelId, message.id, name)
    if (!communityId || !isShown()) return
    writeNextIn(thread.id)
    void navigate(threadPath(communityId, channelId, thread.id), openingThread(channelId))
  }

  const text = message ? knownPlainText(message.content, communityId) : ''
  const quote = text.slice(0, QUOTE_LENGTH)
  return (
    <>
      {dialog?.kind === 'delete' && (
        <AsyncConfirmDialog
          destructive
          title={t('delete.title')}
          description={t('delete.body')}
          confirmLabel={t('delete.confirm')}
          errorText={t('delete.failed')}
          onConfirm={() => remove(dialog.message)}
          onClose={close}
        >
          {quote && <blockquote className="chat-delete-quote">{quote}</blockquote>}
          {!isTouch && <p className="chat-delete-hint">{t('delete.shiftHint')}</p>}
        </AsyncConfirmDialog>
      )}
      {dialog?.kind === 'end-poll' && (
        <AsyncConfirmDialog
          title={t('poll.endTitle')}
          description={t('poll.endBody')}
          confirmLabel={t('poll.end')}
          errorText={t('poll.endFailed')}
          onConfirm={() => end(dialog.message)}
          onClose={close}
        />
      )}
      <CreateThreadDialog
        open={dialog?.kind === 'start-thread'}
        onOpenChange={close}
        defaultName={threadNameFrom(text)}
        onSubmit={({ name }) => startThread(name)}
      />
      {picker && (
        <EmojiPopover
          open={dialog?.kind === 'react'}
          onOpenChange={(open) => !open && close()}
          anchor={picker.anchor}
          anchorPart={picker.part}
          side="auto"
          label={t('react.pickerLabel')}
          communityId={communityId}
          channelId={communityId && permissionChannelId}
          onPick={(emoji) => actions.react(picker.message, reactionKey(emoji))}
        />
      )}
      <ChannelMediaViewer
        channelId={channelId}
        open={dialog?.kind === 'media' ? dialog : null}
        onChange={(target) => onChange(target && { kind: 'media', ...target })}
        onJump={actions.jump}
        personOf={personOf}
        locale={locale}
      />
    </>
  )
}
