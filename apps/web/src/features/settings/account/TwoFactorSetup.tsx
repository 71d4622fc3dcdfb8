import { Button, Input, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { saveTextFile } from '../../../core/host/saveTextFile'
import { apiErrorText } from '../../../core/server/errorTexts'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { beginTwoStep, enableTwoStep, rereadMe, type TwoStepSetup } from './api'
import { BACKUP_CODES_FILE, backupCodesText } from './backupCodesFile'
import { CODE_LENGTH, CodeInput } from './CodeInput'

interface TwoFactorSetupProps {
  username: string
  onClose: () => void
}

/** The way to a second step: the password, the authenticator app's first code, and the codes for a lost phone. */
export function TwoFactorSetup({ username, onClose }: TwoFactorSetupProps) {
  const { t } = useTranslation('settings')
  const { toast } = useToast()
  const [password, setPassword] = useState('')
  const [setup, setSetup] = useState<TwoStepSetup | null>(null)
  const [code, setCode] = useState('')
  const [backupCodes, setBackupCodes] = useState<readonly string[] | null>(null)
  const { isSending, error, submit } = useSubmission(apiErrorText)

  async function begin() {
    setSetup(await beginTwoStep(password))
    setPassword('')
  }

  async function enable() {
    setBackupCodes(await enableTwoStep(code))
    // It is on, whether or not the record can be read again now; the gateway brings it too.
    rereadMe().then(
      () => toast({ tone: 'success', title: t('account.enabled') }),
      () => {},
    )
  }

  // One dialog for all steps: with one each, the closing of the first would take the focus from the second.
  const dialog = { title: t('account.twoFactor'), isSending, onClose }
  if (backupCodes) {
    return (
      <FormDialog
        {...dialog}
        title={t('account.backupTitle')}
        description={t('account.backupBody')}
        submitLabel={t('common:actions.done')}
        canSubmit
        onSubmit={onClose}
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
