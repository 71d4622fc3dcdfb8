/*
 * Exercises the mute and notification-setting functions against the real gateway store, with
 * target '5' as the usual subject. Time is either passed in or faked, and the server is replaced
 * by spies on `api.put` whose answers the tests hold back or order. The save tests start a write
 * without awaiting it, look at the store, then let the answer arrive and look again. The text
 * tests share one i18n instance, so its language carries over from one to the next.
 */
import type { Channel, NotificationSetting } from '@kelva/contract/records'
import { beforeEach, expect, test, vi } from 'vitest'
import { channelMapOf } from '../realtime/fixtures'
import { INITIAL_GATEWAY_STATE, useGatewayStore } from '../realtime/store'
import { ApiError, api } from '../server/api'
import { i18n, setLanguage } from '../texts/i18n'
import {
  isMuteActive,
  muteUntilLabel,
  nextMuteExpiry,
  notificationChain,
  remainingTime,
  saveNotificationSetting,
  setTargetMute,
  toastActionError,
  watchMuteEnds,
} from './mutes'

const NOW = Date.parse('2027-01-05T12:00:00Z')
/**
 * The cast leaves out most fields; the timing functions read only the mute fields and, on renewal,
 * `targetId`.
 */
const muted = (muteUntil: string | null) => ({ targetId: '5', muted: true, muteUntil }) as NotificationSetting
/**
 * Reads the store anew on each call and returns the stored object itself, so `toBe` can check
 * identity.
 */
const setting = () => useGatewayStore.getState().notificationSettings['5']

beforeEach(() => useGatewayStore.setState(INITIAL_GATEWAY_STATE))

test('a mute ends by time alone', () => {
  const [past, soon, later] = ['2027-01-05T11:59:59Z', '2027-01-05T12:30:00Z', '2027-01-06T12:00:00Z'].map(muted)
  // All three have `muted: true`, so only the time decides: null has no end, and the second one
  // ended a second before NOW.
  expect([muted(null), past, soon].map((each) => isMuteActive(each, NOW))).toEqual([true, false, true])
  // The expired and the open-ended mute are left out, so 12:30 wins over the next day.
  expect(nextMuteExpiry({ 1: later!, 2: past!, 3: soon!, 4: muted(null) }, NOW)).toBe(
    Date.parse('2027-01-05T12:30:00Z'),
  )
  // 61 seconds round up to two minutes, and a negative rest counts as zero.
  expect([remainingTime(61_000), remainingTime(-5000)]).toEqual([
    { hours: 0, minutes: 2 },
    { hours: 0, minutes: 0 },
  ])
})

test('all components that show a mute are informed of its end, one after another', () => {
  // The fake clock must run before the watch starts, because planning reads `Date.now()` and sets
  // a timer.
  vi.useFakeTimers({ now: NOW })
  // The second needs its own `targetId`, since renewal stores each setting under that field and
  // not under the record key.
  const settings = { 5: muted('2027-01-05T12:30:00Z'), 6: { ...muted('2027-01-05T13:00:00Z'), targetId: '6' } }
  useGatewayStore.setState({ notificationSettings: settings })
  const stop = watchMuteEnds()
  const heard: boolean[] = []
  const unsubscribe = useGatewayStore.subscribe((state) => {
    heard.push(...['5', '6'].map((id) => isMuteActive(state.notificationSettings[id])))
  })
  // At 12:30 only setting 5 is stored again, which gives one store change and one pair of values;
  // that change also plans the next end, 13:00.
  vi.advanceTimersByTime(30 * 60_000)
  expect(heard).toEqual([false, true])
  vi.advanceTimersByTime(30 * 60_000)
  expect(heard).toEqual([false, true, false, false])
  unsubscribe()
  stop()
  vi.useRealTimers()
})

test('settings are looked up from a thread outwards, three parents at most', () => {
  const parents = { 1: '2', 2: '3', 3: '4', 4: '5', 5: null }
  const channels = channelMapOf(Object.entries(parents).map(([id, parentId]) => ({ id, parentId }) as Channel))
  // The chain is the channel plus at most three parents, so '5' is cut off although '4' names it
  // as its parent.
  expect(notificationChain({ ...INITIAL_GATEWAY_STATE, channels }, '1')).toEqual(['1', '2', '3', '4'])
})

test('a mute counts at once; a failure puts the earlier setting back', async () => {
  const before = { ...muted(null), muted: false, level: 'MENTIONS' } as NotificationSetting
  useGatewayStore.setState({ notificationSettings: { 5: before } })
  const put = vi.spyOn(api, 'put').mockRejectedValue(new ApiError(500, 'UNKNOWN', ''))
  // Not awaited, because everything up to the request runs synchronously and the next line must
  // see the store before the rejection.
  const write = setTargetMute({ kind: 'channel', channelId: '5', communityId: '1' }, null)
  expect(setting()).toMatchObject({ muted: true, muteUntil: null, level: 'MENTIONS', scope: 'CHANNEL' })
  await expect(write).rejects.toBeInstanceOf(ApiError)
  expect(put).toHaveBeenCalledWith('/users/@me/notification-settings/5', { scope: 'CHANNEL', muteMinutes: null })
  // The very object from before is put back, not a rebuilt copy.
  expect(setting()).toBe(before)
})

test('an earlier failure does not undo a newer change', async () => {
  // Holds the reject functions in the order of the requests; `fail` rejects the oldest one still
  // open.
  const failures: (() => void)[] = []
  const fail = () => failures.shift()?.()
  vi.spyOn(api, 'put').mockImplementation(
    () => new Promise((_, reject) => failures.push(() => reject(new ApiError(500, 'UNKNOWN', '')))),
  )
  const before = setting()
  const first = saveNotificationSetting('5', { scope: 'CHANNEL', level: 'ALL' }, '1')
  // Starts while the first is unanswered, so its `before` is the first one's local setting.
  const second = saveNotificationSetting('5', { scope: 'CHANNEL', level: 'NONE' }, '1')
  fail()
  await expect(first).rejects.toBeInstanceOf(ApiError)
  expect(setting()?.level).toBe('NONE')
  // Both have failed now, and the first must not come back with the second.
  fail()
  // The first failure passed its own `before` on to the second. Without that, this rollback would
  // restore level 'ALL' instead of the undefined of the start.
  await expect(second).rejects.toBeInstanceOf(ApiError)
  expect(setting()).toBe(before)
})

test('an answer to an earlier change does not undo a newer one', async () => {
  // The first request stays open until `answer` is called, while the second resolves at once, so
  // the answers come in reverse order.
  let answer = () => {}
  vi.spyOn(api, 'put')
    .mockImplementationOnce(() => new Promise((resolve) => (answer = () => resolve({ level: 'ALL' } as never))))
    .mockResolvedValueOnce({ level: 'NONE' } as never)
  const first = saveNotificationSetting('5', { scope: 'CHANNEL', level: 'ALL' }, '1')
  await saveNotificationSetting('5', { scope: 'CHANNEL', level: 'NONE' }, '1')
  answer()
  await first
  expect(setting()?.level).toBe('NONE')
})

test('a failed action shows the server’s words to Turkish readers only', async () => {
  const titles: string[] = []
  const listen = (event: Event) => titles.push((event as CustomEvent<{ title: string }>).detail.title)
  window.addEventListener('kelva:notif-toast', listen)
  await i18n.loadNamespaces('notifications')
  toastActionError(new ApiError(403, 'FORBIDDEN', 'Olmaz.'))
  // Not an ApiError, so even a Turkish reader gets the general text and not the raw message.
  toastActionError(new TypeError('x is undefined'))
  await setLanguage('en')
  toastActionError(new ApiError(403, 'FORBIDDEN', 'Olmaz.'))
  // Turkish must be back for the next test, which expects Turkish labels.
  await setLanguage('tr')
  window.removeEventListener('kelva:notif-toast', listen)
  expect(titles).toEqual([
    'Olmaz.',
    'İşlem tamamlanamadı. Biraz sonra tekrar dene.',
    'That didn’t work. Try again in a moment.',
  ])
})

test('a mute tells when it ends and how much of it is left', async () => {
  await i18n.loadNamespaces('notifications')
  // Months count from zero, so this is 4 May in local time; the labels are in local time too, so
  // the test holds in any zone.
  const now = new Date(2026, 4, 4, 20, 15).getTime()
  const until = (...time: [day: number, hour: number, minute: number, second?: number]) => ({
    muted: true,
    muteUntil: new Date(2026, 4, ...time).toISOString(),
  })
  expect(muteUntilLabel({ muted: true, muteUntil: null }, now)).toBe('Sen açana kadar sessiz')
  expect(muteUntilLabel(until(4, 21, 30), now)).toBe('21:30 saatine kadar sessiz · 1 sa 15 dk kaldı')
  // Thirty seconds are left, which round up to one minute.
  expect(muteUntilLabel(until(4, 20, 15, 30), now)).toBe('20:15 saatine kadar sessiz · 1 dk kaldı')
  // An end on another day adds the weekday.
  expect(muteUntilLabel(until(5, 8, 0), now)).toMatch(/^Sal 08:00 /)
  expect([muteUntilLabel(until(4, 20, 14), now), muteUntilLabel(undefined, now)]).toEqual([null, null])
})
