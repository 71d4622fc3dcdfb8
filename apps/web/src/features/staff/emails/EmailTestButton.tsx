import type { LocaleCode } from '@kelva/contract/records'
import { Button, useToast } from '@kelva/ui'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { useStaffErrorText, useStaffI18n } from '../kit'
import { sendTestEmail } from './api'

/** Sends the template to whoever looks at it. */
export function EmailTestButton({ name, locale, address }: { name: string; locale: LocaleCode; address: string }) {
  const { t } = useStaffI18n()
  const { toast } = useToast()
  const errorText = useStaffErrorText()
  const { isBusy, run } = useOneAtATime()

  const send = () =>
    run(async () => {
      try {
        const { to } = await sendTestEmail(name, locale)
        toast({ tone: 'success', title: t('emails.tested', { to }) })
      } catch (error) {
        toast({ tone: 'error', title: errorText(error) })
      }
    })

  return (
    <Button size="sm" variant="secondary" icon="send" loading={isBusy} onClick={send} className="staff-emails-test">
      <span className="qv-truncate">{t('emails.test', { to: address })}</span>
    </Button>
  )
}
