import { FEEDBACK_STATUSES, type FeedbackKind, type FeedbackStatus } from '@kelva/contract/feedback'
import type { FeedbackItem } from '@kelva/contract/staff/inboxes'
import { Avatar, Badge, type BadgeTone } from '@kelva/ui'
import { toPersonView } from '../../../core/people/relationships'
import { useModerationI18n } from '../../moderation'
import { InboxEntry } from '../inbox/InboxEntry'
import { StatusChoice } from '../inbox/StatusChoice'
import { useStaffPermission } from '../kit'
import './feedback.css'
import '../kit/staffLists.css'
import { recordRow } from '../../../shell/parts/recordRow'

const KIND_TONES: Record<FeedbackKind, BadgeTone> = {
  BUG: 'danger',
  IDEA: 'accent',
  COMPLAINT: 'warning',
  OTHER: 'neutral',
}

interface FeedbackInboxItemProps {
  item: FeedbackItem
  isHighlighted: boolean
  onStatus: (status: FeedbackStatus, known: FeedbackStatus) => Promise<void>
}

export const FeedbackInboxItem = recordRow(function FeedbackInboxItem({
  item,
  isHighlighted,
  onStatus,
}: FeedbackInboxItemProps) {
  const { t } = useModerationI18n()
  const mayManage = useStaffPermission('feedback.manage')
  const { id, kind, user, message, attachment, status, createdAt } = item
  const { route, platform, appVersion, viewport, locale } = item.context
  const context = [route, platform, appVersion, viewport, locale].filter(Boolean).join(' · ')

  const head = (
    <>
      <Badge tone={KIND_TONES[kind]}>{t(`staffFeedback.kind.${kind}`)}</Badge>
      {user ? (
        <span className="staff-feedback-sender">
          <Avatar person={toPersonView(user, null)} size={22} decorative />
          <span className="qv-t-label">{user.displayName}</span>
          <span className="qv-t-caption qv-c-3">@{user.username}</span>
        </span>
      ) : (
        <span className="qv-t-sm qv-c-3">{t('staffFeedback.deleted')}</span>
      )}
    </>
  )
  return (
    <InboxEntry id={`fb-${id}`} isHighlighted={isHighlighted} head={head} createdAt={createdAt} text={message}>
      {attachment?.url && (
        <a href={attachment.url} target="_blank" rel="noopener noreferrer" className="staff-feedback-picture">
          <img
            src={attachment.variants?.['480'] ?? attachment.url}
            width={attachment.width ?? undefined}
            height={attachment.height ?? undefined}
            alt={t('staffFeedback.screenshot')}
          />
        </a>
      )}
      {context && <p className="qv-t-caption qv-c-3 staff-feedback-context">{context}</p>}
      {mayManage && (
        <div className="staff-item-foot">
          <StatusChoice
            label={t('staffFeedback.statusLabel')}
            stored={status}
            options={FEEDBACK_STATUSES.map((value) => ({ value, label: t(`staffFeedback.status.${value}`) }))}
            onStatus={onStatus}
            errorText={t('staffFeedback.statusFailed')}
          />
        </div>
      )}
    </InboxEntry>
  )
}, 'li')
