import { Banner, Button, useToast } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { resendVerification } from '../../auth/api'
import { useSessionStore } from '../../core/account/session'
import { apiErrorText } from '../../core/server/errorTexts'
import { ensureNamespaces, isNamespaceLoaded, useI18nNamespace } from '../../core/texts/i18n'

/** Reminds people whose address is not verified, and sends them another link. */
export function VerifyEmailBanner() {
  const { t } = useI18nNamespace('auth')
  const { toast } = useToast()
  const isDue = useSessionStore(({ me }) => me !== null && !me.emailVerified)
  const [isSending, setIsSending] = useState(false)
  useEffect(() => {
    if (isDue) void ensureNamespaces(['auth'])
  }, [isDue])
  if (!isDue || !isNamespaceLoaded('auth')) return null

  async function resend() {
    setIsSending(true)
    try {
      await resendVerification()
      toast({ tone: 'success', title: t('verify.resent') })
    } catch (error) {
      toast({ tone: 'error', title: apiErrorText(error) })
    } finally {
      setIsSending(false)
    }
  }

  return (
    <Banner
      tone="warning"
      icon="inbox"
      action={
        <Button size="sm" variant="secondary" loading={isSending} onClick={resend}>
          {t('verify.bannerAction')}
        </Button>
      }
    >
      {t('verify.banner')}
    </Banner>
  )
}
