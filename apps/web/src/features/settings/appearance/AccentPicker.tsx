import { isHexColor } from '@kelva/contract/validators'
import { Banner, Button, Input } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ColorSwatches, isSwatch } from '../../../shell/parts/ColorSwatches'
import { accentContrastWarning } from './accentContrast'
import type { ThemeChoice } from './ThemePicker'

interface AccentPickerProps {
  /** null means the theme's own colour. */
  accent: string | null
  theme: ThemeChoice
  onChange: (accent: string | null) => void
}

export function AccentPicker({ accent, theme, onChange }: AccentPickerProps) {
  const { t } = useTranslation('settings')
  return (
    <>
      <ColorSwatches
        label={t('appearance.accentTitle')}
        value={accent}
        onChange={onChange}
        nameOf={(color) => color ?? t('appearance.accentDefault')}
      />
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
  const isOwn = accent !== null && !isSwatch(accent)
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
