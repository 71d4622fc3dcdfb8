import type {
  Attachment,
  MessageDraft,
  MessageRecord,
  MessageReference,
  ServerMessage,
  Snowflake,
} from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { makeNonce } from '../../../core/messages/window'
import { useGatewayStore } from '../../../core/realtime/store'
import { quoteText, useMessageStore } from '../messages/messageStore'

/** The message being answered. */
export interface ReplyTarget {
  msg: Pick<MessageRecord, 'id' | 'author' | 'content'>
  author: PersonView
  /** Whether the author is notified. */
  ping: boolean
}

interface NewMessage {
  channelId: Snowflake
  communityId: Snowflake | undefined
  body: Omit<MessageDraft, 'nonce' | 'replyTo' | 'replyPing'>
  reply?: ReplyTarget | null
  attachments?: Attachment[]
}

function quoteOf({ id, author, content }: ReplyTarget['msg']): MessageReference {
  return { id, author, content: quoteText(content), deleted: false }
}

/** Hands a message over; it shows at once. The key names its copy in the list until the server has it. */
export function sendMessage({ channelId, communityId, body, reply, attachments }: NewMessage): {
  key: string
  sent: Promise<ServerMessage>
} {
  const nonce = makeNonce()
  const replyFields = { replyTo: reply?.msg.id, replyPing: reply?.ping ?? true }
  const sent = useMessageStore.getState().send({
    channelId,
    communityId: communityId ?? null,
    author: useGatewayStore.getState().me,
    body: { ...body, nonce, ...replyFields },
    reference: reply ? quoteOf(reply.msg) : null,
    attachments,
  })
  return { key: nonce, sent }
}
