import { lowContrastThemes } from '../../../core/account/accents'
import type { ThemeChoice } from './ThemePicker'

/** Whether a colour is too faint on the grounds that a choice of theme can bring. */
export function accentContrastWarning(accent: string, theme: ThemeChoice): boolean {
  const faint = lowContrastThemes(accent)
  return theme === 'system' ? faint.includes('midnight') || faint.includes('light') : faint.includes(theme)
}
