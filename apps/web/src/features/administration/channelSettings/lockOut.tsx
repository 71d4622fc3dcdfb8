/** A change of permissions after which the user could not see the channel any more, nor undo it. */
import { computeChannelPermissions, hasPermission, PERMISSION_FLAGS } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import { hierarchyContext } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import type { Overwrites } from './overwrites'

/**
 * Works out the user's rights as if the given overwrites already applied to the channel, and
 * returns true when VIEW_CHANNEL would not be among them.
 */
export function locksUserOut(communityId: Snowflake, overwrites: Overwrites): boolean {
  const state = useGatewayStore.getState()
  const context = hierarchyContext(state, communityId)
  // Without a hierarchy or a user there is nothing to compute, so the answer is false. The
  // assertion on the next line relies on a context existing only for a community that the store
  // holds.
  if (!context || !state.me) return false
  const { roleIds, timeoutUntil } = state.communities[communityId]!.member
  // Map entries go back to the list form: `masks` carries allow and deny as bigints, so an edit
  // can be tested before it is saved.
  const rights = computeChannelPermissions(
    context,
    { userId: state.me.id, roleIds, timeoutUntil },
    { overwrites: [...overwrites].map(([targetId, { type, ...masks }]) => ({ targetId, targetType: type, ...masks })) },
  )
  return !hasPermission(rights, PERMISSION_FLAGS.VIEW_CHANNEL)
}

interface LockOutDialogProps {
  onConfirm: () => Promise<unknown>
  onClose: () => void
}

/**
 * The confirmation's promise goes straight through to the dialog.
 */
export function LockOutDialog(props: LockOutDialogProps) {
  const { t } = useI18nNamespace('community')
  return (
    <AsyncConfirmDialog
      title={t('channelSettings.lockOutTitle')}
      description={t('channelSettings.lockOutBody')}
      confirmLabel={t('channelSettings.lockOutConfirm')}
      destructive
      {...props}
    />
  )
}
