/*
 * Checks the expiry of a custom status, the pattern for times of day, and the request schemas for
 * settings patches and the rail.
 */
import { expect, test } from 'vitest'
import { railFolderPatchSchema, railLayoutSchema, userSettingsPatchSchema } from './accountRequests'
import { customStatusExpiry, TIME_OF_DAY_PATTERN } from './userSettings'

test('a custom status ends after its time, at the latest with the local day', () => {
  // Built from local parts, as `setHours` also works in local time, so the expectations hold in
  // any time zone.
  const lateEvening = new Date(2027, 0, 5, 23, 59, 59, 500)
  expect(customStatusExpiry('never', lateEvening)).toBeNull()
  // A preset of hours runs on past midnight; only "today" stops at the day's last millisecond.
  expect(customStatusExpiry('4h', lateEvening)).toBe(new Date(2027, 0, 6, 3, 59, 59, 500).toISOString())
  expect(customStatusExpiry('today', lateEvening)).toBe(new Date(2027, 0, 5, 23, 59, 59, 999).toISOString())
})

test('a time of day has two digits each and a real hour', () => {
  expect(
    ['00:00', '23:59', '24:00', '7:30', '12:60', '12:000'].filter((time) => TIME_OF_DAY_PATTERN.test(time)),
  ).toEqual(['00:00', '23:59'])
})

test('a settings patch is read without filling in what it leaves out', () => {
  const patch = { voice: { inputVolume: 150 }, notifications: { sounds: { volume: 10 } }, communityFolders: [] }
  // `sounds` counts as sent whole, so its missing switches come from the defaults, while `voice`
  // keeps just the field it was given. `communityFolders` is dropped without an error.
  expect(userSettingsPatchSchema.parse(patch)).toEqual({
    voice: { inputVolume: 150 },
    notifications: { sounds: { volume: 10, message: false, mention: true, call: true, voice: true } },
  })
  expect(userSettingsPatchSchema.safeParse({ voice: { inputVolume: 201 } }).success).toBe(false)
})

test.each([
  ['a community twice in the order', ['1', '1'], [], 'order', 'Bir topluluk sırada iki kez olamaz.'],
  [
    'two folders of one identifier',
    ['1', '2'],
    [
      ['9', '1'],
      ['9', '2'],
    ],
    'folders',
    'Klasör kimlikleri benzersiz olmalı.',
  ],
  [
    'a community in two folders',
    ['1'],
    [
      ['8', '1'],
      ['9', '1'],
    ],
    'folders',
    'Bir topluluk tek bir klasörde olabilir.',
  ],
])('a rail layout is refused for %s', (_, order, folders, path, message) => {
  // Each pair is a folder's identifier and its one community.
  const layout = {
    order,
    folders: folders.map(([id, communityId]) => ({ id, name: '', color: null, communityIds: [communityId] })),
  }
  // Arrays must match in length here, so a second issue would fail the row.
  expect(railLayoutSchema.safeParse(layout).error?.issues).toMatchObject([{ path: [path], message }])
})

test('a folder patch changes something', () => {
  expect(railFolderPatchSchema.safeParse({}).error?.issues[0]?.message).toBe('Değiştirilecek bir alan gönder.')
  // Null counts as a change, unlike a field left out.
  expect(railFolderPatchSchema.parse({ color: null })).toEqual({ color: null })
})
