/*
 * Shows a settings block whose button opens a dialog for changing the password. The dialog submits
 * through usePasswordSubmission, which supplies one error for each of the two fields. A request
 * whose answer was lost is remembered, so that a later refusal of the current password can be
 * answered with one more try from the password that the lost request may have set.
 */
import { Button, Input, useToast } from '@kelva/ui'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { isUnanswered } from '../../../core/server/attempts'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { SettingsBlock } from '../../../shell/settingsKit'
import { changePassword } from './api'
import { isPasswordRefused, usePasswordSubmission } from './usePasswordSubmission'

const PASSWORD_MIN = 8

export function PasswordCard() {
  const { t } = useTranslation('settings')
  // The dialog is mounted only while this is true, so each opening starts with empty fields and no
  // remembered attempt.
  const [isOpen, setIsOpen] = useState(false)
  return (
    <SettingsBlock
      id="us-account-password"
      title={t('account.password')}
      actions={
        <Button variant="secondary" onClick={() => setIsOpen(true)}>
          {t('account.changePassword')}
        </Button>
      }
    >
      {isOpen && <PasswordDialog onClose={() => setIsOpen(false)} />}
    </SettingsBlock>
  )
}

function PasswordDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation('settings')
  const { toast } = useToast()
  const [current, setCurrent] = useState('')
  const [next, setNext] = useState('')
  const { isSending, passwordError, otherError, submit } = usePasswordSubmission()

  /** A change whose answer was lost: the new password may be valid already, and the old one invalid. */
  const unanswered = useRef<{ current: string; next: string }>(null)

  // Example: a change from A to B gets no answer, and the next try from A to C is refused because
  // the password is B already. The last request then changes B to C.
  async function change() {
    try {
      await changePassword(current, next)
    } catch (failure) {
      // Must be read before the next line, which may replace it with the present attempt.
      const earlier = unanswered.current
      if (isUnanswered(failure)) unanswered.current = { current, next }
      if (earlier?.current !== current || !isPasswordRefused(failure)) throw failure
      // If this try fails too, the first failure is reported, because it concerns the password
      // that the user typed.
      await changePassword(earlier.next, next).catch(() => {
        throw failure
      })
    }
  }

  async function save() {
    await change()
    toast({ tone: 'success', title: t('account.passwordChanged') })
    onClose()
  }

  return (
    <FormDialog
      title={t('account.changePassword')}
      submitLabel={t('common:actions.save')}
      canSubmit={current !== '' && next.length >= PASSWORD_MIN}
      isSending={isSending}
      onSubmit={() => submit(save)}
      onClose={onClose}
    >
      <Input
        type="password"
        autoFocus
        autoComplete="current-password"
        label={t('account.currentPassword')}
        value={current}
        error={passwordError}
        onChange={(event) => setCurrent(event.target.value)}
      />
      <Input
        type="password"
        autoComplete="new-password"
        label={t('account.newPassword')}
        help={t('account.newPasswordHelp', { count: PASSWORD_MIN })}
        value={next}
        error={otherError}
        onChange={(event) => setNext(event.target.value)}
      />
    </FormDialog>
  )
}
