/** People whose typing the user does not want to see. */
import type { Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'
import { OWN_STORAGE, onOwnStorage } from '../account/ownStorage'
import { readStoredJson, writeStoredJson } from '../host/storage'

const MAX_MUTED_USERS = 1000

interface MutedUsersState {
  ids: Snowflake[]
  toggle: (userId: Snowflake) => void
}

function loadMutedUsers(): Snowflake[] {
  const stored = readStoredJson<unknown>(OWN_STORAGE.mutedUsers, null)
  // Covers a device with nothing stored, where the fallback null arrives, as well as a stored
  // value of another shape.
  if (!Array.isArray(stored)) return []
  // Entries that are not strings go before the cut, so they use up none of the 1000 places.
  return stored.filter((id): id is string => typeof id === 'string').slice(0, MAX_MUTED_USERS)
}

/** Kept on this device only. */
export const useMutedUsersStore = create<MutedUsersState>()((set, get) => ({
  ids: loadMutedUsers(),
  toggle: (userId) => {
    const { ids } = get()
    // Both branches build a new array, because subscribers notice a change by identity.
    const next = ids.includes(userId) ? ids.filter((id) => id !== userId) : [...ids, userId]
    set({ ids: next })
    writeStoredJson(OWN_STORAGE.mutedUsers, next)
  },
}))

onOwnStorage(() => useMutedUsersStore.setState({ ids: loadMutedUsers() }))

/**
 * Reads the list at the moment of the call without subscribing, so a component that uses it does
 * not render again after a toggle.
 */
export const isUserMuted = (userId: Snowflake): boolean => useMutedUsersStore.getState().ids.includes(userId)
