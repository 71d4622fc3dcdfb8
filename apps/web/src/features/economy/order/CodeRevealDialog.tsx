/*
 * Collects the password, and also the two-step code from users who have that sign-in turned on,
 * and trades them for the codes of one order. Submitting the form runs reveal through
 * useSubmission, whose sending state and error text flow back into the dialog. The codes leave
 * through onCodes for the caller to keep, and the order itself is then marked as stale in the
 * query cache.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Input } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { TwoStepCodeInput } from '../../../shell/parts/TwoStepCodeInput'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { marketKeys, type RevealedCode, revealCodes } from '../api'
import { useMarketText } from '../useMarketText'

interface CodeRevealDialogProps {
  orderId: Snowflake
  /**
   * Called before onClose, and only after the server has accepted the proof.
   */
  onCodes: (codes: readonly RevealedCode[]) => void
  onClose: () => void
}

/** Asks buyers to prove their identity before the codes of an order are shown. */
export function CodeRevealDialog({ orderId, onCodes, onClose }: CodeRevealDialogProps) {
  const { t } = useMarketText()
  const cache = useQueryClient()
  const hasTwoSteps = useGatewayStore((state) => Boolean(state.me?.twoFactorEnabled))
  const [password, setPassword] = useState('')
  const [code, setCode] = useState('')
  const { isSending, error, submit } = useSubmission(useApiErrorText())

  async function reveal() {
    // A refused proof throws here, so nothing below runs: the dialog stays open with the typed
    // text and shows the error.
    const answer = await revealCodes(orderId, password, hasTwoSteps ? code : undefined)
    onCodes(answer.codes)
    // Not awaited, so that the dialog closes without waiting for the order to be read again.
    void cache.invalidateQueries({ queryKey: marketKeys.order(orderId) })
    onClose()
  }

  return (
    <FormDialog
      title={t('order.revealTitle')}
      description={t('order.revealDescription')}
      submitLabel={t('order.reveal')}
      canSubmit={password !== '' && (!hasTwoSteps || code !== '')}
      isSending={isSending}
      onSubmit={() => submit(reveal)}
      onClose={onClose}
    >
      <Input
        type="password"
        autoFocus
        autoComplete="current-password"
        label={t('order.password')}
        value={password}
        onChange={(event) => setPassword(event.target.value)}
      />
      {hasTwoSteps && <TwoStepCodeInput label={t('order.code')} value={code} onChange={setCode} />}
      {error && (
        <p role="alert" className="dialog-error">
          {error}
        </p>
      )}
    </FormDialog>
  )
}
