import type { RoleListEntry } from '@kelva/contract/communities'
import { Button, IconButton } from '@kelva/ui'
import { useState } from 'react'
import { useCommunityMembers } from '../../../core/communities/communities'
import { useToggleMemberRole } from '../../../shell/menus/memberRoles'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { LoadedData } from '../../../shell/settingsKit'
import { MemberName } from '../members/MemberName'
import { memberDisplayName } from '../members/useMemberRun'
import { useNewestRecords } from '../members/useNewestRecords'
import type { SectionProps } from '../sections'
import { AddRoleMembersDialog } from './AddRoleMembersDialog'
import '../lists.css'
import './roles.css'

interface RoleMembersTabProps extends SectionProps {
  role: RoleListEntry
  /** The user may give and take the role. */
  editable: boolean
}

/** The members with a role. Changes here take effect at once, apart from the other edits of the role. */
export function RoleMembersTab({ communityId, role, editable }: RoleMembersTabProps) {
  const { t } = useCommunitySettingsI18n()
  const [isAdding, setIsAdding] = useState(false)
  const toggleRole = useToggleMemberRole()
  const query = useCommunityMembers(communityId, '', role.id)
  const members = useNewestRecords(communityId, query.data?.pages).filter(({ roleIds }) => roleIds.includes(role.id))
  return (
    <>
      <div className="role-members-head">
        <p className="qv-t-sm qv-c-3">{t('roles.membersHelp')}</p>
        {editable && (
          <Button size="sm" icon="plus" onClick={() => setIsAdding(true)}>
            {t('roles.addMembers')}
          </Button>
        )}
      </div>
      <LoadedData query={query} rows={4} avatars>
        {() => (
          <div>
            {members.length > 0 ? (
              <ul className="adm-rows" aria-label={t('roles.membersLabel')}>
                {members.map((member) => (
                  <li key={member.user.id} className="adm-row role-member">
                    <MemberName member={member} size={32} />
                    {editable && (
                      <IconButton
                        icon="close"
                        size="sm"
                        label={t('roles.removeMember', { name: memberDisplayName(member) })}
                        onClick={() => void toggleRole(member, role.id, false)}
                      />
                    )}
                  </li>
                ))}
              </ul>
            ) : (
              <p className="qv-t-sm qv-c-3 role-members-none">{t('roles.noMembers')}</p>
            )}
            <LoadMore byPress query={query} label={t('states.loadMore')} />
          </div>
        )}
      </LoadedData>
      {isAdding && <AddRoleMembersDialog communityId={communityId} role={role} onClose={() => setIsAdding(false)} />}
    </>
  )
}
