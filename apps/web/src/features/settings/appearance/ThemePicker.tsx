import { THEME_PREFERENCES, type ThemePreference } from '@kelva/tokens/themes'
import { type KeyboardEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import type settingsTexts from '../../../../../../locales/tr/settings.json'

type Texts = (typeof settingsTexts)['appearance']

/** High contrast has its own switch. */
export type ThemeChoice = Exclude<ThemePreference, 'high-contrast'>
export const THEME_CHOICES = THEME_PREFERENCES.filter(
  (theme) => theme !== 'high-contrast',
) satisfies (keyof Texts['themes'] & keyof Texts['themeHints'])[]

const STEPS: Record<string, 1 | -1> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/** The choice that the picker shows for a stored theme. */
export const shownTheme = (theme: ThemePreference): ThemeChoice => (theme === 'high-contrast' ? 'midnight' : theme)

interface ThemePickerProps {
  value: ThemeChoice
  onChange: (theme: ThemeChoice) => void
}

export function ThemePicker({ value, onChange }: ThemePickerProps) {
  const { t } = useTranslation('settings')
  const group = useRef<HTMLDivElement>(null)

  function step(event: KeyboardEvent) {
    const by = STEPS[event.key]
    if (!by) return
    event.preventDefault()
    const next = (THEME_CHOICES.indexOf(value) + by + THEME_CHOICES.length) % THEME_CHOICES.length
    onChange(THEME_CHOICES[next]!)
    group.current?.querySelectorAll('button')[next]?.focus()
  }

  return (
    <div ref={group} role="radiogroup" aria-label={t('appearance.themeTitle')} className="us-themes">
      {THEME_CHOICES.map((choice) => (
        <button
          key={choice}
          id={`us-theme-${choice}`}
          type="button"
          role="radio"
          aria-checked={choice === value}
          tabIndex={choice === value ? 0 : -1}
          className="us-theme"
          onClick={() => onChange(choice)}
          onKeyDown={step}
        >
          <span className="us-theme-window qv-true-colors" aria-hidden="true">
            {choice === 'system' ? (
              <>
                <MiniWindow theme="midnight" />
                <MiniWindow theme="light" />
              </>
            ) : (
              <MiniWindow theme={choice} />
            )}
          </span>
          <span className="qv-t-label">{t(`appearance.themes.${choice}`)}</span>
          <span className="qv-t-caption qv-c-3">{t(`appearance.themeHints.${choice}`)}</span>
        </button>
      ))}
    </div>
  )
}

/** The application as a small picture, in the colours of its theme. */
const MiniWindow = ({ theme }: { theme: string }) => (
  <span className="us-mini" data-theme={theme}>
    <span className="us-mini-rail" />
    <span className="us-mini-side" />
    <span className="us-mini-main">
      <span />
      <span />
      <span />
    </span>
  </span>
)
