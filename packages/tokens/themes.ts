/** Every theme of themes.css, and whether its ground is dark. Other lists of themes follow from this one. */
export const THEME_GROUNDS = {
  midnight: 'dark',
  dusk: 'dark',
  light: 'light',
  'high-contrast': 'dark',
} as const satisfies Record<string, 'dark' | 'light'>

export type Theme = keyof typeof THEME_GROUNDS
/** What people choose; `system` follows the computer. */
export type ThemePreference = Theme | 'system'

export const THEME_PREFERENCES: readonly ThemePreference[] = [...(Object.keys(THEME_GROUNDS) as Theme[]), 'system']

/** The theme of a place that is always dark, whichever the person has. */
export const darkTheme = (theme: Theme): Theme => (THEME_GROUNDS[theme] === 'light' ? 'midnight' : theme)
