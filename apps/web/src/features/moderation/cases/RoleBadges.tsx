import type { Snowflake } from '@kelva/contract/records'
import { Badge } from '@kelva/ui'
import { useGatewayStore } from '../../../core/realtime/store'
import { useModerationI18n } from '../parts/texts'

/** Only roles that still exist, without the one that everybody has. */
export function RoleBadges({ communityId, roleIds }: { communityId: Snowflake; roleIds: readonly Snowflake[] }) {
  const { t } = useModerationI18n()
  const stored = useGatewayStore((state) => state.roles)
  const roles = roleIds.flatMap((id) => (id !== communityId && stored[id]) || [])
  if (roles.length === 0) return t('case.noRoles')
  return (
    <span className="mod-badges">
      {roles.map(({ id, name, color }) => (
        <Badge key={id} tone="role" role={color}>
          {name}
        </Badge>
      ))}
    </span>
  )
}
