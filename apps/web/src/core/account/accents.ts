/** Colours that people choose for themselves: how they are written, and whether every theme lets them be seen. */

import { contrastRatio, isHexColor } from '@kelva/contract/validators'
import { THEME_TOKENS } from '@kelva/tokens'

/** Below this a colour is hard to tell from the background. */
export const MIN_ACCENT_CONTRAST = 3

export type ThemeName = keyof typeof THEME_TOKENS

const THEMES = Object.keys(THEME_TOKENS) as ThemeName[]

/** The contrast of a #rrggbb colour with the content of each theme. */
export function accentContrastByTheme(color: string): Record<ThemeName, number> {
  const ratios = THEMES.map((theme) => [theme, contrastRatio(color, THEME_TOKENS[theme]['bg-content'])])
  return Object.fromEntries(ratios)
}

/** The themes in which a colour is hard to see; none for a text that is no colour. */
export function lowContrastThemes(color: string): ThemeName[] {
  if (!isHexColor(color)) return []
  const ratios = accentContrastByTheme(color)
  return THEMES.filter((theme) => ratios[theme] < MIN_ACCENT_CONTRAST)
}

/** #RRGGBB for what people type as a colour, also in its short form; null for anything else. */
export function normalizeHexColor(text: string): string | null {
  const digits = text.trim().replace(/^#/, '')
  const long = /^[0-9a-f]{3}$/i.test(digits) ? digits.replace(/./g, '$&$&') : digits
  return /^[0-9a-f]{6}$/i.test(long) ? `#${long.toUpperCase()}` : null
}
