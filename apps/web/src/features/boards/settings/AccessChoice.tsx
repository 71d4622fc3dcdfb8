import type { Snowflake } from '@kelva/contract/records'
import { roleColorVar } from '@kelva/tokens/roleColors'
import { Checkbox, RadioGroup } from '@kelva/ui'
import { useMemo } from 'react'
import { rolesByPosition } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'

interface AccessChoiceProps {
  communityId: Snowflake
  kind: 'view' | 'edit'
  all: boolean
  roleIds: Snowflake[]
  onAll: (all: boolean) => void
  onRoles: (roleIds: Snowflake[]) => void
}

/** Everybody, or those with one of some roles. */
export function AccessChoice({ communityId, kind, all, roleIds, onAll, onRoles }: AccessChoiceProps) {
  const { t } = useI18nNamespace('boards')
  const title = t(`settings.${kind}`)
  return (
    <div>
      <div className="qv-t-label dialog-label">{title}</div>
      <RadioGroup
        label={title}
        value={all ? 'all' : 'roles'}
        onValueChange={(choice) => onAll(choice === 'all')}
        options={[
          { value: 'all', label: t(`settings.${kind}All`), description: t(`settings.${kind}AllHelp`) },
          { value: 'roles', label: t(`settings.${kind}Roles`), description: t(`settings.${kind}RolesHelp`) },
        ]}
      />
      {!all && <RoleChecklist communityId={communityId} chosen={roleIds} onChange={onRoles} />}
    </div>
  )
}

interface RoleChecklistProps {
  communityId: Snowflake
  /** May name roles that are not offered; they stay. */
  chosen: Snowflake[]
  onChange: (roleIds: Snowflake[]) => void
}

function RoleChecklist({ communityId, chosen, onChange }: RoleChecklistProps) {
  const { t } = useI18nNamespace('boards')
  const stored = useGatewayStore((state) => state.roles)
  const order = useGatewayStore((state) => state.communities[communityId]?.roleIds)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list is read from the state that these two are of.
  const roles = useMemo(
    () =>
      rolesByPosition(useGatewayStore.getState(), communityId).filter(
        ({ isEveryone, managed }) => !isEveryone && !managed,
      ),
    [communityId, stored, order],
  )
  if (roles.length === 0) return <p className="qv-t-sm qv-c-3 board-roles">{t('settings.noRoles')}</p>
  return (
    <ul className="board-roles">
      {roles.map(({ id, name, color }) => {
        const isChosen = chosen.includes(id)
        const toggle = () => onChange(isChosen ? chosen.filter((one) => one !== id) : [...chosen, id])
        return (
          <li key={id}>
            <Checkbox label={name} checked={isChosen} onCheckedChange={toggle} />
            <span aria-hidden="true" className="board-role qv-t-sm" onClick={toggle}>
              <i style={{ background: roleColorVar(color, 'var(--role-slate)') }} />
              {name}
            </span>
          </li>
        )
      })}
    </ul>
  )
}
