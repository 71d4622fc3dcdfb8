/*
 * Takes the community's id from the route, loads its record and hands the result to the detail
 * view.
 */
import { useParams } from 'react-router'
import { StaffRecord } from '../directory/StaffRecord'
import { useStaffI18n } from '../kit'
import { useStaffCommunity } from './api'
import { StaffCommunityDetailView } from './StaffCommunityDetailView'

/** One community: its details, and the staff's actions. */
export function StaffCommunityPage() {
  const { t } = useStaffI18n()
  // Route parameters may be undefined by type; the default keeps the id a string.
  const { communityId = '' } = useParams()
  const query = useStaffCommunity(communityId)
  return (
    <StaffRecord listPath="/staff/communities" query={query} notFound={t('communities.notFound')}>
      {(community) => <StaffCommunityDetailView community={community} />}
    </StaffRecord>
  )
}
