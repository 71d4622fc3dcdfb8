import { OWN_STORAGE } from '../../core/account/ownStorage'
import { readStoredJson, writeStoredJson } from '../../core/host/storage'

const MAX_RECENT = 6

/** The entries chosen last in the palette, newest first. */
export function recentPaletteIds(): string[] {
  return readStoredJson<unknown[]>(OWN_STORAGE.recentInPalette, [])
    .filter((id) => typeof id === 'string')
    .slice(0, MAX_RECENT)
}

export function rememberPaletteItem(id: string): void {
  // Not remembered: if it were offered first, opening the palette and pressing Enter would sign the user out.
  if (id === '>logout') return
  const others = recentPaletteIds().filter((other) => other !== id)
  writeStoredJson(OWN_STORAGE.recentInPalette, [id, ...others].slice(0, MAX_RECENT))
}
