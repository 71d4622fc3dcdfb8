/*
 * Draws the common frame for the screens of signing in and the like: a backdrop, a language
 * switch, the brand link, a card with the caller's content, and links to the legal pages. The
 * language in use decides both the target of the switch and the version of the legal pages that
 * the links open. The theme is applied twice, once to the frame in its dark form and once to the
 * card as it is.
 */
import type { SitePage } from '@kelva/contract/sitePages'
import { darkTheme } from '@kelva/tokens/themes'
import { Button, joinClassNames, useTheme, Wordmark } from '@kelva/ui'
import { Fragment, type ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { SITE_URL } from '../core/host/config'
import { siteLink } from '../core/host/siteLinks'
import { setLanguage, useLanguage } from '../core/texts/i18n'
import { AuthBackdrop } from './AuthBackdrop'
import './auth.css'

/**
 * Shown in this order. `satisfies` rejects a name that is no site page, while `as const` keeps the
 * literal names from which the `legal.` text keys are built.
 */
const LEGAL_PAGES = ['terms', 'privacy', 'kvkk'] as const satisfies readonly SitePage[]

export interface AuthLayoutProps {
  title: ReactNode
  subtitle?: ReactNode
  children?: ReactNode
  /** Shown below the card. */
  footer?: ReactNode
  /**
   * Adds `is-wide` to the card; left out, it counts as false.
   */
  wide?: boolean
}

/** The frame of every screen outside the signed-in application. */
export function AuthLayout({ title, subtitle, children, footer, wide = false }: AuthLayoutProps) {
  const { t } = useTranslation('common')
  const { resolved: theme } = useTheme()
  const language = useLanguage()
  // The switch knows two languages: from `en` it leads to `tr`, from anything else to `en`.
  const other = language === 'en' ? 'tr' : 'en'
  return (
    // The landscape around the card is dark in every theme, and so the texts on it use a dark theme.
    <div className="auth qv-root" data-theme={darkTheme(theme)}>
      <AuthBackdrop />
      <header className="auth-top">
        <Button variant="ghost" size="sm" lang={other} onClick={() => void setLanguage(other)}>
          {t(`language.${other}`)}
        </Button>
      </header>
      <main className="auth-main">
        <a className="auth-brand" href={SITE_URL} aria-label="KELVA">
          <Wordmark height={32} surface="dark" decorative />
        </a>
        <section className={joinClassNames('auth-card', wide && 'is-wide')} data-theme={theme}>
          <h1 className="auth-title">{title}</h1>
          {subtitle && <p className="auth-sub">{subtitle}</p>}
          {children}
        </section>
        {footer && <p className="auth-foot">{footer}</p>}
      </main>
      <footer className="auth-legal">
        {LEGAL_PAGES.map((page, index) => (
          <Fragment key={page}>
            {index > 0 && <span aria-hidden="true">·</span>}
            <a href={siteLink(page, language)}>{t(`legal.${page}`)}</a>
          </Fragment>
        ))}
      </footer>
    </div>
  )
}
