import { Banner, Button } from '@kelva/ui'
import { useEffect } from 'react'
import { resendVerification } from '../../auth/api'
import { useSessionStore } from '../../core/account/session'
import { apiErrorText } from '../../core/server/errorTexts'
import { ensureNamespaces, isNamespaceLoaded, useI18nNamespace } from '../../core/texts/i18n'
import { useAction } from '../../shell/parts/useAction'

/** Reminds people whose address is not verified, and sends them another link. */
export function VerifyEmailBanner() {
  const { t } = useI18nNamespace('auth')
  const { isBusy, run } = useAction(apiErrorText)
  const isDue = useSessionStore(({ me }) => me !== null && !me.emailVerified)
  useEffect(() => {
    if (isDue) void ensureNamespaces(['auth'])
  }, [isDue])
  if (!isDue || !isNamespaceLoaded('auth')) return null

  return (
    <Banner
      tone="warning"
      icon="inbox"
      action={
        <Button
          size="sm"
          variant="secondary"
          loading={isBusy}
          onClick={() => void run(resendVerification, { done: t('verify.resent') })}
        >
          {t('verify.bannerAction')}
        </Button>
      }
    >
      {t('verify.banner')}
    </Banner>
  )
}
