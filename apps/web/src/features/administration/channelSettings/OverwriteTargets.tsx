import type { Role, Snowflake } from '@kelva/contract/records'
import { roleColorVar } from '@kelva/tokens/roleColors'
import { Avatar, Button, Icon, IconButton, joinClassNames, Menu } from '@kelva/ui'
import type { ReactNode } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { toBasicPersonView } from '../../../core/realtime/views'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { OverwriteMemberPicker } from './OverwriteMemberPicker'
import type { EditableOverwrite, Overwrites } from './overwrites'
import { useTargetName } from './useTargetName'
import '../roles/roles.css'
import './channelSettings.css'

interface OverwriteTargetsProps {
  communityId: Snowflake
  /** Highest first. */
  roles: readonly Role[]
  overwrites: Overwrites
  selectedId: Snowflake
  canEditRole: (role: Role) => boolean
  onSelect: (targetId: Snowflake) => void
  onChange: (targetId: Snowflake, next: EditableOverwrite | null) => void
}

/** The roles and members with their own rules in the channel, with buttons to add and remove one. */
export function OverwriteTargets({
  communityId,
  roles,
  overwrites,
  selectedId,
  canEditRole,
  onSelect,
  onChange,
}: OverwriteTargetsProps) {
  const { t } = useI18nNamespace('community')
  const others = roles.filter(({ isEveryone }) => !isEveryone)
  const addable = others.filter((role) => !overwrites.has(role.id) && canEditRole(role))
  const everyone = roles.find(({ isEveryone }) => isEveryone)
  const memberIds = [...overwrites].filter(([, { type }]) => type === 'MEMBER').map(([id]) => id)

  function add(id: Snowflake, type: EditableOverwrite['type']) {
    onChange(id, { type, allow: 0n, deny: 0n })
    onSelect(id)
  }
  const row = (id: Snowflake, mark: ReactNode, isLocked: boolean) => (
    <Target
      key={id}
      communityId={communityId}
      id={id}
      mark={mark}
      active={id === selectedId}
      isLocked={isLocked}
      onSelect={() => onSelect(id)}
      onRemove={() => {
        onChange(id, null)
        if (id === selectedId) onSelect(communityId)
      }}
    />
  )
  return (
    <div className="roles-side">
      <div className="chs-add">
        {addable.length > 0 && (
          <Menu
            label={t('channelSettings.addRole')}
            items={() => [
              { head: t('channelSettings.addRole') },
              ...addable.map(({ id, name }) => ({ id, label: name, onSelect: () => add(id, 'ROLE') })),
            ]}
          >
            <Button size="sm" variant="secondary" icon="plus">
              {t('channelSettings.addRole')}
            </Button>
          </Menu>
        )}
        <OverwriteMemberPicker
          communityId={communityId}
          exclude={overwrites}
          onPick={(member) => {
            // The list names people by what the realtime state knows of them.
            useGatewayStore.getState().apply('COMMUNITY_MEMBERS_CHUNK', { communityId, members: [member] })
            add(member.user.id, 'MEMBER')
          }}
        />
      </div>
      <ul className="role-list chs-targets">
        {row(communityId, <RoleDot color={null} />, everyone !== undefined && !canEditRole(everyone))}
        {others
          .filter(({ id }) => overwrites.has(id))
          .map((role) => row(role.id, <RoleDot color={role.color} />, !canEditRole(role)))}
        {memberIds.map((id) => row(id, <MemberPicture communityId={communityId} id={id} />, false))}
      </ul>
    </div>
  )
}

const RoleDot = ({ color }: { color: string | null }) => (
  <span className="role-dot" style={{ background: roleColorVar(color, 'var(--role-slate)') }} />
)

function MemberPicture({ communityId, id }: { communityId: Snowflake; id: Snowflake }) {
  const name = useTargetName(communityId, id)
  const user = useGatewayStore((state) => state.users[id])
  return <Avatar person={user ? toBasicPersonView(user, name) : { id, name }} size={20} decorative />
}

interface TargetProps {
  communityId: Snowflake
  id: Snowflake
  mark: ReactNode
  active: boolean
  isLocked: boolean
  onSelect: () => void
  onRemove: () => void
}

function Target({ communityId, id, mark, active, isLocked, onSelect, onRemove }: TargetProps) {
  const { t } = useI18nNamespace('community')
  const name = useTargetName(communityId, id)
  const lockedHint = t('channelSettings.locked')
  return (
    <li className="role-item">
      <button
        type="button"
        aria-current={active || undefined}
        className={joinClassNames('role-select', active && 'is-active')}
        onClick={onSelect}
      >
        {mark}
        <span className="qv-truncate">{name}</span>
        {isLocked && (
          <span role="img" aria-label={lockedHint} title={lockedHint} className="chs-lock">
            <Icon name="lock" size={12} />
          </span>
        )}
      </button>
      {id !== communityId && !isLocked && (
        <IconButton icon="close" size="sm" label={t('channelSettings.removeTarget', { name })} onClick={onRemove} />
      )}
    </li>
  )
}
