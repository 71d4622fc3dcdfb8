/*
 * Lays out the staff's record of one community, from the head with its badges down to the actions.
 * The community arrives already loaded and is handed on to the panels, so they all show the same
 * answer. The notes are the exception: their panel gets only a target type and an id.
 */
import type { StaffCommunityDetail } from '@kelva/contract/staff/accounts'
import { Banner, CommunityIcon } from '@kelva/ui'
import { ApprovalCard } from '../approvals/ApprovalCard'
import { RecordHead } from '../directory/RecordHead'
import { useStaffI18n } from '../kit'
import { StaffNotesPanel } from '../notes/StaffNotesPanel'
import { CommunityActionsPanel } from './CommunityActionsPanel'
import { CommunityFlags } from './CommunityFlags'
import { CommunityInfoPanel } from './CommunityInfoPanel'
import { CommunityReportsPanel } from './CommunityReportsPanel'
import { OwnAuditPanel } from './OwnAuditPanel'
import '../directory/directory.css'
import '../kit/staffGrids.css'

export function StaffCommunityDetailView({ community }: { community: StaffCommunityDetail }) {
  const { t } = useStaffI18n()
  const { id, name, slug, iconUrl, iconArt, suspended, suspendedReason, pendingApproval } = community
  // The banner and the approval card are tested separately, so neither hides the other. The banner
  // also appears without a reason, and then leaves out the dash. With showsActive the head states
  // outright that a community is not suspended, instead of merely lacking a badge.
  return (
    <>
      <RecordHead
        picture={<CommunityIcon community={{ id, name, icon: { src: iconUrl, art: iconArt } }} size={56} radius={16} />}
        name={name}
        handle={`/${slug}`}
        id={id}
      >
        <CommunityFlags community={community} showsActive />
      </RecordHead>
      {suspended && (
        <Banner tone="danger" icon="block">
          {t('communities.suspendedBanner')}
          {suspendedReason && ` — ${suspendedReason}`}
        </Banner>
      )}
      {pendingApproval && <ApprovalCard approval={pendingApproval} />}
      <div className="staff-panels">
        <CommunityInfoPanel community={community} />
        <CommunityReportsPanel community={community} />
      </div>
      <OwnAuditPanel entries={community.recentAudit} />
      <StaffNotesPanel targetType="COMMUNITY" targetId={id} />
      <CommunityActionsPanel community={community} />
    </>
  )
}
