/*
 * Draws the icon, name and member count as a fragment without a wrapper, so the list item around
 * it belongs to the caller, which can put a place number before it and badges or buttons after it.
 */
import type { StaffCommunityBrief } from '@kelva/contract/staff/accounts'
import { CommunityIcon } from '@kelva/ui'
import { formatStaffNumber, useStaffI18n } from '../kit'
import './showcase.css'

/** A community with its size. */
export function CommunityLine({ community }: { community: StaffCommunityBrief }) {
  const { t, lang } = useStaffI18n()
  const { id, name, iconUrl, iconArt, memberCount } = community
  return (
    <>
      <CommunityIcon community={{ id, name, icon: { src: iconUrl, art: iconArt } }} size={28} radius={8} />
      <span className="staff-pick-name">
        <span className="qv-t-sm">{name}</span>
        <span className="qv-t-caption qv-c-3">
          {t('communities.members', { value: formatStaffNumber(memberCount, lang) })}
        </span>
      </span>
    </>
  )
}
