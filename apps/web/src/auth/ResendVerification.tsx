/*
 * Renders a small button that runs resendVerification through useAction, which supplies the busy
 * state for the button and takes the text for success here and apiErrorText for failures.
 */
import { Button } from '@kelva/ui'
import { apiErrorText } from '../core/server/errorTexts'
import { useI18nNamespace } from '../core/texts/i18n'
import { useAction } from '../shell/parts/useAction'
import { resendVerification } from './api'

/** Beside a text that asks to verify the address: mails another link. */
export function ResendVerification() {
  const { t } = useI18nNamespace('auth')
  const { isBusy, run } = useAction(apiErrorText)
  return (
    <Button
      size="sm"
      variant="secondary"
      loading={isBusy}
      onClick={() => void run(resendVerification, { done: t('verify.resent') })}
    >
      {t('verify.bannerAction')}
    </Button>
  )
}
