/*
 * Lists the communities that an account owns, each row linking to the community's staff page. The
 * panel's title carries their number, and an account without communities gets a sentence in place
 * of the list. A suspended community keeps its row and its link, and is marked with a badge in
 * front of the member count.
 */
import type { StaffUserDetail } from '@kelva/contract/staff/accounts'
import { Badge, CommunityIcon } from '@kelva/ui'
import { Link } from 'react-router'
import { path } from '../../../core/server/api'
import { formatStaffNumber, StaffPanel, useStaffI18n } from '../kit'
import '../kit/staffLists.css'

export function OwnedCommunitiesPanel({ communities }: { communities: StaffUserDetail['ownedCommunities'] }) {
  const { t, lang } = useStaffI18n()
  // Binds the viewer's language once, so that the title and the member counts are written alike.
  const number = (value: number) => formatStaffNumber(value, lang)
  return (
    <StaffPanel title={t('users.owned', { value: number(communities.length) })}>
      {communities.length === 0 && <p className="qv-t-sm qv-c-3">{t('users.ownedNone')}</p>}
      {communities.length > 0 && (
        <ul className="staff-rows">
          {communities.map(({ id, name, iconUrl, iconArt, memberCount, suspended }) => (
            <li key={id}>
              <Link to={path`/staff/communities/${id}`} className="staff-row">
                <CommunityIcon community={{ id, name, icon: { src: iconUrl, art: iconArt } }} size={28} radius={8} />
                <span className="staff-row-text">
                  <span className="qv-truncate">{name}</span>
                </span>
                {suspended && <Badge tone="danger">{t('communities.suspended')}</Badge>}
                <span className="qv-t-caption qv-c-3">{t('communities.members', { value: number(memberCount) })}</span>
              </Link>
            </li>
          ))}
        </ul>
      )}
    </StaffPanel>
  )
}
