import { DEFAULT_TIME_ZONE } from '@kelva/contract/userSettings'

const known = new Map<string, string>()

/** The zone that the user chose, or the default one where this browser's tables do not have it. */
export function knownTimeZone(zone: string | null | undefined): string {
  if (!zone) return DEFAULT_TIME_ZONE
  let usable = known.get(zone)
  if (!usable) {
    try {
      new Intl.DateTimeFormat('en-US', { timeZone: zone })
      usable = zone
    } catch {
      usable = DEFAULT_TIME_ZONE
    }
    known.set(zone, usable)
  }
  return usable
}

export function deviceTimeZone(): string {
  try {
    return Intl.DateTimeFormat().resolvedOptions().timeZone || DEFAULT_TIME_ZONE
  } catch {
    return DEFAULT_TIME_ZONE
  }
}
