import type { Report } from '@kelva/contract/moderation'
import { Avatar, CommunityIcon } from '@kelva/ui'
import { Link } from 'react-router'
import { useGatewayStore } from '../../../core/realtime/store'
import { toCommunityView } from '../../../core/realtime/views'
import { path } from '../../../core/server/api'
import { localeTag } from '../../../core/texts/format'
import { Facts, isWebhookId, ModerationPanel, toAuthorRef, toAvatarPerson, useModerationI18n } from '../../moderation'
import { useStaffI18n } from '../kit'
import './reports.css'

/** The person behind the reported content, as the report's copy names them. */
export const reportedPerson = ({ snapshot }: Report) => snapshot.user ?? snapshot.author

export function ReportedPerson({ report }: { report: Report }) {
  const { t } = useStaffI18n()
  const { t: tModeration } = useModerationI18n()
  const person = reportedPerson(report)
  if (!person) return null
  // Webhooks have no account.
  const userId = report.targetUserId ?? (isWebhookId(person.id) ? null : person.id)
  return (
    <ModerationPanel id="staff-person" title={tModeration('staff.target')}>
      <div className="staff-report-subject">
        <Avatar person={toAvatarPerson(toAuthorRef(person))} size={40} decorative />
        <div>
          <div className="qv-t-label">{person.displayName}</div>
          <div className="qv-t-caption qv-c-3">
            {tModeration('staff.userId', { id: report.targetUserId ?? person.id })}
          </div>
        </div>
      </div>
      {userId && (
        <Link to={path`/staff/users/${userId}`} className="qv-btn qv-btn--secondary qv-btn--sm staff-report-link">
          {t('reports.openUser')}
        </Link>
      )}
    </ModerationPanel>
  )
}

export function ReportedCommunity({ report }: { report: Report }) {
  const { t } = useStaffI18n()
  const { t: tModeration, lang } = useModerationI18n()
  const copy = report.snapshot.community
  const id = copy?.id ?? report.communityId
  const known = useGatewayStore((state) => (id ? state.communities[id] : undefined))
  if (!id) return null
  return (
    <ModerationPanel id="staff-community" title={tModeration('staff.community')}>
      {copy ? (
        <>
          <p className="qv-t-label">{copy.name}</p>
          {copy.description && <p className="qv-t-sm qv-c-2">{copy.description}</p>}
          <Facts
            facts={[
              [tModeration('staff.members'), copy.memberCount.toLocaleString(localeTag(lang))],
              [tModeration('staff.communityId'), <code key="id">{copy.id}</code>],
              [tModeration('staff.owner'), <code key="owner">{copy.ownerId}</code>],
            ]}
          />
        </>
      ) : known ? (
        <div className="staff-report-subject">
          <CommunityIcon community={toCommunityView(known)} size={32} radius={10} />
          <span className="qv-t-label">{known.name}</span>
        </div>
      ) : (
        <p className="qv-t-sm">
          {tModeration('staff.communityId')}: <code>{id}</code>
        </p>
      )}
      <Link to={path`/staff/communities/${id}`} className="qv-btn qv-btn--secondary qv-btn--sm staff-report-link">
        {t('reports.openCommunity')}
      </Link>
    </ModerationPanel>
  )
}
