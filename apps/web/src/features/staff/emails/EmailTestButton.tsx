import type { LocaleCode } from '@kelva/contract/records'
import { Button } from '@kelva/ui'
import { useStaffAction, useStaffI18n } from '../kit'
import { sendTestEmail } from './api'

/** Sends the template to the user's own address. */
export function EmailTestButton({ name, locale, address }: { name: string; locale: LocaleCode; address: string }) {
  const { t } = useStaffI18n()
  const { isBusy, run } = useStaffAction()
  const send = () => run(() => sendTestEmail(name, locale), { done: ({ to }) => t('emails.tested', { to }) })
  return (
    <Button size="sm" variant="secondary" icon="send" loading={isBusy} onClick={send} className="staff-emails-test">
      <span className="qv-truncate">{t('emails.test', { to: address })}</span>
    </Button>
  )
}
