/*
 * Offers the actions that fit both the viewer's permissions and the community's present state, and
 * opens a dialog for the chosen one. Moderating and suspending are separate permissions, and
 * either of them is enough for the panel to appear.
 */
import type { StaffCommunityDetail } from '@kelva/contract/staff/accounts'
import { Button } from '@kelva/ui'
import { useState } from 'react'
import { StaffPanel, useStaffI18n, useStaffPermission } from '../kit'
import { type CommunityAction, StaffCommunityActionDialog } from './StaffCommunityActionDialog'
import '../directory/directory.css'

/** The viewer's actions for a community. */
export function CommunityActionsPanel({ community }: { community: StaffCommunityDetail }) {
  const { t } = useStaffI18n()
  const moderates = useStaffPermission('communities.moderate')
  const suspends = useStaffPermission('communities.suspend')
  // Null means that no dialog is open. The action alone is stored, so the dialog gets the
  // community as it is at each render.
  const [open, setOpen] = useState<CommunityAction | null>(null)
  const { verified, discoveryBlocked, suspended, pendingApproval } = community

  const offered: CommunityAction[] = []
  // Each pair is a toggle: a verified community that is not blocked gets unverify and
  // blockDiscover.
  if (moderates) offered.push(verified ? 'unverify' : 'verify', discoveryBlocked ? 'allowDiscover' : 'blockDiscover')
  if (suspends && suspended) offered.push('unsuspend')
  // While an approval is pending, suspend is not offered. Unsuspend depends on the suspended state
  // alone.
  if (suspends && !suspended && !pendingApproval) offered.push('suspend')
  return (
    <>
      {(moderates || suspends) && (
        <StaffPanel title={t('communities.actions')}>
          <div className="staff-record-actions">
            {offered.map((action) => (
              <Button
                key={action}
                variant={action === 'suspend' ? 'danger' : 'secondary'}
                onClick={() => setOpen(action)}
              >
                {t(`communities.${action}`)}
              </Button>
            ))}
          </div>
        </StaffPanel>
      )}
      {open && <StaffCommunityActionDialog action={open} community={community} onClose={() => setOpen(null)} />}
    </>
  )
}
