/*
 * Shows the installed version, the state of updates and the choices about them. The state lives in
 * the useDesktopUpdate store: VersionBlock turns it into a sentence and picks the one action that
 * fits, which is installing, opening the store or checking. CheckButton writes the host's answer
 * back to the same store, so the sentence follows from it. ChannelBlock works on the account's
 * desktop preferences instead, and is absent for a copy from the store.
 */
import type { LocaleCode } from '@kelva/contract/records'
import type { DesktopPrefs, UpdateState } from '@kelva/shared/desktopBridge'
import { Banner, Button, RadioGroup } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import { desktopBridge } from '../../core/host/config'
import { localeTag } from '../../core/texts/format'
import { useLanguage } from '../../core/texts/i18n'
import { APP_VERSION } from '../appVersion'
import { useAction } from '../parts/useAction'
import { SettingsBlock, SettingsLoader, SwitchRow } from '../settingsKit'
import { useDesktopUpdate } from './hostState'
import { useChangeDesktopPrefs } from './useDesktopPrefs'
import './desktopSettings.css'

/**
 * Maps the host's reasons to text keys. Only 'no-feed' differs, since its key is written noFeed.
 */
const DISABLED_TEXTS = { dev: 'dev', 'no-feed': 'noFeed', unsupported: 'unsupported', store: 'store' } as const

/** One sentence about the state of the desktop application's updates. */
function updateText(t: TFunction<'desktop'>, state: UpdateState, language: LocaleCode): string {
  // The phase narrows the type of state, so version, percent, reason and checkedAt can be read
  // only in the cases that have them.
  switch (state.phase) {
    case 'disabled':
      return t(`updates.${DISABLED_TEXTS[state.reason]}`)
    case 'not-available': {
      const time = new Date(state.checkedAt).toLocaleTimeString(localeTag(language), {
        hour: '2-digit',
        minute: '2-digit',
      })
      // Two texts make one sentence pair: that the application is current, and the local time of
      // the last check in the user's language.
      return `${t('updates.current')} ${t('updates.lastChecked', { time })}`
    }
    case 'downloading':
      // The percentage may have decimals, so 41.6 is shown as 42.
      return t('updates.downloading', { version: state.version, percent: Math.round(state.percent) })
    case 'available':
    case 'downloaded':
      return t(`updates.${state.phase}`, { version: state.version })
    // The remaining phases, such as 'checking' and 'error', need no values. Their names serve as
    // text keys, so a new phase without a case needs a text under its own name.
    default:
      return t(`updates.${state.phase}`)
  }
}

export function UpdatesSection() {
  const state = useDesktopUpdate((store) => store.state)
  // False while the state is still null, so the channel choice is shown until the host reports a
  // copy from the store.
  const isStoreCopy = state?.phase === 'disabled' && state.reason === 'store'
  return (
    <SettingsLoader>
      {({ desktop }) => (
        <>
          <VersionBlock state={state} isStoreCopy={isStoreCopy} />
          {!isStoreCopy && <ChannelBlock prefs={desktop} />}
        </>
      )}
    </SettingsLoader>
  )
}

function VersionBlock({ state, isStoreCopy }: { state: UpdateState | null; isStoreCopy: boolean }) {
  const { t } = useTranslation('settings')
  const { t: tDesktop } = useTranslation('desktop')
  const language = useLanguage()
  // Null until the host has reported, which leaves the live paragraph empty but in place. Screen
  // readers announce changes more reliably in a region that already exists.
  const status = state && updateText(tDesktop, state, language)
  const isReady = state?.phase === 'downloaded'
  const runtime = desktopBridge?.versions.electron
  // Taken off its object and called on its own later, so the function must not depend on this.
  // Without it, a copy from the store falls through to the check button, which is disabled in that
  // phase.
  const openSystem = desktopBridge?.settings.openSystem
  return (
    <SettingsBlock id="desktop-version" title={t('updates.version')}>
      <dl className="desk-versions">
        <dt>{t('updates.version')}</dt>
        <dd>{desktopBridge?.version ?? APP_VERSION}</dd>
        {runtime && (
          <>
            <dt>Electron</dt>
            <dd>{runtime}</dd>
          </>
        )}
      </dl>
      {/* Once the update is there, a notice of its own shows that, but it is still announced from here. */}
      <p aria-live="polite" className={isReady ? 'qv-sr' : 'desk-note'}>
        {status}
      </p>
      {isReady ? (
        <Banner
          tone="accent"
          icon="download"
          live="off"
          action={
            <Button size="sm" onClick={() => desktopBridge?.updates.install()}>
              {tDesktop('updates.restart')}
            </Button>
          }
        >
          {status}
        </Banner>
      ) : isStoreCopy && openSystem ? (
        <div>
          <Button variant="secondary" icon="external" onClick={() => openSystem('store-updates')}>
            {t('updates.checkStore')}
          </Button>
        </div>
      ) : (
        <CheckButton state={state} />
      )}
    </SettingsBlock>
  )
}

/**
 * The button also shows as busy for a check or download that was not started here, because the
 * phase in the store counts as well as its own action.
 */
function CheckButton({ state }: { state: UpdateState | null }) {
  const { t } = useTranslation('settings')
  const { isBusy, run } = useAction(t('updates.checkFailed'))

  async function check() {
    // The bridge is certain here because the button is disabled without it. This state is the
    // host's answer and hides the prop of the same name.
    const { state } = await desktopBridge!.updates.check()
    // Stored before the error test, so the sentence above the button shows a failed check as well.
    useDesktopUpdate.setState({ state })
    // A failed check comes back as an ordinary answer, so it is turned into an exception for run()
    // to treat as a failure.
    if (state.phase === 'error') throw new Error(t('updates.checkFailed'))
    // Only "nothing new" gets a message. An update that was found returns undefined, since the
    // sentence in VersionBlock already tells of it.
    return state.phase === 'not-available' ? t('updates.upToDate') : undefined
  }

  return (
    <div>
      <Button
        variant="secondary"
        icon="refresh"
        disabled={!desktopBridge || state?.phase === 'disabled'}
        loading={isBusy || state?.phase === 'checking' || state?.phase === 'downloading'}
        onClick={() => void run(check, { done: (text) => text })}
      >
        {t('updates.check')}
      </Button>
    </div>
  )
}

/**
 * Each control passes on just the field it changed, so the other desktop preferences are not
 * written back from an older render.
 */
function ChannelBlock({ prefs }: { prefs: DesktopPrefs }) {
  const { t } = useTranslation('settings')
  const change = useChangeDesktopPrefs()
  return (
    <SettingsBlock id="desktop-channel" title={t('updates.channel')} description={t('updates.channelHelp')}>
      <RadioGroup
        label={t('updates.channel')}
        value={prefs.updateChannel}
        onValueChange={(updateChannel) => change({ updateChannel })}
        options={(['stable', 'beta'] as const).map((value) => ({
          value,
          label: t(`updates.channels.${value}`),
          description: t(`updates.channels.${value}Help`),
        }))}
      />
      <SwitchRow
        label={t('updates.autoInstall')}
        description={t('updates.autoInstallHelp')}
        checked={prefs.autoInstallUpdates}
        onChange={(autoInstallUpdates) => change({ autoInstallUpdates })}
      />
    </SettingsBlock>
  )
}
