import type { SitePage } from '@kelva/contract/sitePages'
import { Button, Icon, Skeleton } from '@kelva/ui'
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { isAndroidApp, isDesktopApp, isIosApp, phoneBridge } from '../../../core/host/config'
import { siteLink } from '../../../core/host/siteLinks'
import { useGatewayStore } from '../../../core/realtime/store'
import { localeTag } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import { APP_VERSION, BUILD_SHA, BUILT_AT, BUNDLED_DEPENDENCIES } from '../../../shell/appVersion'
import { openFeedback } from '../../../shell/feedback/feedback'
import { SettingsBlock } from '../../../shell/settingsKit'
import './about.css'

const LINKS = ['terms', 'privacy', 'kvkk', 'help', 'status'] as const satisfies readonly SitePage[]

/** The version, links to rules and help, and the licences of the used packages. */
export function AboutSection() {
  return (
    <>
      <BuildBlock />
      <LinksBlock />
      <LicensesBlock />
    </>
  )
}

function BuildBlock() {
  const { t } = useTranslation('settings')
  const language = useLanguage()
  const updateChannel = useGatewayStore((state) => state.settings?.desktop.updateChannel ?? 'stable')
  const version = phoneBridge?.version ? `${phoneBridge.version} (${phoneBridge.build})` : APP_VERSION
  const host = isIosApp ? 'ios' : isAndroidApp ? 'android' : 'web'
  return (
    <SettingsBlock id="us-build">
      <dl className="us-build">
        <dt>{t('about.version')}</dt>
        <dd>{version}</dd>
        <dt>{t('about.build')}</dt>
        <dd>
          <span className="qv-t-mono">{BUILD_SHA}</span>
          {` · ${new Date(BUILT_AT).toLocaleDateString(localeTag(language))}`}
        </dd>
        <dt>{t('about.channel')}</dt>
        <dd>{isDesktopApp ? t(`updates.channels.${updateChannel}`) : t(`about.${host}Channel`)}</dd>
      </dl>
      {isDesktopApp ? (
        <div>
          <Link to="/settings/updates" replace className="qv-btn qv-btn--secondary qv-btn--sm">
            {t('updates.check')}
          </Link>
        </div>
      ) : (
        <p className="qv-t-sm qv-c-3 us-build-note">
          {t(host === 'web' ? 'about.webAlwaysCurrent' : `about.${host}Updates`)}
        </p>
      )}
    </SettingsBlock>
  )
}

function LinksBlock() {
  const { t } = useTranslation('settings')
  const { t: tCommon } = useTranslation('common')
  const language = useLanguage()
  return (
    <SettingsBlock id="us-links" title={t('about.linksTitle')}>
      <ul className="us-links">
        {LINKS.map((page) => (
          <li key={page}>
            <a href={siteLink(page, language)} target="_blank" rel="noopener noreferrer">
              {t(`about.links.${page}`)}
              <Icon name="external" size={16} />
            </a>
          </li>
        ))}
      </ul>
      <div>
        <Button variant="secondary" size="sm" icon="chat" onClick={openFeedback}>
          {tCommon('feedback.open')}
        </Button>
      </div>
    </SettingsBlock>
  )
}

function LicensesBlock() {
  const { t } = useTranslation('settings')
  return (
    <SettingsBlock id="us-licenses" title={t('about.licensesTitle')} description={t('about.licensesHelp')}>
      <details className="us-licenses">
        <summary>{t('about.licensesShow', { count: BUNDLED_DEPENDENCIES.length })}</summary>
        <ul>
          {BUNDLED_DEPENDENCIES.map(({ name, version }) => (
            <li key={name}>
              <span className="qv-t-mono">{name}</span> {version}
            </li>
          ))}
        </ul>
      </details>
      <LicenseTexts />
    </SettingsBlock>
  )
}

/** The build places the file beside the page, in the apps too. */
async function readLicenses(): Promise<string> {
  const response = await fetch('/licenses.txt')
  if (!response.ok) throw new Error(`The licenses were answered with ${response.status}.`)
  return response.text()
}

function LicenseTexts() {
  const { t } = useTranslation('settings')
  const [isOpen, setOpen] = useState(false)
  const { data, isError, refetch } = useQuery({ queryKey: ['licenses'], queryFn: readLicenses, enabled: isOpen })
  return (
    <details className="us-licenses" onToggle={(event) => setOpen(event.currentTarget.open)}>
      <summary>{t('about.licensesTexts')}</summary>
      {data ? (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
        <pre tabIndex={0}>{data}</pre>
      ) : isError ? (
        <Button size="sm" variant="secondary" icon="refresh" onClick={() => refetch()}>
          {t('retry')}
        </Button>
      ) : (
        <Skeleton h={240} r={8} />
      )}
    </details>
  )
}
