import { Button, Input, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../../../core/account/session'
import { saveTextFile } from '../../../core/host/saveTextFile'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useDirtyFlag } from '../../../shell/parts/unsaved'
import { useJustChanged } from '../../../shell/parts/useJustChanged'
import { beginTwoStep, disableTwoStep, enableTwoStep, rereadMe, type TwoStepSetup } from './api'
import { BACKUP_CODES_FILE, backupCodesText } from './backupCodesFile'
import { CODE_LENGTH, CodeInput } from './CodeInput'
import { usePasswordSubmission } from './usePasswordSubmission'

interface TwoFactorSetupProps {
  username: string
  /** From the account's present record. */
  isOn: boolean
  onClose: () => void
}

/** The setup of two-step sign-in: the password, the first code of the app, and the backup codes. */
export function TwoFactorSetup({ username, isOn, onClose }: TwoFactorSetupProps) {
  const { t } = useTranslation('settings')
  const { toast } = useToast()
  const [password, setPassword] = useState('')
  const [setup, setSetup] = useState<TwoStepSetup | null>(null)
  const [code, setCode] = useState('')
  const [backupCodes, setBackupCodes] = useState<readonly string[] | null>(null)
  const areCodesUnread = useJustChanged(backupCodes)
  const { isSending, passwordError, otherError, submit } = usePasswordSubmission()
  const error = passwordError ?? otherError
  /** A try has failed. If two-step sign-in is on nevertheless, the answer was lost, and the backup codes with it. */
  const [hasFailed, setHasFailed] = useState(false)
  // The codes are shown only once, so going back or closing the window asks first, also while they are on their way.
  useDirtyFlag(backupCodes !== null || (setup !== null && isSending))

  async function begin() {
    setSetup(await beginTwoStep(password))
    setPassword('')
  }

  async function enable() {
    try {
      setBackupCodes(await enableTwoStep(code))
    } catch (failure) {
      await rereadMe().catch(() => {})
      setHasFailed(true)
      if (!useSessionStore.getState().me?.twoFactorEnabled) throw failure
      // Codes of the app work once.
      return setCode('')
    }
    // It is on, even if the record cannot be read again now; the gateway sends it too.
    rereadMe().then(
      () => toast({ tone: 'success', title: t('account.enabled') }),
      () => {},
    )
  }

  /** Only a new setup creates backup codes. */
  async function renew() {
    await disableTwoStep({ password, code })
    // It is off from here on. If the next step fails, the setup starts again with the password.
    setHasFailed(false)
    setSetup(null)
    setCode('')
    await begin()
  }

  // One dialog for all steps: otherwise closing the first would take the focus from the second.
  const dialog = { title: t('account.twoFactor'), isSending, onClose }
  if (backupCodes) {
    return (
      <FormDialog
        {...dialog}
        title={t('account.backupTitle')}
        dismissable={false}
        description={t('account.backupBody')}
        submitLabel={t('common:actions.done')}
        canSubmit
        // A second press may have been meant for the step before, whose button stood here.
        onSubmit={() => !areCodesUnread() && onClose()}
        otherAction={
          <Button
            variant="secondary"
            icon="download"
            onClick={() => saveTextFile(BACKUP_CODES_FILE, backupCodesText(username, backupCodes))}
          >
            {t('account.download')}
          </Button>
        }
      >
        <ul className="account-codes" aria-label={t('account.backupTitle')}>
          {backupCodes.map((backupCode) => (
            <li key={backupCode}>{backupCode}</li>
          ))}
        </ul>
      </FormDialog>
    )
  }
  if (setup && isOn && hasFailed) {
    return (
      <FormDialog
        {...dialog}
        description={t('account.codesLost')}
        submitLabel={t('account.codesRenew')}
        canSubmit={password !== '' && code.length === CODE_LENGTH}
        onSubmit={() => submit(renew)}
      >
        <Input
          type="password"
          autoFocus
          autoComplete="current-password"
          label={t('account.currentPassword')}
          value={password}
          error={passwordError}
          onChange={(event) => setPassword(event.target.value)}
        />
        <CodeInput autoFocus={false} label={t('account.code')} value={code} error={otherError} onChange={setCode} />
      </FormDialog>
    )
  }
  if (setup) {
    return (
      <FormDialog
        {...dialog}
        submitLabel={t('account.verifyEnable')}
        canSubmit={code.length === CODE_LENGTH}
        onSubmit={() => submit(enable)}
      >
        <p className="account-step">{t('account.setupStep1')}</p>
        <img className="account-qr" src={setup.qrDataUrl} width={180} height={180} alt={t('account.twoFactor')} />
        <p className="account-key">
          {t('account.manualKey')} <code>{setup.secret}</code>
        </p>
        <p className="account-step">{t('account.setupStep2')}</p>
        <CodeInput label={t('account.code')} value={code} error={error} onChange={setCode} />
      </FormDialog>
    )
  }
  return (
    <FormDialog
      {...dialog}
      submitLabel={t('common:actions.continue')}
      canSubmit={password !== ''}
      onSubmit={() => submit(begin)}
    >
      <Input
        type="password"
        autoFocus
        autoComplete="current-password"
        label={t('account.currentPassword')}
        value={password}
        error={error}
        onChange={(event) => setPassword(event.target.value)}
      />
    </FormDialog>
  )
}
