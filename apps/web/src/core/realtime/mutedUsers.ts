/** People whose typing the user does not want to see. */
import type { Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'
import { readStoredJson, writeStoredJson } from '../host/storage'

const MUTED_USERS_KEY = 'kelva.mutedUsers'
const MAX_MUTED_USERS = 1000

interface MutedUsersState {
  ids: Snowflake[]
  toggle: (userId: Snowflake) => void
}

function loadMutedUsers(): Snowflake[] {
  const stored = readStoredJson<unknown>(MUTED_USERS_KEY, null)
  if (!Array.isArray(stored)) return []
  return stored.filter((id): id is string => typeof id === 'string').slice(0, MAX_MUTED_USERS)
}

/** Kept on this device only. */
export const useMutedUsersStore = create<MutedUsersState>()((set, get) => ({
  ids: loadMutedUsers(),
  toggle: (userId) => {
    const { ids } = get()
    const next = ids.includes(userId) ? ids.filter((id) => id !== userId) : [...ids, userId]
    set({ ids: next })
    writeStoredJson(MUTED_USERS_KEY, next)
  },
}))

export const isUserMuted = (userId: Snowflake): boolean => useMutedUsersStore.getState().ids.includes(userId)
