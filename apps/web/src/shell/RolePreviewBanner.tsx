import type { Snowflake } from '@kelva/contract/records'
import { Banner, Button, Menu } from '@kelva/ui'
import { useEffect } from 'react'
import { endRolePreview, isOwnerOrAdministrator, startRolePreview } from '../core/communities/rolePreview'
import { rolesByPosition } from '../core/realtime/permissions'
import { type RolePreview, useGatewayStore } from '../core/realtime/store'
import { ensureNamespaces, useI18nNamespace } from '../core/texts/i18n'

/** Shown above a community while the user previews some of its roles. */
export function RolePreviewBanner({ communityId }: { communityId: Snowflake | null }) {
  const preview = useGatewayStore(({ rolePreview, communities }) =>
    rolePreview && rolePreview.communityId === communityId && communities[communityId] ? rolePreview : null,
  )
  return preview && <PreviewBanner preview={preview} />
}

function PreviewBanner({ preview: { communityId, roleIds } }: { preview: RolePreview }) {
  const { t } = useI18nNamespace('community')
  useEffect(() => void ensureNamespaces(['community']), [])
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
