/**
 * What this page has changed in the settings while the server's records may still lack it. Every record holds all the
 * settings, and records come as answers, as events and by reading again, in any order. Taken as they come they would
 * undo newer changes on the screen, and the next change, built on what is shown, would undo them on the server too.
 */

import {
  DEFAULT_SETTINGS_GROUPS,
  mergeSettingsPatch,
  SETTINGS_RECORD_GROUPS,
  type UserSettings,
  type UserSettingsPatch,
} from '@kelva/contract/userSettings'
import { hashKey } from '@tanstack/react-query'
import { onAccountChange } from './accountReset'

/** How long after its answer a change may still be missing from events, which travel another way. */
const LATE_EVENT_MS = 5000

interface Write {
  /** Such as "theme" or "notifications.sounds". */
  field: string
  value: unknown
  answeredAt?: number
}

/** In the order in which they were made, which is the order in which they reach the server. */
let writes: Write[] = []
/** The newest record that the server has sent. */
let told: UserSettings | null = null
/** How many records the gateway has delivered. */
let heard = 0
/** The record that this page has put on the screen, unless other code has replaced it since. */
let shownHere: UserSettings | null = null

onAccountChange(() => {
  writes = []
  told = null
})

/** All code relies on the groups, so one that a record leaves out stays as it was. */
function withAllGroups(record: UserSettings): UserSettings {
  const missing = SETTINGS_RECORD_GROUPS.filter((group) => !record[group])
  if (missing.length === 0) return record
  const known = told ?? DEFAULT_SETTINGS_GROUPS
  return { ...record, ...Object.fromEntries(missing.map((group) => [group, known[group]])) }
}

/** Takes a record that the gateway delivers, and returns it with the changes that it lacks. */
export function settingsHeard(delivered: UserSettings): UserSettings {
  const record = withAllGroups(delivered)
  // Events keep the order of the changes, so each can only confirm the oldest change of a field.
  const oldest = new Map(writes.toReversed().map((write) => [write.field, write]))
  writes = writes.filter((write) => oldest.get(write.field) !== write || !isTold(record, write))
  told = record
  heard += 1
  return withWrites() ?? record
}

/** A request for the settings. Each step returns the record to show, or null when none is known. */
export interface SettingsRequest {
  begun: UserSettings | null
  succeeded(answer: UserSettings): UserSettings | null
  failed(): UserSettings | null
}

/**
 * Notes a request that changes the settings by `patch`, or reads them; `shown` is what the screen has now. It is noted
 * as soon as it is wanted, since requests are sent one after the other.
 */
export function beginSettingsRequest(shown: UserSettings | null, patch: UserSettingsPatch = {}): SettingsRequest {
  if (shown !== shownHere) writes = writes.filter((write) => write.answeredAt === undefined)
  if (writes.length === 0) told = shown
  const heardBefore = heard
  const own: Write[] = fieldsOf(patch).map(([field, value]) => ({ field, value }))
  writes = [...writes, ...own]

  return {
    begun: withWrites(),
    succeeded(answered) {
      const answer = withAllGroups(answered)
      for (const write of own) {
        write.value = valueIn(answer, write.field)
        write.answeredAt = Date.now()
      }
      // If an event may be newer than this answer, only the answer's own change counts.
      told = told && heard !== heardBefore ? own.reduce(withWrite, told) : answer
      return withWrites()
    },
    failed() {
      writes = writes.filter((write) => !own.includes(write))
      return withWrites()
    },
  }
}

/** The changes that the server may not have: it has neither answered them nor told of them. */
export const unheardSettings = (): UserSettingsPatch =>
  writes.filter(({ answeredAt }) => answeredAt === undefined).reduce<UserSettingsPatch>(withWrite, {})

/** The newest record with the changes that it lacks. */
function withWrites(): UserSettings | null {
  writes = writes.filter(({ answeredAt = Infinity }) => Date.now() - answeredAt < LATE_EVENT_MS)
  shownHere = told && writes.reduce(withWrite, told)
  return shownHere
}

// ── Fields ──────────────────────────────────────────────────────────────────────────────────────────────────────────

function fieldsOf(patch: UserSettingsPatch): [field: string, value: unknown][] {
  const isGroup = (name: string) => (SETTINGS_RECORD_GROUPS as readonly string[]).includes(name)
  return Object.entries(patch)
    .flatMap(([name, value]): [string, unknown][] =>
      isGroup(name) && value ? Object.entries(value).map(([part, own]) => [`${name}.${part}`, own]) : [[name, value]],
    )
    .filter(([, value]) => value !== undefined)
}

function valueIn(record: UserSettings, field: string): unknown {
  return field.split('.').reduce<unknown>((value, name) => (value as Record<string, unknown> | null)?.[name], record)
}

const isTold = (record: UserSettings, { field, value }: Write) => hashKey([valueIn(record, field)]) === hashKey([value])

function withWrite<Base extends UserSettings | UserSettingsPatch>(record: Base, { field, value }: Write): Base {
  const [name = '', part] = field.split('.')
  return mergeSettingsPatch(record, { [name]: part === undefined ? value : { [part]: value } })
}
