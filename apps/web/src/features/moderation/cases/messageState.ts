/** What has happened to a reported message since then. */
import type { ReportContext } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'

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
