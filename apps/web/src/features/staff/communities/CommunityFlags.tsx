/*
 * Turns the state fields of a community into badges, which can stand side by side because each
 * field is tested by itself. Only the suspended and the active badge exclude each other.
 */
import type { StaffCommunityRow } from '@kelva/contract/staff/accounts'
import { Badge } from '@kelva/ui'
import { useStaffI18n } from '../kit'

interface CommunityFlagsProps {
  community: Pick<StaffCommunityRow, 'suspended' | 'verified' | 'discoverable' | 'discoveryBlocked'>
  /** Also shows a badge when a community has no restriction. */
  showsActive?: boolean
}

/** The state of a community, as badges. */
export function CommunityFlags({ community, showsActive }: CommunityFlagsProps) {
  const { t } = useStaffI18n()
  const { suspended, verified, discoverable, discoveryBlocked } = community
  // The active badge looks at suspended alone, so with showsActive a verified community that is
  // not suspended gets two badges, active and verified.
  return (
    <>
      {suspended && <Badge tone="danger">{t('communities.suspended')}</Badge>}
      {!suspended && showsActive && <Badge tone="success">{t('communities.active')}</Badge>}
      {verified && <Badge tone="accent">{t('communities.verified')}</Badge>}
      {discoverable && <Badge tone="outline">{t('communities.inDiscover')}</Badge>}
      {discoveryBlocked && <Badge tone="warning">{t('communities.discoverBlocked')}</Badge>}
    </>
  )
}
