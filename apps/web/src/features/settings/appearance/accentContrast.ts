import { contrastRatio, isHexColor } from '../../../core/domain/validators'
import type { ThemeChoice } from './ThemePicker'

const LEAST_CONTRAST = 3
/** What content stands on. */
const THEME_BACKGROUNDS = { midnight: '#141726', dusk: '#1A1C25', light: '#FFFFFF' }

/** Whether a colour is too faint on the grounds that a choice of theme can bring. */
export function accentContrastWarning(accent: string, theme: ThemeChoice): boolean {
  if (!isHexColor(accent)) return false
  const themes = theme === 'system' ? (['midnight', 'light'] as const) : [theme]
  return themes.some((name) => contrastRatio(accent, THEME_BACKGROUNDS[name]) < LEAST_CONTRAST)
}
