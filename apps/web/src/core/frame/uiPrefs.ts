/** Interface state that stays in this browser. Several tabs share it; the last writer wins. */

import type { Snowflake } from '@kelva/contract/records'
import { OWN_STORAGE } from '../account/ownStorage'
import { readStoredJson, writeStoredJson } from '../host/storage'

const UI_KEY = 'kelva.ui'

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

/** Remembers the page on which this person left a community. */
export function saveLastChannel(communityId: Snowflake, path: string): void {
  writeStoredJson(OWN_STORAGE.lastChannels, { ...readStoredJson(OWN_STORAGE.lastChannels, {}), [communityId]: path })
}

export function getLastChannel(communityId: Snowflake): string | null {
  const path = readStoredJson<Record<Snowflake, unknown>>(OWN_STORAGE.lastChannels, {})[communityId]
  return typeof path === 'string' ? path : null
}
