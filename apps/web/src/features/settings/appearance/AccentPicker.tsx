import { Banner, Button, Icon, Input } from '@kelva/ui'
import { type FormEvent, type KeyboardEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ACCENT_PALETTE } from '../../../core/domain/limits'
import { isHexColor } from '../../../core/domain/validators'
import { accentContrastWarning } from './accentContrast'
import type { ThemeChoice } from './ThemePicker'

const SWATCHES = [null, ...ACCENT_PALETTE] as const
const STEPS: Record<string, 1 | -1> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

interface AccentPickerProps {
  /** null is the theme's own colour. */
  accent: string | null
  theme: ThemeChoice
  onChange: (accent: string | null) => void
}

export function AccentPicker({ accent, theme, onChange }: AccentPickerProps) {
  const { t } = useTranslation('settings')
  const chosen = accent?.toUpperCase() ?? null
  const index = (SWATCHES as readonly (string | null)[]).indexOf(chosen)

  function step(event: KeyboardEvent<HTMLElement>) {
    const by = STEPS[event.key]
    if (!by) return
    event.preventDefault()
    const next = (Math.max(index, 0) + by + SWATCHES.length) % SWATCHES.length
    onChange(SWATCHES[next]!)
    event.currentTarget.parentElement?.querySelectorAll('button')[next]?.focus()
  }

  return (
    <>
      <div role="radiogroup" aria-label={t('appearance.accentTitle')} className="us-swatches">
        {SWATCHES.map((color, place) => {
          const isOn = place === index
          return (
            <button
              key={color}
              type="button"
              role="radio"
              aria-checked={isOn}
              aria-label={color ?? t('appearance.accentDefault')}
              title={color ?? t('appearance.accentDefault')}
              // A colour of the user's own leaves no swatch chosen, and the first one to be reached.
              tabIndex={place === Math.max(index, 0) ? 0 : -1}
              className="us-swatch"
              style={{ background: color ?? undefined }}
              onClick={() => onChange(color)}
              onKeyDown={step}
            >
              {isOn && <Icon name="check" size={16} stroke={2.6} />}
            </button>
          )
        })}
      </div>
      <OwnColor accent={accent} theme={theme} onChange={onChange} />
      {accent && accentContrastWarning(accent, theme) && (
        <Banner tone="warning" icon="warning">
          {t('appearance.accentContrast')}
        </Banner>
      )}
    </>
  )
}

function OwnColor({ accent, theme, onChange }: AccentPickerProps) {
  const { t } = useTranslation('settings')
  const isOwn = accent !== null && !(ACCENT_PALETTE as readonly string[]).includes(accent.toUpperCase())
  const [text, setText] = useState(isOwn ? accent : '')
  const isValid = isHexColor(text)

  function apply(event: FormEvent) {
    event.preventDefault()
    if (isValid) onChange(text.toUpperCase())
  }

  return (
    <form className="us-own-color" onSubmit={apply}>
      <Input
        label={t('appearance.accentCustom')}
        placeholder="#7C5CFF"
        maxLength={7}
        spellCheck={false}
        autoComplete="off"
        value={text}
        onChange={(event) => setText(event.target.value.trim())}
        error={text && !isValid ? t('appearance.accentInvalid') : undefined}
        help={isValid && accentContrastWarning(text, theme) ? t('appearance.accentContrast') : undefined}
        trailing={isValid && <span className="us-own-swatch" style={{ background: text }} />}
      />
      <Button type="submit" variant="secondary" size="sm" disabled={!isValid}>
        {t('appearance.accentApply')}
      </Button>
    </form>
  )
}
