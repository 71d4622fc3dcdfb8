import { readStoredJson, writeStoredJson } from '../../core/host/storage'

const RECENT_KEY = 'kelva.palette.recent'
const MAX_RECENT = 6

/** What was chosen in the palette last, newest first. */
export function recentPaletteIds(): string[] {
  return readStoredJson<unknown[]>(RECENT_KEY, [])
    .filter((id) => typeof id === 'string')
    .slice(0, MAX_RECENT)
}

export function rememberPaletteItem(id: string): void {
  // Offered first, it would sign out whoever opens the palette and presses Enter.
  if (id === '>logout') return
  const others = recentPaletteIds().filter((other) => other !== id)
  writeStoredJson(RECENT_KEY, [id, ...others].slice(0, MAX_RECENT))
}
