import type { OverlayPerson } from '@kelva/shared/desktopBridge'

const MAX_ROWS = 10

/** The people in the voice panel, in the room's order. In a full room those who speak come first, then the user. */
export function pickOverlayPeople(people: readonly OverlayPerson[], speakingOnly: boolean) {
  const base = speakingOnly ? people.filter(({ speaking }) => speaking) : people
  const byImportance = [
    ...base.filter(({ speaking }) => speaking),
    ...base.filter(({ speaking, self }) => !speaking && self),
    ...base.filter(({ speaking, self }) => !speaking && !self),
  ]
  const chosen = new Set(byImportance.slice(0, MAX_ROWS))
  return { listed: base.filter((person) => chosen.has(person)), leftOut: base.length - chosen.size }
}
