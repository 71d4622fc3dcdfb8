/*
 * Draws one provider from the props and opens a dialog for whatever the user picks. Two pieces of
 * local state hold the pick: the field to enter, or the change to confirm. Null means closed, and
 * `onClose` sets it back to null. The card never alters the integration itself; the dialogs write
 * and refresh the list, and new props then bring the new state.
 */
import type { IntegrationChange, StaffIntegration } from '@kelva/contract/staff/integrations'
import { Badge, Button } from '@kelva/ui'
import { useState } from 'react'
import { StaffPanel, useStaffI18n } from '../kit'
import { CallbackAddress } from './CallbackAddress'
import { CredentialDialog } from './CredentialDialog'
import { CredentialList } from './CredentialList'
import { changeName, IntegrationChangeDialog } from './IntegrationChangeDialog'
import './integrations.css'

/** One provider: its state, its credentials, and the possible actions. */
export function IntegrationCard({ integration }: { integration: StaffIntegration }) {
  const { t } = useStaffI18n()
  const [entering, setEntering] = useState<string | null>(null)
  // Holds the requested target, not the current state, so an open dialog keeps its meaning even if
  // the list is refreshed behind it.
  const [change, setChange] = useState<IntegrationChange | null>(null)
  const { provider, kind, active, live, complete, callbackUrl, fields } = integration
  const isPayment = kind === 'PAYMENT'

  // `isOn` is the current state of the switch that `next` would flip. Missing credentials block
  // only turning on: with `complete` false, an active provider can still be turned off, but an
  // inactive one cannot be activated.
  const action = (next: IntegrationChange, isOn: boolean, variant?: 'secondary') => (
    <Button size="sm" variant={variant} disabled={!isOn && !complete} onClick={() => setChange(next)}>
      {t(`integrations.changes.${changeName(next)}.action`)}
    </Button>
  )
  // The live or test badge and its button exist only for payments; other kinds show their kind
  // instead. The general description appears only for a non-payment provider without a callback
  // address.
  return (
    <StaffPanel
      testId={`integration-${provider}`}
      title={t(`integrations.providers.${provider}.name`)}
      actions={
        <span className="staff-integration-row">
          <Badge tone={active ? 'success' : 'outline'}>{t(`integrations.state.${active ? 'active' : 'off'}`)}</Badge>
          {isPayment ? (
            <Badge tone={live ? 'warning' : 'neutral'}>{t(`integrations.state.${live ? 'live' : 'test'}`)}</Badge>
          ) : (
            <Badge>{t(`integrations.state.${kind}`)}</Badge>
          )}
        </span>
      }
    >
      {fields.length > 0 && <CredentialList fields={fields} onEnter={setEntering} />}
      {callbackUrl && <CallbackAddress provider={provider} address={callbackUrl} />}
      {!callbackUrl && !isPayment && (
        <p className="qv-t-sm qv-c-2">{t(`integrations.providers.${provider}.description`)}</p>
      )}
      {!complete && (
        <p className="qv-t-sm qv-c-3">{t(`integrations.${isPayment ? 'incompletePayment' : 'incomplete'}`)}</p>
      )}
      <div className="staff-integration-row">
        {action({ active: !active }, active, active ? 'secondary' : undefined)}
        {isPayment && action({ live: !live }, live, 'secondary')}
      </div>
      {entering && <CredentialDialog integration={integration} field={entering} onClose={() => setEntering(null)} />}
      {change && <IntegrationChangeDialog integration={integration} change={change} onClose={() => setChange(null)} />}
    </StaffPanel>
  )
}
