/** Apple's keyboards have ⌘ where others have Ctrl. */
export const IS_APPLE_PLATFORM = typeof navigator !== 'undefined' && /Mac|iPhone|iPad/.test(navigator.platform)

/** The key of most shortcuts, as hints name it. */
export const PRIMARY_KEY = IS_APPLE_PLATFORM ? '⌘' : 'Ctrl'

/** A shortcut with that key, in the form of `aria-keyshortcuts`. */
export const spokenShortcut = (keys: string): string => `${IS_APPLE_PLATFORM ? 'Meta' : 'Control'}+${keys}`
