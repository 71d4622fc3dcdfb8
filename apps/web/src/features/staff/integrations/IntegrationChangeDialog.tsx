/*
 * Confirms one change of a provider with a reason and sends it. The change is first reduced to one
 * of four names, and that name selects the texts, the button label and the warning style.
 */
import type { IntegrationChange, StaffIntegration } from '@kelva/contract/staff/integrations'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'
import { changeIntegration, staffIntegrationKeys } from './api'

interface IntegrationChangeDialogProps {
  integration: StaffIntegration
  change: IntegrationChange
  onClose: () => void
}

/**
 * The presence of `live` decides, not its value: `{ live: false }` must give "toTest" and not fall
 * through to the test of `active`.
 */
export function changeName(change: IntegrationChange) {
  if ('live' in change) return change.live ? 'toLive' : 'toTest'
  return change.active ? 'activate' : 'deactivate'
}

/** Turns a provider on or off, or changes between test and real payments. Only the return to test needs one person. */
export function IntegrationChangeDialog({ integration, change, onClose }: IntegrationChangeDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const { provider, kind } = integration
  const name = changeName(change)
  // The description depends on the name and the kind, so a new kind needs a text for each change
  // it allows. Apart from the return to test, the button speaks of submitting for approval.
  return (
    <ReasonConfirmDialog
      title={t(`integrations.changes.${name}.title`, { provider: t(`integrations.providers.${provider}.name`) })}
      description={t(`integrations.changes.${name}.${kind}`)}
      confirmLabel={t(name === 'toTest' ? 'integrations.changes.toTest.action' : 'approvals.submit')}
      destructive={name === 'toLive' || name === 'deactivate'}
      onConfirm={(reason) =>
        write(() => changeIntegration(provider, change, reason), { refresh: [staffIntegrationKeys.all] })
      }
      onClose={onClose}
    />
  )
}
