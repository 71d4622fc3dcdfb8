/**
 * Data that this browser keeps for one person and not for the next one: otherwise people whom the first has muted would
 * be silent for the second, and links to sites that only the first trusts would open without a question.
 */
import type { Snowflake } from '@kelva/contract/records'
import { useSessionStore } from './session'

export const OWN_STORAGE = {
  mutedUsers: 'kelva.mutedUsers',
  voiceMutes: 'kelva.voice.localMutes',
  trustedHosts: 'kelva.trustedDomains',
  recentInPalette: 'kelva.palette.recent',
  emoji: 'kelva.emoji',
  lastChannels: 'kelva.lastChannel',
  saysAdult: 'kelva.saysAdult',
} as const
/** The person whose values are stored here. Those of everybody else wait beside them. */
const OWNER_KEY = 'kelva.owner'

/** The last signed-in person; also for a page that could not ask the server who it is. */
export function lastOwner(): Snowflake | null {
  try {
    return localStorage.getItem(OWNER_KEY)
  } catch {
    return null
  }
}

const readers = new Set<() => void>()

/** For stores that hold such values: reads them again once somebody has signed in. */
export function onOwnStorage(read: () => void): () => void {
  readers.add(read)
  return () => void readers.delete(read)
}

function move(from: string, to: string): void {
  const value = localStorage.getItem(from)
  localStorage.removeItem(from)
  if (value !== null) localStorage.setItem(to, value)
}

function handOver(userId: Snowflake): void {
  try {
    const owner = localStorage.getItem(OWNER_KEY)
    if (owner === userId) return
    localStorage.setItem(OWNER_KEY, userId)
    if (owner === null) return
    for (const place of Object.values(OWN_STORAGE)) {
      move(place, `${place}.${owner}`)
      move(`${place}.${userId}`, place)
    }
  } catch {
    // Without storage nobody has any values.
  }
}

function arrive(userId: Snowflake | undefined): void {
  if (!userId) return
  handOver(userId)
  for (const read of readers) read()
}

arrive(useSessionStore.getState().me?.id)
useSessionStore.subscribe(({ me }, previous) => {
  if (me?.id !== previous.me?.id) arrive(me?.id)
})
