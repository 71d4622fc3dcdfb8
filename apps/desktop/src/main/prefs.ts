/** The person's choices about the host. The server has them; the host keeps a copy to act on before any page has loaded. */
import type { DesktopPrefs } from '@kelva/shared/desktopBridge'

const MAX_GAMES = 50
const MAX_GAME_LENGTH = 100
const MIN_OPACITY = 40
const MAX_OPACITY = 100

const SWITCHES = [
  'openOnStartup',
  'startMinimized',
  'closeToTray',
  'hardwareAcceleration',
  'gameDetection',
  'autoInstallUpdates',
  'voiceOverlay',
  'voiceOverlaySpeakingOnly',
] as const

/** The present preferences with every valid value from a file's or a page's record. */
export function sanitizePrefs(raw: unknown, base: DesktopPrefs): DesktopPrefs {
  const given = (typeof raw === 'object' && raw !== null ? raw : {}) as Record<keyof DesktopPrefs, unknown>
  const prefs = { ...base }
  for (const key of SWITCHES) {
    const value = given[key]
    if (typeof value === 'boolean') prefs[key] = value
  }
  if (Array.isArray(given.manualGames)) prefs.manualGames = cleanGames(given.manualGames)
  if (given.updateChannel === 'stable' || given.updateChannel === 'beta') prefs.updateChannel = given.updateChannel
  if (given.voiceOverlayWhen === 'minimized' || given.voiceOverlayWhen === 'background') {
    prefs.voiceOverlayWhen = given.voiceOverlayWhen
  }
  if (Number.isFinite(given.voiceOverlayOpacity)) {
    const opacity = Math.min(MAX_OPACITY, Math.max(MIN_OPACITY, given.voiceOverlayOpacity as number))
    prefs.voiceOverlayOpacity = Math.round(opacity)
  }
  return prefs
}

function cleanGames(games: unknown[]): string[] {
  const names = games.flatMap((game) => (typeof game === 'string' ? game.trim().slice(0, MAX_GAME_LENGTH) : []))
  return [...new Set(names.filter(Boolean))].slice(0, MAX_GAMES)
}

/** Which services have to look at changed preferences again. */
export function prefsDiff(before: DesktopPrefs, after: DesktopPrefs) {
  const changed = (...keys: (keyof DesktopPrefs)[]) => keys.some((key) => String(before[key]) !== String(after[key]))
  return {
    loginItem: changed('openOnStartup', 'startMinimized'),
    updater: changed('updateChannel', 'autoInstallUpdates'),
    games: changed('gameDetection') || before.manualGames.join('\n') !== after.manualGames.join('\n'),
    restart: changed('hardwareAcceleration'),
  }
}
