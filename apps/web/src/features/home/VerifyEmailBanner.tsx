/*
 * Shows a banner with a button for another link while the signed-in person's address is
 * unverified.
 */
import { Banner } from '@kelva/ui'
import { useEffect } from 'react'
import { ResendVerification } from '../../auth/ResendVerification'
import { useSessionStore } from '../../core/account/session'
import { ensureNamespaces, isNamespaceLoaded, useI18nNamespace } from '../../core/texts/i18n'

/** Reminds people whose address is not verified, and sends them another link. */
export function VerifyEmailBanner() {
  const { t } = useI18nNamespace('auth')
  // Without a session user nothing is due.
  const isDue = useSessionStore(({ me }) => me !== null && !me.emailVerified)
  // The `auth` texts are requested only for people who need the banner; until they are loaded,
  // nothing is drawn.
  useEffect(() => {
    if (isDue) void ensureNamespaces(['auth'])
  }, [isDue])
  if (!isDue || !isNamespaceLoaded('auth')) return null

  return (
    <Banner tone="warning" icon="inbox" action={<ResendVerification />}>
      {t('verify.banner')}
    </Banner>
  )
}
