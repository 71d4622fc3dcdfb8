/*
 * Lets the user choose an accent colour by swatch, colour picker or hex text, and warns when the
 * colour has low contrast in some theme. The parent owns the colour; only the text being typed is
 * held here. Swatches and picker go through `choose`, which also drops that text, while the field
 * reports a colour as soon as its text can be normalized.
 */
import { isHexColor } from '@kelva/contract/validators'
import { Banner, Input } from '@kelva/ui'
import { useState } from 'react'
import {
  accentContrastByTheme,
  lowContrastThemes,
  MIN_ACCENT_CONTRAST,
  normalizeHexColor,
} from '../../../core/account/accents'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { ColorSwatches, isSwatch } from '../../../shell/parts/ColorSwatches'

/** The colour picker's value while no colour is chosen. */
const UNCHOSEN = '#7c5cff'

interface AccentPickerProps {
  value: string | null
  onChange: (color: string | null) => void
}

export function AccentPicker({ value, onChange }: AccentPickerProps) {
  const { t } = useI18nNamespace('profile')
  /** The text of the field while somebody types there. */
  const [typed, setTyped] = useState<string | null>(null)
  // Typed text wins even when it is empty, because `??` passes over null but not over ''. Clearing
  // the field therefore does not bring the old colour straight back.
  const text = typed ?? value ?? ''
  const choose = (color: string | null) => {
    setTyped(null)
    onChange(color)
  }
  return (
    <>
      <ColorSwatches
        label={t('accent.label')}
        value={value}
        onChange={choose}
        nameOf={(color) => (color ? t('accent.swatch', { color }) : t('accent.none'))}
      />
      <div className="prof-accent-own">
        <input
          type="color"
          className={isSwatch(value) ? undefined : 'is-on'}
          aria-label={t('accent.pick')}
          title={t('accent.pick')}
          value={value && isHexColor(value) ? value.toLowerCase() : UNCHOSEN}
          onChange={(event) => choose(event.target.value.toUpperCase())}
        />
        <Input
          label={t('accent.hex')}
          maxLength={7}
          placeholder="#7C5CFF"
          spellCheck={false}
          autoComplete="off"
          value={text}
          error={text !== '' && !normalizeHexColor(text) && t('accent.invalid')}
          onChange={(event) => {
            // The raw text is kept, so normalizing does not rewrite the field under the cursor.
            setTyped(event.target.value)
            const color = normalizeHexColor(event.target.value)
            // Text that is not yet a colour is not reported: the parent keeps the last one, and
            // leaving the field shows it again.
            if (color) onChange(color)
          }}
          onBlur={() => setTyped(null)}
        />
      </div>
      {value && <ContrastWarning color={value} />}
    </>
  )
}

function ContrastWarning({ color }: { color: string }) {
  const { t, i18n } = useI18nNamespace('profile')
  const themes = lowContrastThemes(color)
  if (themes.length === 0) return null
  const ratios = accentContrastByTheme(color)
  // The list is not empty here, thanks to the return above; `Math.min` without arguments would
  // give Infinity.
  const lowest = Math.min(...themes.map((theme) => ratios[theme]))
  const ratio = lowest.toLocaleString(i18n.language, { minimumFractionDigits: 1, maximumFractionDigits: 1 })
  return (
    <Banner tone="warning" icon="warning">
      {t('accent.lowContrast', {
        themes: themes.map((theme) => t(`accent.theme.${theme}`)).join(', '),
        ratio,
        min: MIN_ACCENT_CONTRAST,
      })}
    </Banner>
  )
}
