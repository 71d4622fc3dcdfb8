import type { UserNotification } from '../../core/records'
import { api, path } from '../../core/server/api'

/** Answers the message of a notification and calls its author. */
export async function sendReply({ channel, message }: UserNotification, content: string): Promise<void> {
  if (!channel || !message) return
  const nonce = `nc-${Date.now().toString(36)}`
  await api.post(path`/channels/${channel.id}/messages`, { content, replyTo: message.id, replyPing: true, nonce })
}
