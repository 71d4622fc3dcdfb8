/*
 * Verifies a mobile number in two steps: entering the number, then the code sent to it. The step
 * depends on sentTo, where null asks for the number and any string asks for the code. Both steps
 * share one submission state and so one error, which lets a refused code be explained beside the
 * number. The parent receives status changes and the success, and has to close the dialog.
 */
import { normalizeMobileNumber } from '@kelva/contract/identity'
import { Button, Input } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ApiError } from '../../../core/server/api'
import { apiErrorText } from '../../../core/server/errorTexts'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { type PhoneStatus, readPhone, sendPhoneCode, verifyPhone } from './api'
import { CODE_LENGTH, CodeInput } from './CodeInput'
import { phoneErrorMessage } from './identityErrors'

interface PhoneVerifyDialogProps {
  /** If a code has been sent already, the dialog starts by asking for it. */
  status: PhoneStatus
  onStatus: (status: PhoneStatus) => void
  onVerified: (status: PhoneStatus) => void
  onClose: () => void
}

/** Sends a code to a mobile number and asks for it. */
export function PhoneVerifyDialog({ status, onStatus, onVerified, onClose }: PhoneVerifyDialogProps) {
  const { t } = useTranslation('settings')
  // The prop counts only on mounting; a later change of it does not move the dialog to another
  // step.
  const [sentTo, setSentTo] = useState(status.pending?.hint ?? null)
  const [phone, setPhone] = useState('')
  const [code, setCode] = useState('')
  const { isSending, error, setError, submit } = useSubmission((failure) => {
    const message = phoneErrorMessage(failure)
    return message ? t(message.key, { count: message.count }) : apiErrorText(failure)
  })

  async function send() {
    const answer = await sendPhoneCode(phone)
    onStatus(answer)
    // A code from an earlier round stays in the state when the step changes, so it is emptied for
    // the new one.
    setCode('')
    // Falls back to an empty string because null would bring back the number step although the
    // request succeeded.
    setSentTo(answer.pending?.hint ?? '')
  }

  async function verify() {
    try {
      onVerified(await verifyPhone(code))
    } catch (failure) {
      // This code cannot be tried again; the reason is shown beside the number.
      const isOver =
        failure instanceof ApiError && failure.code === 'CONFLICT' && failure.details?.reason !== 'WRONG_CODE'
      // TOO_MANY, for example, clears the pending code and returns to the number, while WRONG_CODE
      // or a lost answer leaves the code step open.
      if (isOver) {
        onStatus({ ...status, pending: null })
        setSentTo(null)
      }
      // Rethrown in both cases, so that useSubmission can set the error text.
      throw failure
    }
  }

  /** A code works once. After a lost answer the next one is sent only if the first has verified nothing. */
  async function findVerified() {
    // Returning nothing lets the submission go on to verify. Returning the status ends it without
    // verify, so onVerified has to be called here.
    const known = await readPhone()
    if (!known.verified) return
    onVerified(known)
    return known
  }

  if (sentTo === null) {
    // Computed on every render but used only on submit, so a half-typed number shows no error.
    const isMobile = normalizeMobileNumber(phone) !== null
    return (
      <FormDialog
        title={t('account.addPhone')}
        submitLabel={t('account.phoneSend')}
        canSubmit={phone.trim() !== ''}
        isSending={isSending}
        onSubmit={() => (isMobile ? submit(send) : setError(t('account.phoneErrors.invalid')))}
        onClose={onClose}
      >
        <Input
          key="number"
          autoFocus
          type="tel"
          inputMode="tel"
          autoComplete="tel-national"
          label={t('account.phone')}
          placeholder={t('account.phonePlaceholder')}
          help={t('account.phoneNumberHelp')}
          error={error}
          value={phone}
          onChange={(event) => setPhone(event.target.value)}
        />
      </FormDialog>
    )
  }

  return (
    <FormDialog
      title={t('account.addPhone')}
      submitLabel={t('account.phoneVerify')}
      canSubmit={code.length === CODE_LENGTH}
      isSending={isSending}
      onSubmit={() => submit<unknown>(verify, { asked: 'verification', find: findVerified })}
      onClose={onClose}
      otherAction={
        <Button
          variant="ghost"
          disabled={isSending}
          onClick={() => {
            // The error is shared by both steps; without this, a message about the code would
            // appear beside the number.
            setError(null)
            setSentTo(null)
          }}
        >
          {t('account.phoneOtherNumber')}
        </Button>
      }
    >
      <CodeInput
        key="code"
        label={t('account.phoneCode')}
        help={t('account.phoneCodeHelp', { hint: sentTo })}
        error={error}
        value={code}
        onChange={setCode}
      />
    </FormDialog>
  )
}
