/*
 * Shows the staff, the requests that await approval and a summary of the roles. useStaffTeam
 * supplies the first two through StaffData. The edited state links the page to StaffRoleDialog:
 * the add button and the rows set it, and closing the dialog resets it. The dialog passes the
 * query key of useStaffTeam to its write as the one to refresh, so both must keep using the same
 * key for a change to appear in the list.
 */
import type { StaffMember } from '@kelva/contract/staff/governance'
import { rolePermissions, STAFF_ROLES } from '@kelva/contract/staff/roles'
import { Badge, Button } from '@kelva/ui'
import { useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { ApprovalCard } from '../approvals/ApprovalCard'
import {
  MISSING,
  StaffData,
  StaffPanel,
  StaffPersonChip,
  StaffRoleBadge,
  StaffSectionHeader,
  useStaffI18n,
  useStaffPermission,
} from '../kit'
import { useStaffTeam } from './api'
import { StaffRoleDialog } from './StaffRoleDialog'
import '../kit/staffLists.css'
import './team.css'

/** The platform's staff, and the permissions of each role. */
export function StaffTeamPage() {
  const { t } = useStaffI18n()
  const query = useStaffTeam()
  // Compared with the members' ids, so that the viewer's own row gets no edit button, whatever the
  // viewer's role.
  const myId = useGatewayStore((state) => state.me?.id)
  // Governs the add button and the rows' edit buttons; without this permission the page can be
  // read but offers no role change.
  const canManage = useStaffPermission('staff.manage')
  // Null means that no dialog is open, "new" opens it to add somebody, and a member opens it to
  // change that person's role. "new" has to be a value of its own because the dialog takes a null
  // member for an addition, while null here already means closed.
  const [edited, setEdited] = useState<StaffMember | 'new' | null>(null)
  return (
    <>
      <StaffSectionHeader
        title={t('sections.team')}
        description={t('team.lead')}
        actions={
          canManage && (
            <Button icon="plus" onClick={() => setEdited('new')}>
              {t('team.add')}
            </Button>
          )
        }
      />
      <StaffData query={query} rows={4} avatars>
        {({ members, pending }) => (
          <>
            {pending.length > 0 && (
              <section className="staff-items" aria-labelledby="staff-team-pending">
                <h2 id="staff-team-pending" className="qv-t-h3">
                  {t('team.pending')}
                </h2>
                {pending.map((approval) => (
                  <ApprovalCard key={approval.id} approval={approval} heading="h3" />
                ))}
              </section>
            )}
            <ul className="staff-sheet" aria-label={t('sections.team')}>
              {members.map((member) => (
                <TeamRow
                  key={member.user.id}
                  member={member}
                  onEdit={canManage && member.user.id !== myId ? () => setEdited(member) : undefined}
                />
              ))}
            </ul>
          </>
        )}
      </StaffData>
      <StaffRolesList />
      {edited && <StaffRoleDialog member={edited === 'new' ? null : edited} onClose={() => setEdited(null)} />}
    </>
  )
}

/**
 * Without onEdit the row has no button, so the page alone decides who can be changed. A member
 * without lastActiveAt gets MISSING in place of a time.
 */
const TeamRow = recordRow(function TeamRow({ member, onEdit }: { member: StaffMember; onEdit?: () => void }) {
  const { t } = useStaffI18n()
  const { user, role, mfaEnabled, lastActiveAt } = member
  return (
    <li className="staff-sheet-row staff-team-row">
      <StaffPersonChip user={user} />
      <span className="staff-team-badges">
        <StaffRoleBadge role={role} />
        <Badge tone={mfaEnabled ? 'success' : 'warning'}>{t(mfaEnabled ? 'team.mfaOn' : 'team.mfaOff')}</Badge>
      </span>
      <span className="qv-t-caption qv-c-3">{lastActiveAt ? <RelativeTime date={lastActiveAt} /> : MISSING}</span>
      {onEdit && (
        <Button size="sm" variant="secondary" onClick={onEdit}>
          {t('team.changeRole')}
        </Button>
      )}
    </li>
  )
}, 'li')

/**
 * Lists the roles of STAFF_ROLES, even one that nobody holds, with the number of permissions that
 * rolePermissions gives them. It uses constants and stands outside StaffData, so it does not
 * depend on the team's request.
 */
function StaffRolesList() {
  const { t } = useStaffI18n()
  return (
    <StaffPanel title={t('team.roles')}>
      <ul className="staff-roles">
        {STAFF_ROLES.map((role) => (
          <li key={role} className="staff-role">
            <StaffRoleBadge role={role} />
            <p className="qv-t-sm">{t(`roles.${role}.description`)}</p>
            <span className="qv-t-caption qv-c-3">
              {t('team.permissions', { value: rolePermissions[role].length })}
            </span>
          </li>
        ))}
      </ul>
    </StaffPanel>
  )
}
