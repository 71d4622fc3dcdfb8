import type { User } from '@kelva/contract/records'
import { DEFAULT_VOICE_PREFS, type UserSettings, type VoicePrefs } from '@kelva/contract/userSettings'
import { beforeEach, expect, test, vi } from 'vitest'
import { useSessionStore } from '../account/session'
import { useGatewayStore } from '../realtime/store'
import { api } from '../server/api'
import { currentVoicePrefs, flushVoicePrefs, playbackGain, setUserVolume, writeVoicePrefs } from './prefs'

/** Requests that wait for their answer, oldest first. */
let requests: { voice: Partial<VoicePrefs>; answer: (error?: Error) => Promise<void> }[] = []

const serverSends = (voice: Partial<VoicePrefs>) =>
  useGatewayStore
    .getState()
    .apply('USER_SETTINGS_UPDATE', { voice: { ...DEFAULT_VOICE_PREFS, ...voice } } as UserSettings)

beforeEach(async () => {
  vi.useFakeTimers()
  requests = []
  useSessionStore.setState({ me: { id: '1' } as User })
  serverSends({})
  vi.spyOn(api, 'patch').mockImplementation(
    (_, body) =>
      new Promise((resolve, reject) => {
        const answer = async (error?: Error) => {
          if (error) reject(error)
          else resolve(undefined as never)
          await vi.advanceTimersByTimeAsync(0)
        }
        requests.push({ voice: (body as { voice: Partial<VoicePrefs> }).voice, answer })
      }),
  )
  return () => vi.useRealTimers()
})

test('quick volume changes are one request; 100 needs no entry', async () => {
  setUserVolume('1', 237.6)
  setUserVolume('2', 50)
  setUserVolume('1', 100)
  expect(currentVoicePrefs().userVolumes).toEqual({ 2: 50 })
  await vi.advanceTimersByTimeAsync(400)
  expect(requests.map((request) => request.voice)).toEqual([{ userVolumes: { 2: 50 } }])
  await requests[0]?.answer()
})

test('a settings event that crosses a change does not undo it', async () => {
  setUserVolume('1', 50)
  serverSends({ inputVolume: 80 })
  expect(currentVoicePrefs()).toMatchObject({ inputVolume: 80, userVolumes: { 1: 50 } })
  await vi.advanceTimersByTimeAsync(400)
  // While the change is being sent, an earlier event must not win either.
  serverSends({ inputVolume: 90 })
  setUserVolume('2', 60)
  expect(currentVoicePrefs().userVolumes).toEqual({ 1: 50, 2: 60 })
  await requests[0]?.answer()
  await vi.advanceTimersByTimeAsync(400)
  expect(requests[1]?.voice).toEqual({ userVolumes: { 1: 50, 2: 60 } })
  await requests[1]?.answer()
  // Once the server has confirmed everything, its values count again.
  serverSends({ userVolumes: { 1: 70 } })
  expect(currentVoicePrefs().userVolumes).toEqual({ 1: 70 })
})

test('requests follow one another, also after a failure', async () => {
  writeVoicePrefs({ inputVolume: 10 })
  void flushVoicePrefs()
  writeVoicePrefs({ inputVolume: 20 })
  void flushVoicePrefs()
  await vi.advanceTimersByTimeAsync(0)
  expect(requests).toHaveLength(1)
  await requests[0]?.answer(new Error('offline'))
  expect(requests.map((request) => request.voice.inputVolume)).toEqual([10, 20])
  await requests[1]?.answer()
})

test('unsent changes end with the session', async () => {
  writeVoicePrefs({ inputVolume: 10 }, 400)
  useSessionStore.setState({ me: null })
  useSessionStore.setState({ me: { id: '2' } as User })
  serverSends({})
  await vi.advanceTimersByTimeAsync(1000)
  expect(requests).toEqual([])
  expect(currentVoicePrefs().inputVolume).toBe(100)
})

test('no voice is played louder than twice, and a muted one not at all', () => {
  const settings = { ...DEFAULT_VOICE_PREFS, outputVolume: 150, userVolumes: { 1: 200, 2: 50 } }
  const gain = (userId: string, deafened = false, localMuted = false) =>
    playbackGain(userId, { deafened, localMuted, settings })
  expect([gain('1'), gain('2'), gain('1', true), gain('1', false, true)]).toEqual([2, 0.75, 0, 0])
})
