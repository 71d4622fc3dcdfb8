/*
 * Checks how the platform's settings are patched, fetched and shown. The settings live in one
 * store for the whole module, and fetches replace them only with an answer that is certain to be
 * newer than the last change. The tests replace the global fetch and play slow, broken and
 * outdated answers.
 */
import type { PlatformAnnouncement } from '@kelva/contract/platformConfig'
import { beforeEach, expect, test, vi } from 'vitest'
import {
  announcementKey,
  applyPlatformConfig,
  economyVisibleFor,
  fetchPlatformConfig,
  getPlatformConfig,
  hideAnnouncement,
  readHiddenAnnouncement,
} from './platformConfig'

const announcement: PlatformAnnouncement = { tone: 'info', message: { tr: 'Bakım', en: 'Maintenance' } }

// Empty groups put every switch back to its default, so no test sees the settings of the one
// before.
beforeEach(() => applyPlatformConfig({ announcement: null, features: {}, economy: {} }))

test('a patch keeps the groups it lacks and resets the switches it lacks', () => {
  applyPlatformConfig({ announcement, features: { cinema: true, gifs: false } })
  // The announcement is missing and stays. The features are given, so cinema and gifs, which are
  // missing from them, return to false and true.
  applyPlatformConfig({ features: { arena: true } })
  expect(getPlatformConfig()).toMatchObject({ announcement, features: { arena: true, cinema: false, gifs: true } })
  // Null removes the announcement, whereas a missing one keeps it.
  applyPlatformConfig({ announcement: null })
  expect(getPlatformConfig().announcement).toBeNull()
})

test('simultaneous fetches share one request, which is repeated until there is an answer', async () => {
  const fetch = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({ announcement }))
  await Promise.all([fetchPlatformConfig(), fetchPlatformConfig()])
  expect(fetch).toHaveBeenCalledTimes(1)
  expect(getPlatformConfig().announcement).toEqual(announcement)

  vi.useFakeTimers()
  // Three failures in a row: a page that is not JSON, no connection and an error status. Only the
  // fourth answer counts.
  fetch.mockResolvedValueOnce(new Response('<html>', { status: 200 }))
  fetch.mockRejectedValueOnce(new TypeError('offline'))
  fetch.mockResolvedValueOnce(Response.json({}, { status: 503 }))
  fetch.mockResolvedValueOnce(Response.json({ features: { arena: true } }))
  const answered = fetchPlatformConfig()
  await vi.advanceTimersByTimeAsync(1500)
  // The known values stay while the requests fail.
  expect(getPlatformConfig().announcement).toEqual(announcement)
  await vi.advanceTimersByTimeAsync(5500)
  await answered
  // A full answer without an announcement removes the old one, unlike a patch that lacks it.
  expect(getPlatformConfig()).toMatchObject({ announcement: null, features: { arena: true } })
  vi.useRealTimers()
})

test('an answer from before a switch does not turn it back', async () => {
  vi.spyOn(globalThis, 'fetch')
    .mockImplementationOnce(async () => {
      // The switch is turned on while the request is under way. The store then holds another
      // object than before the request, so the answer, which would turn cinema off, is thrown away
      // and the next one is used.
      applyPlatformConfig({ features: { cinema: true } })
      return Response.json({ features: {} })
    })
    .mockImplementation(async () => Response.json({ features: { cinema: true } }))
  await fetchPlatformConfig()
  expect(getPlatformConfig().features.cinema).toBe(true)
})

test('the economy shows to its audience only', () => {
  // Staff see the economy from 'staff' on, but 'none' hides it from them too.
  const visible = (audience: 'none' | 'staff' | 'everyone', isStaff: boolean) =>
    economyVisibleFor({ audience, heartbeat: false, market: true }, isStaff)
  expect([visible('none', true), visible('staff', true), visible('staff', false), visible('everyone', false)]).toEqual([
    false,
    true,
    false,
    true,
  ])
})

test('hiding an announcement hides that text alone', () => {
  hideAnnouncement(announcement)
  expect(readHiddenAnnouncement()).toBe(announcementKey(announcement))
  // The key contains the texts of both languages, so a change in English alone shows the
  // announcement again.
  expect(announcementKey({ ...announcement, message: { tr: 'Bakım', en: 'Changed' } })).not.toBe(
    readHiddenAnnouncement(),
  )
})
