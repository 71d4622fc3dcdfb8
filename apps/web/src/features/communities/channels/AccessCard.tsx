/*
 * Lets the user pick roles and members for a private channel, while the parent owns both choices.
 * RoleChoices lists the community's roles as check lines, and MemberSearch looks members up as the
 * user types; each reports a choice upward and gets the new list back through props. Chosen
 * members appear as removable chips and drop out of the search results. Both lists stop at
 * MAX_CHOICES, but in different ways: further roles are disabled, whereas a further member is cut
 * off.
 */
import type { CommunityMember } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { roleColorVar } from '@kelva/tokens/roleColors'
import { Avatar, Chip, Icon, Input } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useCommunityMembers } from '../../../core/communities/communities'
import { rolesByPosition } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { toBasicPersonView } from '../../../core/realtime/views'
import { CheckLine } from '../CheckLine'

/** The most roles, and the most members, that can be added to a new private channel. */
const MAX_CHOICES = 25
/**
 * Applied after chosen members are filtered out, so they take up none of these places.
 */
const MAX_RESULTS = 6
/**
 * Counts the raw text of the field, including spaces that are trimmed off before the search.
 */
const QUERY_LENGTH = 32

interface AccessCardProps {
  communityId: Snowflake
  roleIds: readonly Snowflake[]
  onRolesChange: (roleIds: readonly Snowflake[]) => void
  members: readonly CommunityMember[]
  /**
   * Receives the whole new list, not the change. Adding cuts the list to its first 25 entries, so
   * with 25 members chosen a 26th is dropped and the earlier ones stay.
   */
  onMembersChange: (members: readonly CommunityMember[]) => void
}

/** What appears below the edge of the dialog is scrolled into view. */
const reveal = (element: HTMLElement | null) => element?.scrollIntoView({ block: 'nearest' })

/**
 * Uses || rather than ??, so an empty nickname falls back to the display name just as a missing
 * one does.
 */
const nameOf = ({ nickname, user }: CommunityMember) => nickname || user.displayName

/** Chooses who may see a private channel. */
export function AccessCard({ communityId, roleIds, onRolesChange, members, onMembersChange }: AccessCardProps) {
  const { t } = useTranslation('community')
  return (
    <section className="ch-access" ref={reveal}>
      <h3 className="qv-t-label">{t('createChannel.whoCanAccess')}</h3>
      <RoleChoices communityId={communityId} chosen={roleIds} onChange={onRolesChange} />
      <MemberSearch
        communityId={communityId}
        chosen={members}
        onChoose={(member) => onMembersChange([...members, member].slice(0, MAX_CHOICES))}
      />
      {members.length > 0 && (
        <div className="ch-chips">
          {members.map((member) => (
            <Chip
              key={member.user.id}
              aria-label={t('createChannel.removeMember', { name: nameOf(member) })}
              onRemove={() => onMembersChange(members.filter((other) => other !== member))}
            >
              {nameOf(member)}
            </Chip>
          ))}
        </div>
      )}
      <p className="qv-t-caption qv-c-3">{t('createChannel.youKeepAccess')}</p>
    </section>
  )
}

function RoleChoices({
  communityId,
  chosen,
  onChange,
}: {
  communityId: Snowflake
  chosen: readonly Snowflake[]
  onChange: (roleIds: readonly Snowflake[]) => void
}) {
  const { t } = useTranslation('community')
  // These two subscriptions exist to run the memo again: its callback reads the whole state
  // through getState, which by itself would not notice a changed role or community.
  const storedRoles = useGatewayStore((state) => state.roles)
  const community = useGatewayStore((state) => state.communities[communityId])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list is made from these two.
  const roles = useMemo(
    () => rolesByPosition(useGatewayStore.getState(), communityId).filter((role) => !role.isEveryone),
    [storedRoles, community, communityId],
  )
  // The role that stands for everyone is filtered out above, so a community with no other role
  // shows no fieldset at all.
  if (roles.length === 0) return null
  return (
    <fieldset className="ch-roles" aria-label={t('createChannel.roles')}>
      {roles.map(({ id, name, color }) => {
        // A chosen role is not disabled at the limit. With 25 chosen, the remaining roles are
        // locked, but any of the 25 can still be unticked, which unlocks the others again.
        const isChosen = chosen.includes(id)
        return (
          <CheckLine
            key={id}
            label={name}
            checked={isChosen}
            disabled={!isChosen && chosen.length >= MAX_CHOICES}
            onChange={(on) => onChange(on ? [...chosen, id] : chosen.filter((other) => other !== id))}
          >
            <i className="ch-role-dot" style={{ background: roleColorVar(color, 'var(--text-faint)') }} />
            <span className="qv-truncate">{name}</span>
          </CheckLine>
        )
      })}
    </fieldset>
  )
}

/**
 * Keeps only the typed text as its own state; the chosen members come from the parent, so a member
 * removed from the chips can be found again.
 */
function MemberSearch({
  communityId,
  chosen,
  onChoose,
}: {
  communityId: Snowflake
  chosen: readonly CommunityMember[]
  onChoose: (member: CommunityMember) => void
}) {
  const { t } = useTranslation('community')
  const [text, setText] = useState('')
  // Text made of spaces alone becomes an empty query, which counts as no search.
  const query = text.trim()
  const { data } = useCommunityMembers(communityId, query, '', query !== '')
  // The check on query empties the results as soon as the field is cleared, whatever data still
  // holds. Only the first page is used, and filtering comes before cutting: if that page has 10
  // members and the first 2 are chosen, the third to the eighth are shown. Members are compared by
  // user id, since a fetched object need not be the same one as in chosen.
  const found = query
    ? (data?.pages[0]?.members ?? [])
        .filter(({ user }) => !chosen.some((member) => member.user.id === user.id))
        .slice(0, MAX_RESULTS)
    : []
  return (
    <div>
      <Input
        size="sm"
        icon="search"
        label={t('createChannel.members')}
        placeholder={t('createChannel.memberSearch')}
        maxLength={QUERY_LENGTH}
        value={text}
        onChange={(event) => setText(event.target.value)}
        // Enter would submit the form around the field.
        onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
      />
      {found.length > 0 && (
        <div ref={reveal}>
          {found.map((member) => (
            <button
              key={member.user.id}
              type="button"
              className="ch-found"
              onClick={() => {
                // Clearing the text after the choice empties the query, which closes the result
                // list and leaves the field ready for the next name.
                onChoose(member)
                setText('')
              }}
            >
              <Avatar person={toBasicPersonView(member.user)} size={24} decorative />
              <span className="qv-t-label qv-truncate">{nameOf(member)}</span>
              <span className="qv-t-caption qv-c-3 qv-truncate">@{member.user.username}</span>
              <Icon name="plus" size={16} />
            </button>
          ))}
        </div>
      )}
    </div>
  )
}
