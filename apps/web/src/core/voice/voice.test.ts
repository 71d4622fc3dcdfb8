/*
 * Covers the user's own mute and deafen state, local mutes, devices, queued notices and the reset
 * of a session. The stores live in their modules and are shared by the tests here, so the
 * microphone state is put back after each test. Where loading itself is tested, storage is filled
 * first and a fresh copy of the module is imported. Expected values are checked in the store and,
 * where a change must survive a reload, in localStorage too.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { deviceLabel, mediaErrorKind, rememberDeviceLabel, resolveDeviceId, resolveSavedDevice } from './devices'
import { emitVoiceNotice, subscribeVoiceNotices, type VoiceNotice } from './notices'
import { useLocalMuteStore, useVoiceSelfStore, type VoiceSelfState } from './self'
import { resetVoiceSession, selectMedia, useVoiceSessionStore } from './session'

const OFF: VoiceSelfState = { micOff: false, deafened: false, mutedBeforeDeafen: false }

// setState merges, so the store's functions stay. It does not go through the store's own writing,
// so localStorage keeps its last record.
afterEach(() => useVoiceSelfStore.setState(OFF))

// Steps are names of store functions, called in order. In the third case the microphone button
// ends deafening, the next deafening saves micOff false again, and undeafening therefore returns
// to an open microphone.
test.each([
  [
    'a muted user is muted again after undeafening',
    { micOff: true },
    ['toggleDeafen', 'toggleDeafen'],
    { micOff: true, deafened: false },
  ],
  ['the microphone button ends deafening', {}, ['toggleDeafen', 'toggleMic'], { micOff: false, deafened: false }],
  [
    'and leaves nothing behind',
    {},
    ['toggleDeafen', 'toggleMic', 'toggleDeafen', 'toggleDeafen'],
    { micOff: false, deafened: false },
  ],
] as const)('%s', (_, start, steps, expected) => {
  useVoiceSelfStore.setState(start)
  for (const step of steps) useVoiceSelfStore.getState()[step]()
  expect(useVoiceSelfStore.getState()).toMatchObject(expected)
  // The stored record must agree with the state, because a reload starts from it.
  expect(JSON.parse(localStorage.getItem('kelva.voice.self')!)).toMatchObject(expected)
})

test('unmuting a deafened user lets them hear again', () => {
  useVoiceSelfStore.getState().toggleDeafen()
  useVoiceSelfStore.getState().setMicOff(false)
  expect(useVoiceSelfStore.getState()).toMatchObject({ micOff: false, deafened: false })
})

// Deafened alone brings micOff with it. An array has none of the fields, the entries of a text are
// its characters, and "{" cannot be parsed; these fall back to the defaults. Of the two mutes, the
// 1 is dropped because it is not true.
test.each([
  ['{"deafened":true}', 'null', { micOff: true, deafened: true }, {}],
  ['[]', '"text"', { micOff: false, deafened: false }, {}],
  ['{', '{"5":true,"6":1}', { micOff: false, deafened: false }, { 5: true }],
])('stored state %s and %s loads as something usable', async (self, mutes, expectedSelf, expectedMutes) => {
  localStorage.setItem('kelva.voice.self', self)
  localStorage.setItem('kelva.voice.localMutes', mutes)
  // Without this the import would return the module loaded above, which read storage before these
  // values were there.
  vi.resetModules()
  const fresh = await import('./self')
  expect(fresh.useVoiceSelfStore.getState()).toMatchObject(expectedSelf)
  expect(fresh.useLocalMuteStore.getState().muted).toEqual(expectedMutes)
})

test('a microphone switched off in one tab is off in the tab with the call', () => {
  const other = { micOff: true, deafened: false, mutedBeforeDeafen: false }
  localStorage.setItem('kelva.voice.self', JSON.stringify(other))
  // Sent by hand, since a browser does not raise the event in the tab that wrote. The listener
  // reads storage again instead of the event's value, so both are filled.
  dispatchEvent(new StorageEvent('storage', { key: 'kelva.voice.self', newValue: JSON.stringify(other) }))
  expect(useVoiceSelfStore.getState()).toMatchObject(other)
})

test('local mutes are kept and cleared', () => {
  const { toggle, clear } = useLocalMuteStore.getState()
  toggle('1')
  toggle('2')
  // The second toggle of the same user removes the entry rather than storing false, which leaves
  // just user 2.
  toggle('1')
  expect(JSON.parse(localStorage.getItem('kelva.voice.localMutes')!)).toEqual({ 2: true })
  clear()
  expect([useLocalMuteStore.getState().muted, localStorage.getItem('kelva.voice.localMutes')]).toEqual([{}, null])
})

test('a device is found again by its label when its identifier changed', () => {
  const devices = [{ deviceId: 'new', label: 'Studio mic' }]
  rememberDeviceLabel('audioinput', 'Studio mic')
  // Labels are remembered per kind: the microphone is matched by its label, while the output, for
  // which none was remembered, keeps its identifier. An empty list also keeps it, and null stays
  // null.
  expect(resolveDeviceId('audioinput', 'old', devices)).toBe('new')
  expect(resolveDeviceId('audiooutput', 'old', devices)).toBe('old')
  expect(resolveDeviceId('audioinput', 'old', [])).toBe('old')
  expect(resolveDeviceId('audioinput', null, devices)).toBeNull()
})

test('a browser that names no devices while a game is in front gets the saved identifier', async () => {
  vi.useFakeTimers()
  // This promise never settles, so the answer has to come from a time limit. The fake clock passes
  // it without a real wait.
  vi.stubGlobal('navigator', { mediaDevices: { enumerateDevices: () => new Promise(() => {}) } })
  const device = resolveSavedDevice('audioinput', 'headset')
  await vi.advanceTimersByTimeAsync(1000)
  expect(await device).toBe('headset')
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('device names and capture errors', () => {
  const fallback = (n: number) => `Mikrofon ${n}`
  // The prefix for the default device is cut off. Without a label the name is numbered from one,
  // so index 2 gives 3.
  expect(deviceLabel({ label: 'Varsayılan - Mikrofon' }, 0, fallback)).toBe('Mikrofon')
  expect(deviceLabel({ label: '' }, 2, fallback)).toBe('Mikrofon 3')
  expect(mediaErrorKind(new DOMException('', 'NotAllowedError'))).toBe('denied')
  expect(mediaErrorKind(undefined)).toBe('unavailable')
})

test('notices wait for the first listener, ten at most', () => {
  const notice = (channelId: string): VoiceNotice => ({ kind: 'moved', channelId })
  // Nobody listens yet, so the notices queue up. The eleventh finds the queue full and is lost,
  // while the ten oldest are kept.
  for (let n = 1; n <= 11; n++) emitVoiceNotice(notice(String(n)))
  const [first, second] = [vi.fn(), vi.fn()]
  const stops = [subscribeVoiceNotices(first), subscribeVoiceNotices(second)]
  expect(first.mock.calls.map(([{ channelId }]) => channelId)).toEqual([
    '1',
    '2',
    '3',
    '4',
    '5',
    '6',
    '7',
    '8',
    '9',
    '10',
  ])
  // The first listener has emptied the queue, so the second gets just what is sent from now on.
  expect(second).not.toHaveBeenCalled()
  emitVoiceNotice(notice('12'))
  expect(second).toHaveBeenCalledWith(notice('12'))
  for (const stop of stops) stop()
})

test('leaving a room forgets the room and keeps what is known beyond it', () => {
  useVoiceSessionStore.setState({
    status: 'connected',
    channelId: '5',
    available: true,
    chatOpen: true,
    denoise: 'failed',
  })
  resetVoiceSession()
  const session = useVoiceSessionStore.getState()
  expect(session).toMatchObject({ status: 'idle', channelId: null, available: true, chatOpen: true, denoise: 'failed' })
  // toBe compares identity: users without media share one record, so a selector's result does not
  // change between calls.
  expect(selectMedia('1')(session)).toBe(selectMedia('2')(session))
})
