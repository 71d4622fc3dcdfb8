import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useSessionStore } from '../../../core/account/session'
import { userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import type { Snowflake, VoiceState } from '../../../core/records'
import { subscribeVoiceNotices, type VoiceNotice } from '../../../core/voice/notices'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { resetVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { Engine } from './engine'
import { FakePlatform, FakeRoom } from './fakePlatform'

vi.mock('livekit-client', async (load) => ({
  ...(await load<typeof import('livekit-client')>()),
  get Room() {
    return FakeRoom
  },
}))

let platform: FakePlatform
let engine: Engine
let notices: VoiceNotice[]
let stopNotices: () => void

beforeEach(() => {
  vi.useFakeTimers()
  platform = new FakePlatform()
  FakeRoom.platform = platform
  notices = []
  stopNotices = subscribeVoiceNotices((notice) => notices.push(notice))
  useSessionStore.setState({ status: 'authenticated', accessToken: 'token', me: userOf('1') })
  vi.stubGlobal('navigator', {
    mediaDevices: { getUserMedia: () => platform.openMicrophone(), enumerateDevices: async () => [] },
    vendor: '',
  })
  engine = new Engine({
    api: platform.api,
    onDispatch: (listener) => {
      platform.onEvent = (event, data) => {
        if (event === 'READY') showPlaces()
        listener(event, data)
      }
      return () => {}
    },
    sounds: { play: () => true },
    nativeVoice: null,
    recoverInterruptions: false,
  })
})

afterEach(() => {
  engine.destroy()
  stopNotices()
  resetVoiceSession()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** What the realtime store reads in a new session. */
function showPlaces(): void {
  const { place } = platform
  const voice: Record<Snowflake, Record<Snowflake, VoiceState>> = {}
  if (place) voice[place.channelId] = { 1: { userId: '1', channelId: place.channelId } as VoiceState }
  useGatewayStore.setState({ voice } as never)
}

const session = () => useVoiceSessionStore.getState()
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

/** Where everybody has the user: the session, the server and the media server. */
const whereabouts = () => ({
  shown: session().status === 'idle' ? null : `${session().status} ${session().channelId}`,
  place: platform.place?.isOurs ? platform.place.channelId : null,
  rooms: platform.openRooms.length,
  microphones: platform.openCaptures.length,
})

test('joins, is heard, and leaves nothing open', async () => {
  void engine.join('21')
  await pass(1_000)
  expect(whereabouts()).toEqual({ shown: 'connected 21', place: '21', rooms: 1, microphones: 1 })
  void engine.leave()
  expect(platform.openCaptures).toEqual([])
  await pass(1_000)
  expect(whereabouts()).toEqual({ shown: null, place: null, rooms: 0, microphones: 0 })
})

// ── Anything, at any time ───────────────────────────────────────────────────────────────────────────────────────────

/** The same numbers for the same seed, so that a failure can be walked through again. */
function dice(seed: number) {
  let state = seed * 2_654_435_761 + 1
  const roll = (sides: number) => {
    state = (Math.imul(state ^ (state >>> 15), 2_246_822_519) + 3_266_489_917) >>> 0
    return state % sides
  }
  return { roll, pick: <Item>(items: readonly Item[]) => items[roll(items.length)] as Item }
}

const CHANNELS = ['21', '22', '23']

test('whatever happens, session, server and room agree in the end and no microphone stays open', async () => {
  for (let seed = 1; seed <= 60; seed += 1) {
    const { roll, pick } = dice(seed)
    const story: string[] = []
    const steps: Record<string, () => unknown> = {
      join: () => engine.join(pick(CHANNELS)),
      joinAgain: () => engine.join(pick(CHANNELS)),
      leave: () => engine.leave(),
      retry: () => engine.retry(),
      mute: () => useVoiceSelfStore.getState().toggleMic(),
      roomLost: () => platform.dropRooms(),
      elsewhere: () => platform.joinElsewhere(pick(CHANNELS)),
      moved: () => platform.moveUser(pick(CHANNELS)),
      removed: () => platform.disconnectUser('removed'),
      gatewayDown: () => {
        platform.isGatewayUp = false
      },
      gatewayBack: () => platform.restartGateway(),
      slow: () => {
        platform.delay = () => roll(9_000)
      },
      quick: () => {
        platform.delay = () => roll(50)
      },
      unreliable: () => {
        platform.outcome = () => pick(['answered', 'answered', 'unheard', 'unanswered', 403, 429, 500, 503])
        platform.mediaOutcome = () => pick(['open', 'open', 'refused', 'silent'])
      },
      reliable: () => {
        platform.outcome = () => 'answered'
        platform.mediaOutcome = () => 'open'
      },
    }
    for (let step = 0; step < 60; step += 1) {
      const name = pick(Object.keys(steps))
      const ms = pick([0, 5, 300, 3_000, 12_000])
      story.push(`${name} ${ms}`)
      steps[name]?.()
      if (session().status === 'idle') expect(platform.openCaptures, story.join(', ')).toEqual([])
      await pass(ms)
      expect(platform.openCaptures.length, story.join(', ')).toBeLessThanOrEqual(1)
    }
    steps.reliable?.()
    steps.quick?.()
    platform.restartGateway()
    await pass(120_000)
    // Whoever reads that it failed can try again.
    if (session().status === 'failed') void engine.retry()
    await pass(60_000)

    const { shown, place, rooms, microphones } = whereabouts()
    const inRoom = { shown: `connected ${place}`, rooms: 1, microphones: 1 }
    const nowhere = { shown: null, rooms: 0, microphones: 0 }
    expect({ shown, rooms, microphones }, `${seed}: ${story.join(', ')}`).toEqual(place ? inRoom : nowhere)

    void engine.leave()
    await pass(60_000)
    expect(whereabouts(), `${seed} after leaving`).toEqual({ ...nowhere, place: null })
  }
})
