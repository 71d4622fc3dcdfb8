import type { User } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { getLastChannel, saveLastChannel } from '../frame/uiPrefs'
import { readStoredJson, writeStoredJson } from '../host/storage'
import { useMutedUsersStore } from '../realtime/mutedUsers'
import { useLocalMuteStore } from '../voice/self'
import { OWN_STORAGE } from './ownStorage'
import { useSessionStore } from './session'

const signIn = (id: string | null) => useSessionStore.setState({ me: id === null ? null : ({ id } as User) })

test('the next person on the same browser gets none of the last one’s mutes, trusted sites and places, and both keep their own', () => {
  const found = () => [
    useMutedUsersStore.getState().ids,
    Object.keys(useLocalMuteStore.getState().muted),
    readStoredJson(OWN_STORAGE.trustedHosts, []),
    getLastChannel('5'),
  ]
  signIn('1')
  useMutedUsersStore.getState().toggle('7')
  useLocalMuteStore.getState().toggle('8')
  writeStoredJson(OWN_STORAGE.trustedHosts, ['example.org'])
  saveLastChannel('5', '/c/5/7')
  signIn(null)
  signIn('2')
  expect(found()).toEqual([[], [], [], null])
  useMutedUsersStore.getState().toggle('9')
  signIn(null)
  signIn('1')
  expect(found()).toEqual([['7'], ['8'], ['example.org'], '/c/5/7'])
})
