/*
 * Lists the basic facts of a community as pairs of label and value, followed by its description if
 * it has one. The owner links to their own staff record, and the counts are written in the
 * viewer's language.
 */
import type { StaffCommunityDetail } from '@kelva/contract/staff/accounts'
import { isCommunityCategory } from '@kelva/contract/tables'
import { Link } from 'react-router'
import { path } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { RelativeTime } from '../../../shell/parts/dates'
import { formatStaffNumber, MISSING, StaffFactList, StaffPanel, StaffPersonChip, useStaffI18n } from '../kit'
import '../directory/directory.css'

export function CommunityInfoPanel({ community }: { community: StaffCommunityDetail }) {
  const { t, lang } = useStaffI18n()
  // The category names are read from the discover texts instead of the staff texts. A category
  // that isCommunityCategory does not accept is shown as stored, since there would be no key to
  // look it up by.
  const { t: discover } = useI18nNamespace('discover')
  const number = (value: number) => formatStaffNumber(value, lang)
  const { owner, memberCount, channels, roles, category, preferredLocale, createdAt, description } = community
  // Without an owner this stays empty, and the ?? in the rows below puts MISSING in its place.
  const ownerLink = owner && (
    <Link to={path`/staff/users/${owner.id}`} className="staff-person-link">
      <StaffPersonChip user={owner} />
    </Link>
  )
  return (
    <StaffPanel title={t('communities.info')}>
      <StaffFactList
        rows={[
          [t('communities.owner'), ownerLink ?? MISSING],
          [t('communities.size'), t('communities.members', { value: number(memberCount) })],
          [t('communities.channels'), `${number(channels)} · ${t('communities.roles', { value: number(roles) })}`],
          [t('communities.category'), isCommunityCategory(category) ? discover(`categories.${category}`) : category],
          [t('communities.locale'), preferredLocale],
          [t('communities.created'), <RelativeTime key="created" date={createdAt} />],
        ]}
      />
      {description && <p className="qv-t-sm staff-record-text">{description}</p>}
    </StaffPanel>
  )
}
