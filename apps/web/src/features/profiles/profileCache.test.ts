/*
 * Checks how gateway events and saved notes change profiles that are already cached. Each test
 * starts with four entries: three copies of person 2 under different keys and one of person 3, who
 * shows whether a change reaches too far. Events go through the real `handleDispatch` to the
 * listeners of `installProfileCacheSync`.
 */
import type { UserProfile } from '@kelva/contract/profiles'
import { QueryClient, QueryObserver } from '@tanstack/react-query'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { handleDispatch } from '../../core/gateway/gateway'
import { partialEvent, readyOf } from '../../core/realtime/fixtures'
import { api } from '../../core/server/api'
import { profileKeys, saveUserNote } from './api'
import { installProfileCacheSync } from './realtime'

/**
 * The key by user name does not contain the id, so matching keys against '2' would not be enough
 * to reach all three copies.
 */
const keys = [profileKeys.byId('2'), profileKeys.byId('2', '50'), profileKeys.byUsername('Ece')]
const other = profileKeys.byId('3')
let cache: QueryClient
const read = (key: readonly unknown[]) => cache.getQueryData<UserProfile>(key)!

// Vitest runs the returned `stop` after each test; without it, listeners of earlier tests would go
// on handling events.
beforeEach(() => {
  cache = new QueryClient()
  const stop = installProfileCacheSync(cache)
  const profileOf = (id: string) => ({
    user: { id, displayName: 'Old', deactivated: true },
    relationship: 'FRIEND',
    note: null,
    bio: 'x',
  })
  // Filled after the sync is installed, because installing marks all cached profiles as stale, and
  // one test expects an entry that is not.
  for (const key of keys) cache.setQueryData(key, profileOf('2'))
  cache.setQueryData(other, profileOf('3'))
  return stop
})

// `deactivated` is not among the copied public fields, so the old value stays; `email` must not
// get into the cache.
test('a change of a person reaches every cached copy, and nothing else', () => {
  handleDispatch(
    ...partialEvent('USER_UPDATE', { id: '2', displayName: 'New', accentColor: '#112233', email: 'ece@kelva.test' }),
  )
  for (const key of keys) {
    expect(read(key)).toMatchObject({
      user: { displayName: 'New', deactivated: true },
      accentColor: '#112233',
      bio: 'x',
    })
    expect(read(key).user).not.toHaveProperty('email')
    // What the event does not say, such as another text about themselves, is read again.
    expect(cache.getQueryState(key)?.isInvalidated).toBe(true)
  }
  expect(read(other).user.displayName).toBe('Old')
  expect(cache.getQueryState(other)?.isInvalidated).toBe(false)
})

test('the end of a friendship is shown at once, and all profiles are read again when they are next opened', () => {
  handleDispatch('RELATIONSHIP_REMOVE', { userId: '2' })
  expect(keys.map((key) => read(key).relationship)).toEqual([null, null, null])
  expect(read(other).relationship).toBe('FRIEND')
  expect(cache.getQueryState(other)?.isInvalidated).toBe(true)
})

test('after a new session a shown profile is read again, since no event tells what changed meanwhile', () => {
  const queryFn = vi.fn(async () => read(other))
  // The observer makes the query active, and invalidation fetches only active queries at once. The
  // data counts as fresh for a minute, so subscribing does not fetch by itself and the one call
  // comes from READY.
  onTestFinished(new QueryObserver(cache, { queryKey: other, queryFn, staleTime: 60_000 }).subscribe(() => {}))
  handleDispatch('READY', readyOf())
  expect(queryFn).toHaveBeenCalledOnce()
})

test('a saved note reaches every copy in the server’s form; a refused one reaches none', async () => {
  // The first save is answered, the second one fails.
  vi.spyOn(api, 'put').mockResolvedValueOnce({ note: 'kedi' }).mockRejectedValueOnce(new Error('refused'))
  // The trailing space is missing in the answer, so a cached 'kedi' proves that the response was
  // stored and not the input.
  await saveUserNote(cache, '2', 'kedi ')
  await expect(saveUserNote(cache, '2', 'köpek')).rejects.toThrow()
  expect(keys.map((key) => read(key).note)).toEqual(['kedi', 'kedi', 'kedi'])
})
