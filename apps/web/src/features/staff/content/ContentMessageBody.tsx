/*
 * Shows one message with its author, times, text and file names. The caller decides about the
 * highlight, and the translations add the marks for edited, deleted and searched-for messages. It
 * keeps no state, so a list can reuse it for every row.
 */
import type { ContentMessage } from '@kelva/contract/staff/content'
import { Badge, Icon } from '@kelva/ui'
import { RelativeTime } from '../../../shell/parts/dates'
import { StaffPersonChip, useStaffI18n } from '../kit'
import { WrittenText } from './WrittenText'
import '../kit/staffLists.css'

interface ContentMessageBodyProps {
  m: ContentMessage
  /** It is the message that was searched for, among its neighbours. */
  highlight?: boolean
}

/** A message for the staff, as plain text, so that nothing in it is hidden or opens a link. */
export function ContentMessageBody({ m, highlight = false }: ContentMessageBodyProps) {
  const { t } = useStaffI18n()
  const { author, createdAt, editedAt, deleted, content, names, attachments } = m
  // The deleted mark takes the place of the text, even if the record still carries some. The
  // attachments are outside that choice, so their names are listed for a deleted message too. They
  // are joined as text and are not links.
  return (
    <div className="staff-message">
      <div className="staff-item-head">
        <StaffPersonChip user={author} sub={author?.username === '' ? t('content.webhook') : undefined} />
        <span className="qv-t-caption qv-c-3">
          <RelativeTime date={createdAt} />
          {editedAt && ` · ${t('content.edited')}`}
        </span>
        {highlight && <Badge tone="accent">{t('content.target')}</Badge>}
      </div>
      {deleted ? (
        <p className="qv-t-sm qv-c-3 staff-message-files">
          <Icon name="delete" size={16} />
          {t('content.deleted')}
        </p>
      ) : (
        content && <WrittenText content={content} names={names} />
      )}
      {attachments.length > 0 && (
        <p className="qv-t-caption qv-c-2 staff-message-files">
          <Icon name="file" size={16} />
          {attachments.map(({ filename }) => filename).join(', ')}
        </p>
      )}
    </div>
  )
}
