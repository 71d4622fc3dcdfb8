import { lowContrastThemes } from '../../../core/account/accents'
import type { ThemeChoice } from './ThemePicker'

/** Whether a colour has too little contrast on the backgrounds of a theme. */
export function accentContrastWarning(accent: string, theme: ThemeChoice): boolean {
  const faint = lowContrastThemes(accent)
  return theme === 'system' ? faint.includes('midnight') || faint.includes('light') : faint.includes(theme)
}
