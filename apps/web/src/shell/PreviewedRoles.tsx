import type { Snowflake } from '@kelva/contract/records'
import { Banner, Button, Menu } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { endRolePreview, isOwnerOrAdministrator, startRolePreview } from '../core/communities/rolePreview'
import { rolesByPosition } from '../core/realtime/permissions'
import { type RolePreview, useGatewayStore } from '../core/realtime/store'

/** Names the previewed roles, and lets the user choose others. */
export function PreviewedRoles({ preview: { communityId, roleIds } }: { preview: RolePreview }) {
  const { t } = useTranslation('community')
  // Shown so rarely that it can be rendered at every change of a role.
  useGatewayStore((state) => state.roles)
  const roles = rolesByPosition(useGatewayStore.getState(), communityId)
  const names = roleIds.flatMap((id) => roles.find((role) => role.id === id)?.name ?? [])

  const toggle = (id: Snowflake) =>
    startRolePreview(communityId, roleIds.includes(id) ? roleIds.filter((other) => other !== id) : [...roleIds, id])
  const choices = roles
    .filter((role) => !role.isEveryone && !role.managed)
    .map(({ id, name }) => ({ id, label: name, checked: roleIds.includes(id), onSelect: () => toggle(id) }))

  return (
    <div className="shell-banner">
      <Banner
        tone="accent"
        icon="eye"
        action={
          <>
            <Menu items={[{ head: t('rolePreview.pick') }, ...choices]} align="end" label={t('rolePreview.pick')}>
              <Button size="sm" variant="secondary" iconRight="chevron-down">
                {t('rolePreview.roles')}
              </Button>
            </Menu>
            <Button size="sm" onClick={endRolePreview}>
              {t('rolePreview.exit')}
            </Button>
          </>
        }
      >
        {t('rolePreview.banner', { roles: names.join(', ') || '@everyone' })}
        {!isOwnerOrAdministrator(communityId) && <span className="qv-c-3"> {t('rolePreview.limited')}</span>}
      </Banner>
    </div>
  )
}
