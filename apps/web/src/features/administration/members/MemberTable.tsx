import type { Member, Snowflake } from '@kelva/contract/records'
import { snowflakeTime } from '@kelva/contract/snowflake'
import { Avatar, Badge, cleanMenuEntries, IconButton, Menu, Tooltip } from '@kelva/ui'
import { memo, useRef } from 'react'
import { usePerson } from '../../../core/people/usePerson'
import { useGatewayStore } from '../../../core/realtime/store'
import { useNowWhile } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { memberMenuItems } from '../../../shell/menus/memberMenu'
import { useToggleMemberRole } from '../../../shell/menus/memberRoles'
import { RelativeTime, useDateText } from '../../../shell/parts/dates'
import { SelectCheckbox } from '../../../shell/parts/SelectCheckbox'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { type MemberRights, memberLockReason } from './useMemberRights'
import type { MemberSelection } from './useMemberSelection'

const NEW_ACCOUNT_AGE_MS = 7 * 86_400_000

interface MemberTableProps {
  members: readonly Member[]
  rights: MemberRights
  selection: MemberSelection
}

export function MemberTable({ members, rights, selection }: MemberTableProps) {
  const { t } = useCommunitySettingsI18n()
  const { selectable, selected, state, toggle, toggleAll } = selection
  return (
    <table className="adm-members">
      <caption className="qv-sr">{t('members.caption')}</caption>
      <thead>
        <tr>
          {rights.mayAct && (
            <th scope="col" className="adm-member-check">
              <SelectCheckbox
                checked={state === 'all'}
                mixed={state === 'some'}
                disabled={selectable.size === 0}
                label={t('members.selectAll')}
                onChange={toggleAll}
              />
              <span className="adm-member-check-label" aria-hidden="true">
                {t('members.selectAll')}
              </span>
            </th>
          )}
          {(['member', 'roles', 'joined', 'accountAge', 'status'] as const).map((column) => (
            <th key={column} scope="col">
              {t(`members.cols.${column}`)}
            </th>
          ))}
          <th scope="col">
            <span className="qv-sr">{t('members.cols.actions')}</span>
          </th>
        </tr>
      </thead>
      <tbody>
        {members.map((member) => (
          <MemberRow
            key={member.user.id}
            member={member}
            rights={rights}
            isSelectable={selectable.has(member.user.id)}
            isSelected={selected.has(member.user.id)}
            onSelect={toggle}
          />
        ))}
      </tbody>
    </table>
  )
}

interface MemberRowProps {
  member: Member
  rights: MemberRights
  isSelectable: boolean
  isSelected: boolean
  onSelect: (id: Snowflake, checked: boolean) => void
}

const MemberRow = memo(function MemberRow({ member, rights, isSelectable, isSelected, onSelect }: MemberRowProps) {
  const { t } = useCommunitySettingsI18n()
  const { user, nickname, joinedAt } = member
  const person = usePerson(user)
  const name = nickname || person.name
  const createdAt = snowflakeTime(user.id)
  return (
    <tr className={isSelected ? 'is-selected' : undefined}>
      {rights.mayAct && (
        <td className="adm-member-check">
          <SelectCheckbox
            checked={isSelected}
            disabled={!isSelectable}
            label={t('members.select', { name })}
            reason={
              isSelectable ? undefined : memberLockReason(useGatewayStore.getState(), rights.communityId, member, t)
            }
            onChange={(checked) => onSelect(user.id, checked)}
          />
        </td>
      )}
      <td className="adm-member-who">
        <div className="adm-member-person">
          <Avatar person={person} size={32} status={person.status} decorative />
          <div className="adm-member-names">
            <div className="qv-t-label qv-truncate" title={name}>
              {name}
            </div>
            <div className="qv-t-caption qv-c-3 qv-truncate">@{person.handle}</div>
          </div>
        </div>
      </td>
      <td className="adm-member-roles">
        <MemberRolesCell member={member} name={name} rights={rights} />
      </td>
      <td data-label={t('members.cols.joined')}>{joinedAt ? <RelativeTime date={joinedAt} /> : '—'}</td>
      <td data-label={t('members.cols.accountAge')}>
        <RelativeTime date={createdAt} />{' '}
        {Date.now() - createdAt < NEW_ACCOUNT_AGE_MS && <Badge tone="warning">{t('members.newAccount')}</Badge>}
      </td>
      <td className="adm-member-status">
        <MemberStatus member={member} />
      </td>
      <td className="adm-member-actions">
        <MemberRowMenu member={member} name={name} />
      </td>
    </tr>
  )
})

interface MemberCellProps {
  member: Member
  name: string
}

function MemberRolesCell({ member, name, rights }: MemberCellProps & { rights: MemberRights }) {
  const { t } = useCommunitySettingsI18n()
  const toggleRole = useToggleMemberRole()
  const held = new Set(member.roleIds)
  const roles = rights.roles.filter(({ id }) => held.has(id))
  const entries = () => [
    { head: t('members.manageRoles') },
    ...rights.assignable.map(({ id, name: label }) => ({
      id,
      label,
      checked: held.has(id),
      onSelect: () => void toggleRole(member, id, !held.has(id)),
    })),
  ]
  return (
    <div className="adm-member-badges">
      {roles.map(({ id, name: role, color }) => (
        <Badge key={id} tone="role" role={color}>
          <span className="qv-truncate">{role}</span>
        </Badge>
      ))}
      {roles.length === 0 && <span className="qv-t-sm qv-c-3">{t('members.noRoles')}</span>}
      {rights.assignable.length > 0 && (
        <Menu label={t('members.manageRoles')} items={entries}>
          <IconButton icon="plus" size="sm" label={t('members.manageRolesFor', { name })} />
        </Menu>
      )}
    </div>
  )
}

function MemberStatus({ member: { communityId, user, timeoutUntil, pending } }: { member: Member }) {
  const { t } = useCommunitySettingsI18n()
  const { full } = useDateText()
  const isOwner = useGatewayStore((state) => state.communities[communityId]?.ownerId === user.id)
  // A timeout ends by time alone.
  const now = useNowWhile(timeoutUntil !== null)
  if (isOwner) {
    return (
      <Badge tone="accent" icon="owner">
        {t('members.status.owner')}
      </Badge>
    )
  }
  if (timeoutUntil && Date.parse(timeoutUntil) > now) {
    return (
      <Tooltip content={t('members.status.timedOutUntil', { date: full(timeoutUntil) })}>
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reaches its explanation. */}
        <span tabIndex={0}>
          <Badge tone="warning" icon="clock">
            {t('members.status.timedOut')}
          </Badge>
        </span>
      </Tooltip>
    )
  }
  if (pending) return <Badge tone="outline">{t('members.status.pending')}</Badge>
  return <span className="qv-t-sm qv-c-3">{t('members.status.normal')}</span>
}

function MemberRowMenu({ member, name }: MemberCellProps) {
  const { t } = useCommunitySettingsI18n()
  const { t: menuTexts } = useI18nNamespace('community')
  const toggleRole = useToggleMemberRole()
  const button = useRef<HTMLButtonElement>(null)
  const label = t('members.actionsFor', { name })
  const entries = () => {
    const state = useGatewayStore.getState()
    return cleanMenuEntries(
      memberMenuItems(state, member.communityId, member, menuTexts, toggleRole, () => button.current),
    )
  }
  return (
    <Menu label={label} align="end" items={entries}>
      <IconButton ref={button} icon="more" size="sm" label={label} />
    </Menu>
  )
}
