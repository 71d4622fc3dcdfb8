/*
 * Lays out the page of one account from a single detail record, from the head with its badges down
 * to the actions. It owns the state that two panels share, the revealed address: the actions panel
 * sets it and the account panel shows it. The wallet depends on the viewer's permission, the notes
 * on the state of the account.
 */
import { hasUserFlag } from '@kelva/contract/permissions'
import type { StaffUserDetail } from '@kelva/contract/staff/accounts'
import { GRANTABLE_BADGES } from '@kelva/contract/staff/choices'
import { Avatar, Badge } from '@kelva/ui'
import { useState } from 'react'
import { toPersonView } from '../../../core/people/relationships'
import { ApprovalCard } from '../approvals/ApprovalCard'
import { RecordHead } from '../directory/RecordHead'
import { WalletPanel } from '../economy/wallet/WalletPanel'
import { StaffRoleBadge, UserStateBadge, useStaffI18n, useStaffPermission } from '../kit'
import { StaffNotesPanel } from '../notes/StaffNotesPanel'
import { AccountPanel } from './AccountPanel'
import { OwnedCommunitiesPanel } from './OwnedCommunitiesPanel'
import { SafetyPanel } from './SafetyPanel'
import { UserActionsPanel } from './UserActionsPanel'
import { UserBanners } from './UserBanners'
import '../directory/directory.css'
import '../kit/staffGrids.css'

/** The revealed address exists only here, and disappears with the page. */
export function StaffUserDetailView({ detail }: { detail: StaffUserDetail }) {
  const { t } = useStaffI18n()
  // The hook runs on each render, and its result decides whether the wallet panel is mounted at
  // all; without the permission none of that panel's code runs.
  const canSeeWallet = useStaffPermission('economy.view')
  // Null means not revealed. The actions panel gets only that fact and the setter, not the
  // address, and drops its reveal button once the value is set.
  const [email, setEmail] = useState<string | null>(null)
  // The notes are left out for a purged account only. The actions panel is stricter and offers
  // nothing unless the state is active or suspended.
  const { user, state, staffRole, pendingApproval } = detail
  return (
    <>
      <RecordHead
        picture={<Avatar person={toPersonView(user, null)} size={56} decorative />}
        name={user.displayName}
        handle={`@${user.username}`}
        id={user.id}
      >
        <UserStateBadge state={state} />
        {staffRole && <StaffRoleBadge role={staffRole} />}
        {GRANTABLE_BADGES.filter((badge) => hasUserFlag(user.flags, badge)).map((badge) => (
          <Badge key={badge} tone="outline">
            {t(`badges.${badge}`)}
          </Badge>
        ))}
      </RecordHead>
      <UserBanners detail={detail} />
      {pendingApproval && <ApprovalCard approval={pendingApproval} />}
      <div className="staff-panels">
        <AccountPanel detail={detail} revealedEmail={email} />
        <SafetyPanel detail={detail} />
      </div>
      <OwnedCommunitiesPanel communities={detail.ownedCommunities} />
      {canSeeWallet && <WalletPanel userId={user.id} />}
      {state !== 'purged' && <StaffNotesPanel targetType="USER" targetId={user.id} />}
      <UserActionsPanel detail={detail} isEmailRevealed={email !== null} onEmail={setEmail} />
    </>
  )
}
