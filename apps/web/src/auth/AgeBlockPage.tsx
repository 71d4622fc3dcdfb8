/*
 * Shows a signed-in account that is blocked for its age what remains open to it: the date of
 * deletion, an export of its data, a way to contact support and signing out. The block comes from
 * the session store, and the rest of the page does not depend on it.
 */
import { Banner, Button } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../core/account/session'
import { signOut } from '../core/account/signOut'
import { siteLink } from '../core/host/siteLinks'
import { formatDateTimeLong } from '../core/texts/format'
import { useLanguage } from '../core/texts/i18n'
import { DataExportCard } from '../shell/parts/DataExportCard'
import { AuthLayout } from './AuthLayout'

/** All that somebody too young for the platform sees of it. */
export function AgeBlockPage() {
  const { t } = useTranslation('auth')
  const language = useLanguage()
  // Undefined while the session has no user or no block. Then just the banner with the date is
  // left out; export, contact and sign-out stay within reach.
  const block = useSessionStore((state) => state.me?.ageBlock)
  return (
    <AuthLayout wide title={t('ageBlock.title')} subtitle={t('ageBlock.body')}>
      {block && (
        <Banner tone="warning" icon="warning">
          {t('ageBlock.deletion', { date: formatDateTimeLong(new Date(block.deleteAt), language) })}
        </Banner>
      )}
      <section className="auth-section">
        <h2>{t('ageBlock.exportTitle')}</h2>
        <p className="auth-hint">{t('ageBlock.exportBody')}</p>
        <DataExportCard />
      </section>
      <section className="auth-section">
        <h2>{t('ageBlock.wrongTitle')}</h2>
        <p className="auth-hint">{t('ageBlock.wrongBody')}</p>
        <a className="qv-btn qv-btn--secondary qv-btn--block" href={siteLink('contact', language)}>
          {t('ageBlock.contact')}
        </a>
      </section>
      <Button variant="ghost" block onClick={signOut}>
        {t('ageBlock.signOut')}
      </Button>
    </AuthLayout>
  )
}
