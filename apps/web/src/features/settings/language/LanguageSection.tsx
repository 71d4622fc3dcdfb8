/*
 * Lets the user choose the language of the interface, the clock format and the time zone. The
 * loaded settings go only to the time block, while the language block reads the active language
 * through useLanguage. A new language is applied to this page first and then written twice, to the
 * settings and to the account; a change in the time block is a single save of one field.
 */
import type { LocaleCode, User } from '@kelva/contract/records'
import { DEFAULT_TIME_ZONE, type UserSettings } from '@kelva/contract/userSettings'
import { toLowerTr } from '@kelva/shared/folding'
import { Button, Icon, Input, joinClassNames, SelectField } from '@kelva/ui'
import { type KeyboardEvent, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../../../core/account/session'
import { takeMe } from '../../../core/account/takeMe'
import { useSaveSettings } from '../../../core/account/userSettings'
import { api } from '../../../core/server/api'
import { localeTag } from '../../../core/texts/format'
import { setLanguage, useLanguage } from '../../../core/texts/i18n'
import { deviceTimeZone } from '../../../core/texts/timeZone'
import { SettingsBlock, SettingsLoader, SwitchRow } from '../../../shell/settingsKit'
import { formatSample, timeZones } from './timeZones'
import './language.css'

/**
 * The literal ids complete the translation keys language.names.tr and language.names.en, and
 * satisfies checks them against LocaleCode.
 */
const LANGUAGES = [
  { id: 'tr', name: 'Türkçe', region: 'Türkiye' },
  { id: 'en', name: 'English', region: 'United States' },
] as const satisfies readonly { id: LocaleCode; name: string; region: string }[]

/**
 * For display only: America/New_York reads America/New York, while the option values and the saved
 * setting keep the underscore.
 */
const readable = (zone: string) => zone.replaceAll('_', ' ')

/** The language of the interface, and the format of times. */
export function LanguageSection() {
  return (
    <SettingsLoader>
      {(settings) => (
        <>
          <LanguageBlock />
          <TimeBlock settings={settings} />
        </>
      )}
    </SettingsLoader>
  )
}

/**
 * Changes the language here at once, and in the account, which other devices follow. Nothing is delayed without need:
 * the next page begins with the account's language, and may be loaded a moment later.
 */
function useChooseLanguage(): (language: LocaleCode) => Promise<void> {
  const save = useSaveSettings()
  // The language chosen last, visible to earlier calls that are still waiting.
  const latest = useRef<LocaleCode>(undefined)
  // The end of a queue: each call waits for the request stored here and then puts its own in its
  // place.
  const lastRequest = useRef<Promise<void>>(undefined)
  return async (language) => {
    // Reads the store anew on each call, because the user can change while this function waits.
    // The owner is the user who made the choice.
    const userId = () => useSessionStore.getState().me?.id
    const owner = userId()
    latest.current = language
    // If this rejects, nothing is sent to the settings or to the account.
    await setLanguage(language)
    const saving = save({ locale: language })
    // Undefined for the first choice, which then has nothing to wait for. If en is being sent when
    // tr is chosen, tr waits for it and follows; if en is itself still waiting, it finds tr as the
    // latest choice and ends without a request.
    const before = lastRequest.current
    async function changeAccount() {
      // Two requests at once could overtake each other.
      await before
      // Another user is signed in by now, or the language was changed again, which sends its own request.
      if (userId() !== owner || latest.current !== language) return
      // Catching the failure also keeps the queue going: a rejected request would make the next
      // call throw at its await, and the later language would not be sent.
      try {
        await takeMe(() => api.patch<User>('/users/@me', { locale: language }))
      } catch {
        // This page keeps the new language.
      }
    }
    lastRequest.current = changeAccount()
    await Promise.all([saving, lastRequest.current])
  }
}

function LanguageBlock() {
  const { t } = useTranslation('settings')
  const current = useLanguage()
  const choose = useChooseLanguage()
  const [search, setSearch] = useState('')

  const wanted = search.trim().toLocaleLowerCase(localeTag(current))
  // One match among the four texts is enough, and an empty search is contained in each of them, so
  // it lists both languages.
  const listed = LANGUAGES.filter(({ id, name, region }) =>
    [name, region, t(`language.names.${id}`), id].some((text) => toLowerTr(text).includes(wanted)),
  )
  // The one radio button that the Tab key reaches. When the search hides the active language,
  // findIndex gives -1, which becomes 0, so the first listed button can still be reached.
  const stop = Math.max(
    0,
    listed.findIndex(({ id }) => id === current),
  )

  // Moves only the focus; the language changes on a click, which Enter and Space also cause on a
  // button. Those keys return before preventDefault and keep working.
  function step(event: KeyboardEvent<HTMLElement>) {
    const by = event.key === 'ArrowDown' ? 1 : event.key === 'ArrowUp' ? -1 : 0
    if (!by) return
    event.preventDefault()
    const buttons = [...(event.currentTarget.parentElement?.querySelectorAll('button') ?? [])]
    // Adding the length keeps the index from becoming negative. With two buttons, up from the
    // first gives (0 - 1 + 2) % 2 = 1, the last, and down from the last gives (1 + 1 + 2) % 2 = 0.
    const next = (buttons.indexOf(event.currentTarget as HTMLButtonElement) + by + buttons.length) % buttons.length
    buttons[next]?.focus()
  }

  return (
    <SettingsBlock id="us-lang" title={t('language.title')} description={t('language.help')}>
      <Input
        icon="search"
        size="sm"
        aria-label={t('language.search')}
        placeholder="Türkçe, English…"
        value={search}
        onChange={(event) => setSearch(event.target.value)}
        fieldClassName="us-lang-search"
      />
      {listed.length === 0 && <p className="qv-t-sm qv-c-3 us-lang-none">{t('language.noMatch')}</p>}
      <div role="radiogroup" aria-label={t('language.title')} className="us-langs">
        {listed.map(({ id, name, region }, index) => (
          <button
            key={id}
            type="button"
            role="radio"
            aria-checked={id === current}
            lang={id}
            tabIndex={index === stop ? 0 : -1}
            className={joinClassNames('us-lang', id === current && 'is-on')}
            onClick={() => void (id !== current && choose(id))}
            onKeyDown={step}
          >
            <span className="us-lang-text">
              <span className="qv-t-label">{name}</span>
              <span className="qv-t-caption qv-c-3" lang={current}>
                {`${t(`language.names.${id}`)} · ${region}`}
              </span>
            </span>
            {id === current && <Icon name="check" size={18} />}
          </button>
        ))}
      </div>
    </SettingsBlock>
  )
}

/**
 * Keeps no draft: the controls and the sample show the settings passed in, and each change is
 * saved at once.
 */
function TimeBlock({ settings: { hour24, timezone } }: { settings: UserSettings }) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  const language = useLanguage()
  const zone = timezone || DEFAULT_TIME_ZONE
  // The list contains the saved zone even if the browser does not know it, so the select has an
  // option for its value.
  const zones = useMemo(() => timeZones(zone), [zone])
  const deviceZone = deviceTimeZone()
  return (
    <SettingsBlock id="us-time" title={t('language.timeTitle')} description={t('language.timeHelp')}>
      <SwitchRow
        label={t('language.hour24')}
        description={t('language.hour24Help')}
        checked={hour24}
        onChange={(next) => void save({ hour24: next })}
      />
      <div className="us-zone">
        <SelectField
          label={t('language.timezone')}
          help={t('language.timezoneHelp')}
          value={zone}
          onChange={(event) => void save({ timezone: event.target.value })}
        >
          {zones.map((name) => (
            <option key={name} value={name}>
              {readable(name)}
            </option>
          ))}
        </SelectField>
        {zone !== deviceZone && (
          <Button variant="secondary" size="sm" icon="refresh" onClick={() => void save({ timezone: deviceZone })}>
            {t('language.useDevice', { zone: readable(deviceZone) })}
          </Button>
        )}
      </div>
      <p className="qv-t-sm qv-c-2 us-sample" aria-live="polite">
        {t('language.sample', { sample: formatSample(Date.now(), language, hour24, zone) })}
      </p>
    </SettingsBlock>
  )
}
