/** Interface state that belongs to this browser and not to the account. Several tabs share it; the last writer wins. */

import type { Snowflake } from '@kelva/contract/records'
import { readStoredJson, writeStoredJson } from '../host/storage'

const UI_KEY = 'kelva.ui'
const LAST_CHANNEL_KEY = 'kelva.lastChannel'

export interface UiPrefs {
  /** The member list beside a channel, where panels are part of the layout. */
  membersOpen: boolean
  collapsedCategories: Snowflake[]
  openFolders: Snowflake[]
}

const DEFAULTS: UiPrefs = { membersOpen: true, collapsedCategories: [], openFolders: [] }

function isIdList(value: unknown): value is Snowflake[] {
  return Array.isArray(value) && value.every((id) => typeof id === 'string')
}

export function loadUiPrefs(): UiPrefs {
  const stored = readStoredJson<Partial<Record<keyof UiPrefs, unknown>>>(UI_KEY, {})
  return {
    // Fields of other versions stay, so that a save does not lose them.
    ...stored,
    membersOpen: typeof stored.membersOpen === 'boolean' ? stored.membersOpen : DEFAULTS.membersOpen,
    collapsedCategories: isIdList(stored.collapsedCategories) ? stored.collapsedCategories : [],
    openFolders: isIdList(stored.openFolders) ? stored.openFolders : [],
  }
}

export function saveUiPrefs(patch: Partial<UiPrefs>): void {
  writeStoredJson(UI_KEY, { ...loadUiPrefs(), ...patch })
}

/** Remembers the page on which a community was left. */
export function saveLastChannel(communityId: Snowflake, path: string): void {
  writeStoredJson(LAST_CHANNEL_KEY, { ...readStoredJson(LAST_CHANNEL_KEY, {}), [communityId]: path })
}

export function getLastChannel(communityId: Snowflake): string | null {
  const path = readStoredJson<Record<Snowflake, unknown>>(LAST_CHANNEL_KEY, {})[communityId]
  return typeof path === 'string' ? path : null
}
