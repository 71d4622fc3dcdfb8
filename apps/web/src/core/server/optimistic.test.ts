/*
 * Checks that undoing an optimistic write resets only the fields that still hold the written
 * values, once with a plain variable and once with the query cache.
 */
import { QueryClient } from '@tanstack/react-query'
import { expect, test } from 'vitest'
import { updateCachedData } from './cachedData'
import { writeOptimistically } from './optimistic'

test('undoing puts back only what nobody has changed since', () => {
  let record: { name: string; muted: boolean; level?: string } = { name: 'a', muted: false }
  const undo = writeOptimistically(
    () => record,
    (changes) => {
      record = { ...record, ...changes }
    },
    { name: 'b', muted: true, level: 'ALL' },
  )
  expect(record).toEqual({ name: 'b', muted: true, level: 'ALL' })
  // A newer value arrives before the undo, so the name must stay while the other two fields go
  // back.
  record = { ...record, name: 'from the server' }
  undo()
  // The record had no level before, so undoing writes undefined.
  expect(record).toEqual({ name: 'from the server', muted: false, level: undefined })
})

test('undoing takes back a list of cached data, which the cache has copied', () => {
  const client = new QueryClient()
  const queryKey = ['record']
  client.setQueryData(queryKey, { pictures: [{ id: '1' }, { id: '2' }] })
  // The cached list is not the array given here, so undo has to compare with what it read back
  // after writing.
  const undo = writeOptimistically<{ pictures: { id: string }[] }>(
    () => client.getQueryData(queryKey),
    (changes) => updateCachedData<object>(client, { queryKey }, (record) => ({ ...record, ...changes })),
    { pictures: [{ id: '2' }] },
  )
  expect(client.getQueryData(queryKey)).toEqual({ pictures: [{ id: '2' }] })
  undo()
  expect(client.getQueryData(queryKey)).toEqual({ pictures: [{ id: '1' }, { id: '2' }] })
})
