import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { NativeVoiceState, nativeVoice } from '../../../core/host/nativeBridge'
import { subscribeVoiceNotices } from '../../../core/voice/notices'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { resetVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { Engine } from './engine'
import { CHANNELS, dice, FakePlatform, FakeRoom } from './fakePlatform'

vi.mock('livekit-client', async (load) => ({
  ...(await load<typeof import('livekit-client')>()),
  get Room() {
    return FakeRoom
  },
}))

/** The phone's side: the calls that it got, and whether its microphone is open. */
class FakePhone {
  calls: string[] = []
  isHeard = false
  connectMs = 10
  refusesMicrophone = false
  tell: (state: NativeVoiceState) => void = () => {}

  private log(call: string) {
    this.calls.push(call)
  }

  readonly voice = {
    connect: async ({ microphone }) => {
      this.log('connect')
      await new Promise((resolve) => setTimeout(resolve, this.connectMs))
      this.isHeard = microphone
    },
    disconnect: async () => {
      this.log('disconnect')
      this.isHeard = false
    },
    setMicrophone: async (enabled) => {
      this.log(`microphone ${enabled}`)
      if (enabled && this.refusesMicrophone) throw new Error('plugin: microphone-denied')
      this.isHeard = enabled
    },
    setDeafened: async (deafened) => this.log(`deafened ${deafened}`),
    setVolumes: async () => this.log('volumes'),
    onState: (listener) => {
      this.tell = listener
      return () => {}
    },
  } as typeof nativeVoice
}

let platform: FakePlatform
let phone: FakePhone
let engine: Engine
let notices: string[]
let stopNotices: () => void

const session = () => useVoiceSessionStore.getState()
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

beforeEach(async () => {
  vi.useFakeTimers()
  platform = new FakePlatform()
  platform.terms = { companion: { token: 'c1~v' } }
  FakeRoom.platform = platform
  phone = new FakePhone()
  notices = []
  stopNotices = subscribeVoiceNotices(({ kind, reason }) => notices.push(reason ? `${kind} ${reason}` : kind))
  engine = new Engine({
    api: platform.api,
    onEvents: () => () => {},
    sounds: { play: () => true },
    nativeVoice: phone.voice,
    recoverInterruptions: false,
  })
})

afterEach(() => {
  engine.destroy()
  stopNotices()
  resetVoiceSession()
  useVoiceSelfStore.getState().setMicOff(false)
  vi.useRealTimers()
})

test('the phone carries the voice: muting, refusals and hanging up happen there, and the page opens no microphone', async () => {
  void engine.join('21')
  await pass(1_000)
  expect(session().status).toBe('connected')
  expect(platform.captures).toEqual([])
  expect(phone.isHeard).toBe(true)

  useVoiceSelfStore.getState().toggleMic()
  useVoiceSelfStore.getState().toggleDeafen()
  await pass(1_000)
  expect(phone.isHeard).toBe(false)
  expect(phone.calls.filter((call) => call.startsWith('microphone'))).toEqual(['microphone false'])

  phone.refusesMicrophone = true
  useVoiceSelfStore.getState().setMicOff(false)
  await pass(1_000)
  expect(useVoiceSelfStore.getState().micOff).toBe(true)
  expect(notices).toEqual(['mic-denied'])

  void engine.leave()
  await pass(1_000)
  expect(phone.calls.at(-1)).toBe('disconnect')
})

test.each([
  ['leaving', () => engine.leave(), 30_000],
  ['another room', () => engine.join('22'), 5_000],
  ['a connection that takes too long', () => {}, 40_000],
])('%s ends a native connection that is established only later', async (_, act, connectMs) => {
  phone.connectMs = connectMs
  void engine.join('21')
  await pass(1_000)
  phone.connectMs = 10
  void act()
  await pass(100_000)
  const isInRoom = session().status === 'connected'
  expect(phone.isHeard).toBe(isInRoom)
  const order = phone.calls.filter((call) => /connect/.test(call)).join()
  expect(order).toMatch(isInRoom ? /^connect(,disconnect)+,connect$/ : /^connect(,disconnect)+$/)
})

test('the loss of the pictures is not reported, the loss of the voice is', async () => {
  void engine.join('21')
  await pass(1_000)
  platform.mediaOutcome = () => 'refused'
  platform.dropRooms()
  await pass(10_000)
  expect(session().status).toBe('connected')
  platform.mediaOutcome = () => 'open'
  await pass(20_000)
  expect(platform.openRooms).toHaveLength(1)
  expect(phone.calls.filter((call) => call === 'connect')).toHaveLength(1)

  phone.tell({ state: 'disconnected', reason: 'network' })
  expect(session().status).toBe('reconnecting')
  await pass(1_000)
  expect(session().status).toBe('connected')

  phone.tell({ state: 'disconnected', reason: 'removed' })
  await pass(3_000)
  expect(session().status).toBe('idle')
  expect(notices).toEqual(['disconnected left'])
})

test('a voice that is lost while joining another room comes back when that room refuses', async () => {
  void engine.join('21')
  await pass(1_000)
  platform.outcome = (path) => (path === '/voice/join' ? 403 : 'answered')
  void engine.join('22')
  phone.isHeard = false
  phone.tell({ state: 'disconnected', reason: 'network' })
  await pass(1_000)
  expect(session()).toMatchObject({ status: 'connected', channelId: '21' })
  expect(phone.isHeard).toBe(true)
})

test('whatever happens, the phone’s microphone is open exactly while the session is connected', async () => {
  platform.terms = { companion: { token: 'c0~v' } }
  for (let seed = 1; seed <= 60; seed += 1) {
    const chance = dice(seed)
    const { roll, pick } = chance
    const story: string[] = []
    const steps: Record<string, () => unknown> = {
      join: () => engine.join(pick(CHANNELS)),
      joinAgain: () => engine.join(pick(CHANNELS)),
      leave: () => engine.leave(),
      retry: () => engine.retry(),
      roomLost: () => platform.dropRooms(),
      roomAway: () => platform.shakeRooms(roll(50_000)),
      phoneLost: () => {
        if (!phone.isHeard) return
        phone.isHeard = false
        phone.tell({ state: 'disconnected', reason: pick(['network', 'removed']) })
      },
      phoneSlow: () => {
        phone.connectMs = roll(30_000)
      },
      ...platform.weather(chance),
    }
    for (let step = 0; step < 50; step += 1) {
      const name = pick(Object.keys(steps))
      const ms = pick([0, 5, 300, 3_000, 12_000])
      story.push(`${name} ${ms}`)
      steps[name]?.()
      await pass(ms)
    }
    platform.clearUp()
    phone.connectMs = 10
    await pass(300_000)
    if (session().status === 'failed') void engine.retry()
    await pass(60_000)
    const isConnected = session().status === 'connected'
    const voiceAndPictures = [phone.isHeard, platform.openRooms.length]
    expect(voiceAndPictures, `${seed}: ${story.join(', ')}`).toEqual([isConnected, isConnected ? 1 : 0])
    void engine.leave()
    await pass(60_000)
    expect(phone.isHeard, `${seed} after leaving`).toBe(false)
  }
})
