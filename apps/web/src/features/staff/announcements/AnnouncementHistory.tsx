import type { Announcement, AnnouncementStatus } from '@kelva/contract/staff/announcements'
import { Badge, type BadgeTone, EmptyState } from '@kelva/ui'
import { Link } from 'react-router'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { formatStaffNumber, StaffList, StaffPanel, StaffPersonChip, useStaffI18n } from '../kit'
import { useStaffAnnouncements } from './api'
import '../kit/staffLists.css'
import './announcements.css'

const STATUS_TONES: Record<AnnouncementStatus, BadgeTone> = {
  PENDING: 'warning',
  QUEUED: 'accent',
  SENDING: 'accent',
  SENT: 'success',
  CANCELLED: 'outline',
}

/** Every announcement with its state. */
export function AnnouncementHistory() {
  const { t } = useStaffI18n()
  return (
    <StaffPanel title={t('announcements.history')}>
      <StaffList
        query={useStaffAnnouncements()}
        empty={
          <EmptyState
            kind="no-notifications"
            size={110}
            title={t('announcements.empty')}
            description={t('announcements.emptyText')}
          />
        }
      >
        {(announcements) => (
          <ul className="staff-lines">
            {announcements.map((announcement) => (
              <AnnouncementRow key={announcement.id} announcement={announcement} />
            ))}
          </ul>
        )}
      </StaffList>
    </StaffPanel>
  )
}

const AnnouncementRow = recordRow(function AnnouncementRow({ announcement }: { announcement: Announcement }) {
  const { t, lang } = useStaffI18n()
  const { title, body, url, segment, audience, delivered, status, createdBy, createdAt, sentAt } = announcement
  const isOut = status === 'SENDING' || status === 'SENT'
  const reach = isOut
    ? t('announcements.reached', {
        value: formatStaffNumber(delivered, lang),
        total: formatStaffNumber(audience, lang),
      })
    : t('announcements.people', { value: formatStaffNumber(audience, lang) })
  return (
    <li className="staff-announcement">
      <div className="staff-announcement-head">
        <h3 className="qv-t-label">{title[lang]}</h3>
        <Badge tone={STATUS_TONES[status]}>{t(`announcements.status.${status}`)}</Badge>
        <Badge tone="outline">{t(`announcements.segments.${segment}`)}</Badge>
      </div>
      <p className="qv-t-sm qv-c-2">{body[lang]}</p>
      <div className="staff-announcement-head">
        <StaffPersonChip user={createdBy} />
        <span className="qv-t-caption qv-c-3 staff-announcement-reach">
          {reach}
          {' · '}
          <RelativeTime date={sentAt ?? createdAt} />
          {url && ` · ${url}`}
        </span>
        {status === 'PENDING' && (
          <Link to="/staff/approvals" className="qv-btn qv-btn--secondary qv-btn--sm">
            {t('announcements.toApprovals')}
          </Link>
        )}
      </div>
    </li>
  )
}, 'li')
