import type { UserNotification } from '@kelva/contract/records'
import { api, path } from '../../core/server/api'

/** Answers the message of a notification and mentions its author. A repeated nonce means the same message. */
export async function sendReply({ channel, message }: UserNotification, content: string, nonce: string): Promise<void> {
  if (!channel || !message) return
  await api.post(path`/channels/${channel.id}/messages`, { content, replyTo: message.id, replyPing: true, nonce })
}
