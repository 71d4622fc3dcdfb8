/*
 * Asks for one new credential value and a reason, then sends both and refreshes the integrations.
 * The typed text lives in local state, so closing the dialog discards it. `ReasonConfirmDialog`
 * supplies the reason, and the write runs only on confirmation.
 */
import { CREDENTIAL_MAX, type StaffIntegration } from '@kelva/contract/staff/integrations'
import { Input } from '@kelva/ui'
import { useState } from 'react'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'
import { setCredential, staffIntegrationKeys } from './api'

interface CredentialDialogProps {
  integration: StaffIntegration
  field: string
  onClose: () => void
}

/** Sets a new value of a credential. It exists only in this dialog, and the old one is never shown. */
export function CredentialDialog({ integration, field, onClose }: CredentialDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const [typed, setTyped] = useState('')
  // Checked and sent in trimmed form, while the input keeps the raw text. "  abc " is sent as
  // "abc", and spaces alone leave the button disabled.
  const value = typed.trim()
  const { provider, fields } = integration
  // A name that is not among the fields counts as not secret and would be typed in plain view.
  const isSecret = fields.some(({ name, secret }) => name === field && secret)
  const label = t(`integrations.fields.${field}.label`)
  return (
    <ReasonConfirmDialog
      title={t('integrations.credentialTitle', {
        provider: t(`integrations.providers.${provider}.name`),
        field: label,
      })}
      description={t('integrations.credentialText')}
      confirmLabel={t('actions.save')}
      canConfirm={value !== ''}
      onConfirm={(reason) =>
        write(() => setCredential(provider, field, value, reason), { refresh: [staffIntegrationKeys.all] })
      }
      onClose={onClose}
    >
      <Input
        label={label}
        help={t(`integrations.fields.${field}.help`)}
        type={isSecret ? 'password' : 'text'}
        // Browsers offer saved passwords even with "off".
        autoComplete={isSecret ? 'new-password' : 'off'}
        autoFocus
        spellCheck={false}
        maxLength={CREDENTIAL_MAX}
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
      />
    </ReasonConfirmDialog>
  )
}
