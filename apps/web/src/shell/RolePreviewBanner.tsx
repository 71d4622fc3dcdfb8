import type { Snowflake } from '@kelva/contract/records'
import { lazyComponent } from '../core/frame/lazyCode'
import { useGatewayStore } from '../core/realtime/store'

const PreviewedRoles = lazyComponent(
  () => import('./PreviewedRoles').then((module) => module.PreviewedRoles),
  ['community'],
)

/** Shown above a community while the user previews some of its roles. */
export function RolePreviewBanner({ communityId }: { communityId: Snowflake | null }) {
  const preview = useGatewayStore(({ rolePreview, communities }) =>
    rolePreview && rolePreview.communityId === communityId && communities[communityId] ? rolePreview : null,
  )
  return preview && <PreviewedRoles preview={preview} />
}
