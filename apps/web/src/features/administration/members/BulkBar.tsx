import type { Member, Role } from '@kelva/contract/records'
import { Button, claimFocus, Menu } from '@kelva/ui'
import { useRef, useState } from 'react'
import { changeMemberRole } from '../../../shell/menus/memberRoles'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { KickMembersDialog } from './KickMembersDialog'
import type { MemberRights } from './useMemberRights'
import { useMemberRun } from './useMemberRun'

interface BulkBarProps {
  /** The selected ones, in the order of the list. */
  members: readonly Member[]
  rights: MemberRights
  /** Ends the selection, and with it the bar. */
  onClear: () => void
}

/** The actions for the selected members. It also shows a run that was started before the section was left. */
export function BulkBar({ members, rights: { communityId, assignable, mayKick }, onClear }: BulkBarProps) {
  const { t } = useCommunitySettingsI18n()
  const { progress, run } = useMemberRun(communityId)
  const [kicking, setKicking] = useState<readonly Member[] | null>(null)
  const bar = useRef<HTMLElement>(null)
  const isRunning = progress !== undefined

  function changeRole({ id, name: role }: Role, add: boolean) {
    // The button that opened the menu is disabled from now on.
    if (bar.current) claimFocus(bar.current)
    const title = add ? 'members.bulk.roleAdded' : 'members.bulk.roleRemoved'
    void run(
      members,
      (member) => changeMemberRole(member, id, add),
      (count) => t(title, { count, role }),
    )
  }

  const roleMenu = (label: string, add: boolean) => (
    <Menu
      label={label}
      side="top"
      // On phones the sheet covers the button, so the menu itself names the action.
      items={() => [
        { head: label },
        ...assignable.map((role) => ({ id: role.id, label: role.name, onSelect: () => changeRole(role, add) })),
      ]}
    >
      <Button size="sm" variant="secondary" iconRight="chevron-down" disabled={isRunning}>
        {label}
      </Button>
    </Menu>
  )

  return (
    <>
      {(members.length > 0 || isRunning) && (
        <section ref={bar} tabIndex={-1} aria-label={t('members.bulk.region')} className="adm-bulk">
          <div role="status" className="adm-bulk-text">
            {progress
              ? t('members.bulk.progress', { ...progress })
              : t('members.bulk.selected', { count: members.length })}
          </div>
          {assignable.length > 0 && roleMenu(t('members.bulk.addRole'), true)}
          {assignable.length > 0 && roleMenu(t('members.bulk.removeRole'), false)}
          {mayKick && (
            <Button
              size="sm"
              variant="danger-ghost"
              icon="leave-call"
              disabled={isRunning}
              onClick={() => setKicking(members)}
            >
              {t('members.bulk.kick')}
            </Button>
          )}
          <Button size="sm" variant="ghost" disabled={isRunning} onClick={onClear}>
            {t('members.bulk.clear')}
          </Button>
        </section>
      )}
      {kicking && (
        <KickMembersDialog
          communityId={communityId}
          members={kicking}
          onKicked={onClear}
          onClose={() => setKicking(null)}
        />
      )}
    </>
  )
}
