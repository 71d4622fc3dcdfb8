/** What has become of a reported message since it was reported. */
import type { Report, ReportContext } from '../../../core/domain/moderation'
import type { ServerMessage, Snowflake } from '../../../core/records'
import type { ModerationPerson } from '../parts/people'

export type MessageState = 'unknown' | 'deleted' | 'edited' | 'same'

const reportedMessage = ({ report, messages }: ReportContext) => messages.find(({ id }) => id === report.targetId)

export function messageState(context: ReportContext): MessageState {
  if (context.messages.length === 0) return 'unknown'
  const message = reportedMessage(context)
  if (!message || message.deleted) return 'deleted'
  const { editedAt } = message
  return editedAt && editedAt !== context.report.snapshot.message?.editedAt ? 'edited' : 'same'
}

/** The message that an action would delete. */
export interface MessageReference {
  id: Snowflake
  channelId: Snowflake
  deleted: boolean
}

export function messageReference(context: ReportContext): MessageReference | null {
  const { report, channel } = context
  if (report.targetType !== 'MESSAGE') return null
  return {
    id: report.targetId,
    channelId: report.snapshot.message?.channelId ?? channel?.id ?? '',
    deleted: messageState(context) === 'deleted',
  }
}

/** Who wrote a message, under the name and picture that it was written with. */
export function messageAuthorRef(message: ServerMessage, webhookText: string): ModerationPerson {
  const { id, author, authorName, authorAvatar, webhookId } = message
  if (!author) {
    const name = authorName || webhookText
    return { id: webhookId ?? id, name, username: null, avatarUrl: authorAvatar ?? null, avatarArt: null }
  }
  return {
    id: author.id,
    name: authorName || author.displayName,
    username: author.username,
    avatarUrl: authorAvatar ?? author.avatarUrl,
    avatarArt: author.avatarArt,
  }
}

export const isOpenCase = (report: Pick<Report, 'status'>): boolean =>
  report.status !== 'ACTIONED' && report.status !== 'DISMISSED'
