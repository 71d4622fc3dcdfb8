import type { PollDraft, Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useContext, useState } from 'react'
import type { ComposerDraft } from '../../../core/messages/drafts'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import type { GifResult } from '../emoji/api'
import { useMessageStore } from '../messages/messageStore'
import { type PendingUpload, usePendingUploadStore } from '../uploads/pendingUploads'
import { MediaStampContext } from '../view/chatActions'
import { type ReplyTarget, sendMessage } from './sending'

/** Refusals that a failed copy in the list does not explain. */
const TOLD_REFUSALS = ['TIMED_OUT', 'MISSING_PERMISSIONS', 'BLOCKED', 'AUTOMOD_BLOCKED', 'EMAIL_NOT_VERIFIED']
const isTold = ({ code, details }: ApiError) => TOLD_REFUSALS.includes(code) || details?.reason === 'ACCOUNT_TOO_NEW'
/** After these the text goes back into the box, to be sent later or changed. */
const RETURNED_REFUSALS = ['SLOWMODE', 'AUTOMOD_BLOCKED']

interface ComposerSendOptions {
  channelId: Snowflake
  communityId: Snowflake | undefined
  /** Seconds between two messages; 0 if slow mode does not apply to the user. */
  slowmode: number
  onSent: () => void
  /** Puts back a text that was not sent; false when the box is gone or in use again. */
  restore: (draft: ComposerDraft, reply: ReplyTarget | null) => boolean
}

/** Sends what the composer has put together, and reports what the list of messages does not show. */
export function useComposerSend({ channelId, communityId, slowmode, onSent, restore }: ComposerSendOptions) {
  const { t } = useI18nNamespace('chat')
  const { toast, dismiss } = useToast()
  const stamp = useContext(MediaStampContext)
  const [slowmodeEndsAt, setSlowmodeEndsAt] = useState<number | null>(null)
  const place = { channelId, communityId }

  // Repeated failures share one notice, which the next message that is sent removes.
  function tell(error: ApiError) {
    // It was deleted, or did not get through for so long that its copy in the list says so.
    if (error.status === 0) return
    const usual =
      error.code === 'EMAIL_NOT_VERIFIED'
        ? t('send.unverified')
        : error.details?.reason === 'ACCOUNT_TOO_NEW'
          ? t('send.tooNew')
          : t('send.failed')
    toast({ id: 'send.failed', tone: 'error', title: actionErrorText(error, usual) })
  }

  return {
    slowmodeEndsAt,

    /** `written` is the text of the box from which `content` was made. */
    async sendText(
      content: string,
      written: ComposerDraft,
      reply: ReplyTarget | null,
      uploads: readonly PendingUpload[],
    ) {
      const attachments = uploads.flatMap(({ attachment }) => attachment ?? [])
      const mediaTsMs = stamp?.takeStamp()
      // The files belong to the message now.
      usePendingUploadStore.getState().consume(channelId)
      if (slowmode > 0) setSlowmodeEndsAt(Date.now() + slowmode * 1000)
      onSent()
      const attachmentIds = attachments.map(({ id }) => id)
      const { key, sent } = sendMessage({
        ...place,
        reply,
        attachments,
        body: { content, attachmentIds, ...(mediaTsMs !== undefined && { mediaTsMs }) },
      })
      try {
        await sent
        dismiss('send.failed')
      } catch (error) {
        if (!(error instanceof ApiError)) return
        // A message that was not sent starts no slow mode.
        setSlowmodeEndsAt(null)
        if (error.code === 'SLOWMODE') {
          setSlowmodeEndsAt(Date.now() + (error.retryAfter ?? slowmode) * 1000)
          toast({ id: 'slowmode', tone: 'warning', title: t('slowmode.wait') })
        } else if (isTold(error)) tell(error)
        // Files cannot go back into the box; a message with them waits in the list.
        if (RETURNED_REFUSALS.includes(error.code) && attachments.length === 0 && restore(written, reply)) {
          useMessageStore.getState().discard(channelId, key)
        }
      }
    },

    async sendGif({ url }: GifResult, reply: ReplyTarget | null) {
      onSent()
      try {
        await sendMessage({ ...place, reply, body: { content: url, attachmentIds: [] } }).sent
        dismiss('send.failed')
      } catch (error) {
        if (error instanceof ApiError) tell(error)
      }
    },

    async sendPoll(poll: PollDraft) {
      onSent()
      try {
        await sendMessage({ ...place, body: { content: '', poll } }).sent
        dismiss('send.failed')
      } catch (error) {
        if (error instanceof ApiError) tell(error)
      }
    },
  }
}
