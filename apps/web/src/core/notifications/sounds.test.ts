import type { PrivateCall, Relationship, User } from '@kelva/contract/records'
import {
  DEFAULT_NOTIFICATION_PREFS,
  DEFAULT_VOICE_PREFS,
  type QuietHours,
  type UserSettings,
} from '@kelva/contract/userSettings'
import { beforeEach, expect, test, vi } from 'vitest'
import type * as featureServices from '../frame/featureServices'
import { inQuietHours, zoneMinuteOfDay } from './quietHours'

const hours = (start: string, end: string): QuietHours => ({ enabled: true, start, end, friendsBypass: false })

test.each([
  ['23:00', '08:00', '23:00', true],
  ['23:00', '08:00', '07:59', true],
  ['23:00', '08:00', '08:00', false],
  ['23:00', '08:00', '22:59', false],
  ['13:00', '14:00', '13:30', true],
  ['08:00', '08:00', '08:00', false],
  ['24:00', '08:00', '03:00', false],
])('quiet from %s to %s, asked at %s: %s', (start, end, time, isQuiet) => {
  expect(inQuietHours(hours(start, end), 'Europe/Istanbul', new Date(`2027-01-05T${time}:00+03:00`))).toBe(isQuiet)
})

test('the clock is the zone’s, and an unknown zone counts as Istanbul', () => {
  const midnight = new Date('2027-01-05T21:00:00Z')
  expect([
    zoneMinuteOfDay(midnight, ''),
    zoneMinuteOfDay(midnight, 'No/Where'),
    zoneMinuteOfDay(midnight, 'UTC'),
  ]).toEqual([0, 0, 21 * 60])
})

class FakeManager {
  static latest: FakeManager | null = null
  ringing = false
  device: string | null = 'unset'
  played: string[] = []
  constructor() {
    FakeManager.latest = this
  }
  play = (cue: string) => this.played.push(cue) > 0
  startRing = () => {
    this.ringing = true
  }
  stopRing = () => {
    this.ringing = false
  }
  setOutputDevice = (device: string | null) => {
    this.device = device
  }
}

let sounds: typeof import('./sounds')
let deliver: (isAvailable: boolean) => Promise<void>

beforeEach(async () => {
  vi.resetModules()
  FakeManager.latest = null
  const load = vi.fn()
  vi.doMock('../frame/featureServices', (): Partial<typeof featureServices> => ({ loadFeatureService: load }))
  load.mockImplementation(
    () =>
      new Promise((resolve, reject) => {
        deliver = async (isAvailable) => {
          if (isAvailable) resolve({ SoundManager: FakeManager })
          else reject(new Error('offline'))
          await new Promise((settled) => setTimeout(settled))
        }
      }),
  )
  sounds = await import('./sounds')
})

test('a cue asked for while the synthesiser loads is played when it arrives', async () => {
  sounds.soundCues.setOutputDevice('speakers')
  expect(sounds.soundCues.play('join')).toBe(true)
  await deliver(false)
  expect(sounds.soundCues.play('leave')).toBe(true)
  await deliver(true)
  expect(FakeManager.latest).toMatchObject({ played: ['leave'], device: 'speakers' })
})

test('sounds follow the chosen speakers, and no other change of the settings', async () => {
  const { useGatewayStore: store } = await import('../realtime/store')
  const choose = (outputDeviceId: string, inputVolume: number) =>
    store.setState({ settings: { voice: { ...DEFAULT_VOICE_PREFS, outputDeviceId, inputVolume } } as UserSettings })
  choose('saved', 100)
  void sounds.loadSoundManager()
  await deliver(true)
  expect(FakeManager.latest?.device).toBe('saved')
  sounds.soundCues.setOutputDevice('found')
  choose('saved', 50)
  expect(FakeManager.latest?.device).toBe('found')
})

test('a ring that was stopped before the synthesiser arrived never sounds', async () => {
  sounds.soundCues.startRing()
  expect(sounds.soundCues.ringing).toBe(true)
  sounds.soundCues.stopRing()
  await deliver(true)
  expect(FakeManager.latest?.ringing).toBe(false)
})

test.each([
  ['a stranger', true, undefined, false],
  ['a friend', true, 'FRIEND', true],
  ['a friend who may not', false, 'FRIEND', false],
])('in quiet hours %s rings: %s, %s → %s', async (_, friendsBypass, type, rings) => {
  const { useGatewayStore: store } = await import('../realtime/store')
  const now = zoneMinuteOfDay(Date.now(), 'UTC')
  const time = (minute: number) =>
    `${String(Math.floor(minute / 60) % 24).padStart(2, '0')}:${String(minute % 60).padStart(2, '0')}`
  store.setState({
    me: { id: '1' } as User,
    calls: { 5: { startedBy: '2', ringing: ['1'] } as unknown as PrivateCall },
    relationships: type ? { 2: { type } as Relationship } : {},
    settings: {
      timezone: 'UTC',
      voice: DEFAULT_VOICE_PREFS,
      notifications: {
        ...DEFAULT_NOTIFICATION_PREFS,
        quietHours: { enabled: true, start: time(now), end: time(now + 60), friendsBypass },
      },
    } as UserSettings,
  })
  expect(sounds.soundSettingsInForce()).toEqual({ ...DEFAULT_NOTIFICATION_PREFS.sounds, call: rings })
})
