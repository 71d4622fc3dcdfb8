import { Input } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { TwoStepCodeInput } from '../../../shell/parts/TwoStepCodeInput'
import type { Proof } from './api'
import { usePasswordSubmission } from './usePasswordSubmission'

const CODE_MIN = 6

interface ProofDialogProps {
  title: string
  description: string
  submitLabel: string
  destructive?: boolean
  /** Also asks for a code of the second step: from the authenticator app, or a backup code. */
  withCode?: boolean
  /** A rejection keeps the dialog open with the typed values. */
  onProof: (proof: Proof) => Promise<unknown>
  /** Called with a failure; without it the fields show the failure. */
  onFailure?: (failure: unknown) => void
  onClose: () => void
  children?: ReactNode
}

/** Asks for proof that the account belongs to the user, before it is changed. */
export function ProofDialog({ withCode = false, onProof, onFailure, onClose, children, ...dialog }: ProofDialogProps) {
  const { t } = useTranslation('settings')
  const [password, setPassword] = useState('')
  const [code, setCode] = useState('')
  const { isSending, passwordError, otherError, submit } = usePasswordSubmission()

  async function prove() {
    try {
      await onProof(withCode ? { password, code } : { password })
      onClose()
    } catch (failure) {
      if (!onFailure) throw failure
      onFailure(failure)
    }
  }

  return (
    <FormDialog
      {...dialog}
      canSubmit={password !== '' && (!withCode || code.length >= CODE_MIN)}
      isSending={isSending}
      onSubmit={() => submit(prove)}
      onClose={onClose}
    >
      {children}
      <Input
        type="password"
        autoFocus
        autoComplete="current-password"
        label={t('account.currentPassword')}
        value={password}
        error={passwordError ?? (!withCode && otherError)}
        onChange={(event) => setPassword(event.target.value)}
      />
      {withCode && <TwoStepCodeInput label={t('account.code')} value={code} error={otherError} onChange={setCode} />}
    </FormDialog>
  )
}
