/*
 * Lets the user search for members, tick several and give them all one role. The dialog owns the
 * choice, and MemberPicker lists the members found and hands back a new map at each tick. On
 * confirming, the chosen members go to `run` from useMemberRun along with the call to make for a
 * member and the text for the result. While there is progress to report, it is shown below the
 * list and confirming is off.
 */
import type { RoleListEntry } from '@kelva/contract/communities'
import { LIMITS } from '@kelva/contract/limits'
import type { Member, Snowflake } from '@kelva/contract/records'
import { useState } from 'react'
import { useCommunityMembers } from '../../../core/communities/communities'
import { useDebouncedValue } from '../../../core/hooks/useDebouncedValue'
import { changeMemberRole } from '../../../shell/menus/memberRoles'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { SelectCheckbox } from '../../../shell/parts/SelectCheckbox'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { LoadedData } from '../../../shell/settingsKit'
import { MemberName } from '../members/MemberName'
import { MemberSearchInput } from '../members/MemberSearchInput'
import { memberDisplayName, useMemberRun } from '../members/useMemberRun'
import { useNewestRecords } from '../members/useNewestRecords'
import type { SectionProps } from '../sections'
import '../lists.css'
import './roles.css'

const SEARCH_DELAY_MS = 250
/**
 * Limits the rows that are drawn, not how many members can be chosen. The list has no control for
 * showing more, so a narrower search is the way to the others.
 */
const SHOWN_MEMBERS = 50

/**
 * Holds whole members by user id. The id makes a second tick find the same entry, and the record
 * is needed on confirming, when the member may no longer be in the list.
 */
type Chosen = ReadonlyMap<Snowflake, Member>

interface AddRoleMembersDialogProps extends SectionProps {
  role: RoleListEntry
  onClose: () => void
}

/**
 * The count on the confirm button is that of the whole choice, including members that the present
 * search does not show.
 */
export function AddRoleMembersDialog({ communityId, role, onClose }: AddRoleMembersDialogProps) {
  const { t } = useCommunitySettingsI18n()
  const { progress, run } = useMemberRun(communityId)
  // They stay chosen while the search lists others.
  const [chosen, setChosen] = useState<Chosen>(new Map())
  return (
    <AsyncConfirmDialog
      size="md"
      title={t('roles.addMembersTitle', { name: role.name })}
      description={t('roles.addMembersDescription')}
      confirmLabel={t('roles.addCount', { count: chosen.size })}
      canConfirm={chosen.size > 0 && !progress}
      onConfirm={() =>
        run(
          [...chosen.values()],
          (member) => changeMemberRole(member, role.id, true),
          (count) => t('roles.membersAdded', { count, role: role.name }),
        )
      }
      onClose={onClose}
    >
      <MemberPicker communityId={communityId} roleId={role.id} chosen={chosen} onChoose={setChosen} />
      {progress && (
        <p role="status" className="qv-t-sm qv-c-2 role-members-none">
          {t('members.bulk.progress', { ...progress })}
        </p>
      )}
    </AsyncConfirmDialog>
  )
}

interface MemberPickerProps extends SectionProps {
  roleId: Snowflake
  chosen: Chosen
  /**
   * Receives the complete new choice, not the member that changed.
   */
  onChoose: (chosen: Chosen) => void
}

function MemberPicker({ communityId, roleId, chosen, onChoose }: MemberPickerProps) {
  const { t } = useCommunitySettingsI18n()
  const [text, setText] = useState('')
  // Trimming and cutting come before the delay, so that 'an' and 'an ' are the same search and a
  // trailing space does not start another.
  const search = useDebouncedValue(text.trim().slice(0, LIMITS.memberSearchLength), SEARCH_DELAY_MS)
  const query = useCommunityMembers(communityId, search)
  // There are no pages until the first answer is in. The hook is still called at each render, as
  // hooks must be, and LoadedData is given the query to deal with the wait.
  const members = useNewestRecords(communityId, query.data?.pages).slice(0, SHOWN_MEMBERS)

  function toggle(member: Member) {
    // A copy is needed: React would skip the update if it were given the same map again, and the
    // ticks would not change.
    const next = new Map(chosen)
    // delete returns false when the member was not in the map, and only then is the member added.
    // One press therefore chooses and the next one undoes it.
    if (!next.delete(member.user.id)) next.set(member.user.id, member)
    onChoose(next)
  }

  return (
    <>
      <MemberSearchInput
        label={t('roles.findMembers')}
        placeholder={t('members.searchPlaceholder')}
        value={text}
        onChange={setText}
      />
      <div className="role-picker" aria-busy={query.isFetching}>
        <LoadedData query={query} rows={4} avatars>
          {() =>
            members.length > 0 ? (
              <ul className="adm-rows">
                {members.map((member) => {
                  // Whoever has the role already is shown ticked but cannot be toggled, and so is
                  // not chosen from here. The record is read at each render, so a row locks as
                  // soon as the list brings a member with the role.
                  const holds = member.roleIds.includes(roleId)
                  return (
                    <li key={member.user.id}>
                      {/* A press anywhere on the row reaches its box. */}
                      <label htmlFor={`pick-${member.user.id}`} className="role-pick">
                        <SelectCheckbox
                          id={`pick-${member.user.id}`}
                          checked={holds || chosen.has(member.user.id)}
                          disabled={holds}
                          label={t('members.select', { name: memberDisplayName(member) })}
                          reason={t('roles.alreadyHas')}
                          onChange={() => toggle(member)}
                        />
                        <MemberName member={member} size={28}>
                          {holds && <span className="qv-t-caption qv-c-3">{t('roles.alreadyHas')}</span>}
                        </MemberName>
                      </label>
                    </li>
                  )
                })}
              </ul>
            ) : (
              <p className="qv-t-sm qv-c-3 role-members-none">{t('members.noResults')}</p>
            )
          }
        </LoadedData>
      </div>
    </>
  )
}
