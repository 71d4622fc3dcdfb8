/*
 * Drives the microphone from createMicrophone against fake rooms and fake captures, with the real
 * voice stores, and checks mostly what the others in a room could hear. A test puts a room on the
 * engine before it calls publish, because publish does nothing without one. The microphone does
 * not subscribe to the settings or to the mute button, so the helpers change the store first and
 * then call applySettings or applySelf. Timers are fake, so delays pass only when a test advances
 * the clock.
 */
import { DEFAULT_VOICE_PREFS, type UserSettings, type VoicePrefs } from '@kelva/contract/userSettings'
import { ConnectionState, type LocalAudioTrack, type Room } from 'livekit-client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useGatewayStore } from '../../../core/realtime/store'
import { subscribeVoiceNotices, type VoiceNotice } from '../../../core/voice/notices'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { resetVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { rememberPrejoin } from '../microphoneQuestion'
import { FakeCapture } from './fakePlatform'
import { createMicrophone } from './microphone'
import type { Microphone, VoiceEngine } from './parts'

/** Test browsers have no audio thread, so the voice is sent without a gate, as after a script that failed to load. */
let microphone: Microphone
/**
 * The mapped type takes readonly off the engine's members, so that a test can move the microphone
 * to another room by assigning engine.room.
 */
let engine: { -readonly [Key in keyof VoiceEngine]: VoiceEngine[Key] }
let captures: FakeCapture[]
/**
 * Looked up anew at each request, so a test can replace it midway to make opening fail or wait.
 * Only captures that were really delivered get into the captures list.
 */
let openMicrophone: (constraints: MediaStreamConstraints) => Promise<FakeCapture>
let notices: VoiceNotice[]
let stopNotices: () => void

/** A room that records its voices and whether they were muted when published. */
function roomOf() {
  const voices = new Map<LocalAudioTrack, { cameMuted: boolean }>()
  const localParticipant = {
    // The mute state is copied at this moment, as later mute calls change the track itself.
    publishTrack: async (track: LocalAudioTrack) => {
      voices.set(track, { cameMuted: track.isMuted })
      // The microphone calls mute and unmute on a track only once it has a sid; without one, a
      // track published muted would stay so.
      track.sid = 'TR_voice'
    },
    unpublishTrack: async (track: LocalAudioTrack) => void voices.delete(track),
  }
  return { voices, room: { state: ConnectionState.Connected, localParticipant } as unknown as Room }
}

/** A track that the others can hear: live, enabled and not muted. */
const isHeard = ({ voices }: ReturnType<typeof roomOf>) =>
  [...voices.keys()].some(
    ({ isMuted, mediaStreamTrack: { enabled, readyState } }) => !isMuted && enabled && readyState === 'live',
  )

/**
 * One second is longer than the report delay of 150 ms and the key release delay of 200 ms used
 * here, and the async variant also lets pending promises continue.
 */
const settle = () => vi.advanceTimersByTimeAsync(1000)

function setPrefs(prefs: Partial<VoicePrefs>) {
  // Read before the store is overwritten, since applySettings compares the old settings with the
  // new ones.
  const previous = useGatewayStore.getState().settings?.voice ?? DEFAULT_VOICE_PREFS
  useGatewayStore.setState({ settings: { voice: { ...previous, ...prefs }, keybinds: [] } as unknown as UserSettings })
  microphone.applySettings(previous)
}

function toggleMic() {
  useVoiceSelfStore.getState().toggleMic()
  microphone.applySelf()
}

beforeEach(() => {
  vi.useFakeTimers()
  captures = []
  notices = []
  stopNotices = subscribeVoiceNotices((notice) => notices.push(notice))
  openMicrophone = async () => new FakeCapture()
  const getUserMedia = async (constraints: MediaStreamConstraints) => {
    const capture = await openMicrophone(constraints)
    captures.push(capture)
    return { getAudioTracks: () => [capture] }
  }
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia, enumerateDevices: async () => [] }, vendor: '' })
  useVoiceSessionStore.setState({ status: 'connected' })
  useVoiceSelfStore.setState({ micOff: false, deafened: false })
  rememberPrejoin('granted')
  // The grants leave out voiceActivity, which the microphone then takes as allowed.
  engine = {
    deps: {},
    room: null,
    connection: { grants: { canSpeak: true } },
    selfUserId: '1',
    usesNativeVoice: false,
    reportState: vi.fn(),
    syncNative: () => {},
    remoteAudio: { applyVolumes: () => {} },
  } as unknown as typeof engine
  microphone = createMicrophone(engine)
})

afterEach(() => {
  // Comes before the stores and the real timers are restored, as it stops the capture, clears a
  // waiting report and detaches the key listeners.
  microphone.destroy()
  stopNotices()
  resetVoiceSession()
  useGatewayStore.setState({ settings: null })
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('without a gate the track itself is muted between two presses of the key', async () => {
  const room = roomOf()
  engine.room = room.room
  setPrefs({ mode: 'push-to-talk', pttReleaseDelayMs: 200 })
  await microphone.publish()
  await settle()
  // No key is held, so send mutes the track before it publishes it.
  expect([...room.voices.values()]).toEqual([{ cameMuted: true }])
  expect(isHeard(room)).toBe(false)

  microphone.setExternalPushToTalk(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(isHeard(room)).toBe(true)
  microphone.setExternalPushToTalk(false)
  // 150 ms is within the release delay of 200 ms, so the second press arrives before the first
  // release is due. The second that follows runs past that point, and a release still pending
  // would show up as silence.
  await vi.advanceTimersByTimeAsync(150)
  microphone.setExternalPushToTalk(true)
  await settle()
  expect(isHeard(room)).toBe(true)
  microphone.setExternalPushToTalk(false)
  await settle()
  expect(isHeard(room)).toBe(false)

  // The room allows everything, the user returns to voice activity, and then mutes.
  setPrefs({ mode: 'voice-activity' })
  await settle()
  expect(isHeard(room)).toBe(true)
  toggleMic()
  // No time has to pass: applyMute disables the media track in the same call.
  expect(isHeard(room)).toBe(false)
})

test('listeners are not asked for a microphone until they unmute, and a muted user is never heard on joining', async () => {
  const room = roomOf()
  engine.room = room.room
  useVoiceSelfStore.setState({ micOff: true })
  rememberPrejoin('listen')
  await microphone.publish()
  // Muted together with the choice to listen makes publish return before it opens anything.
  expect(captures).toHaveLength(0)
  toggleMic()
  await settle()
  expect(isHeard(room)).toBe(true)

  microphone.drop()
  expect(captures.every(({ readyState }) => readyState === 'ended')).toBe(true)
  // With this choice a muted user's microphone is opened all the same, so the second half can
  // check that it enters the room muted.
  rememberPrejoin('granted')
  useVoiceSelfStore.setState({ micOff: true })
  const next = roomOf()
  engine.room = next.room
  await microphone.publish()
  expect([...next.voices.values()]).toEqual([{ cameMuted: true }])
})

test('an unplugged microphone is replaced by another; without any the user is told and unmuting tries again', async () => {
  const room = roomOf()
  engine.room = room.room
  await microphone.publish()
  const unplug = () => {
    // The state has to change before the handler runs, because syncCapture leaves a capture alone
    // that is still live and matches the settings.
    captures.at(-1)!.readyState = 'ended'
    captures.at(-1)!.onended?.()
  }
  // The client replaces tracks only with a real sender.
  for (const track of room.voices.keys()) {
    vi.spyOn(track, 'replaceTrack').mockImplementation(async () => track)
  }
  unplug()
  await settle()
  expect(captures).toHaveLength(2)
  expect(notices).toEqual([])

  openMicrophone = async () => {
    throw new DOMException('', 'NotFoundError')
  }
  unplug()
  await settle()
  // With the old capture ended and no new one to be had, reopen unpublishes the track and reports
  // the failure, which also turns the microphone button off.
  expect(room.voices.size).toBe(0)
  expect(useVoiceSessionStore.getState().micIssue).toBe('unavailable')
  expect(notices).toEqual([{ kind: 'mic-unavailable' }])

  openMicrophone = async () => new FakeCapture()
  expect(useVoiceSelfStore.getState().micOff).toBe(true)
  // There is no voice any more, so unmuting leads to a fresh publish; micIssue is cleared once
  // that has succeeded.
  toggleMic()
  await settle()
  expect(isHeard(room)).toBe(true)
  expect(useVoiceSessionStore.getState().micIssue).toBeNull()
})

test('a permission that comes after a change of rooms opens the microphone of the new room only', async () => {
  let allow = () => {}
  openMicrophone = () =>
    new Promise((resolve) => {
      allow = () => resolve(new FakeCapture())
    })
  const [former, next] = [roomOf(), roomOf()]
  engine.room = former.room
  void microphone.publish()
  await settle()
  engine.room = next.room
  // The first request is still open, so this call only notes that a microphone is wanted again.
  void microphone.publish()
  allow()
  await settle()
  // The first answer came for the former room, so its capture was stopped and a second request
  // made. By now allow answers that second one.
  allow()
  await settle()
  expect([former.voices.size, isHeard(next)]).toEqual([0, true])
  expect(captures.map(({ readyState }) => readyState)).toEqual(['ended', 'live'])
})

test('a room that never answers does not block the next one’s microphone', async () => {
  const [silent, next] = [roomOf(), roomOf()]
  let giveUp = () => {}
  silent.room.localParticipant.publishTrack = () =>
    new Promise((_, reject) => {
      giveUp = () => reject(new Error('timed out'))
    })
  engine.room = silent.room
  void microphone.publish()
  await settle()
  // The voice is let go while its publishing still hangs, which leaves the next publish free to
  // open another.
  microphone.drop()
  engine.room = next.room
  void microphone.publish()
  await settle()
  // The late rejection belongs to a voice that is no longer current, so send ignores it: no
  // notice, and the new voice stays.
  giveUp()
  await settle()
  expect([isHeard(next), notices]).toEqual([true, []])
})

test('quick presses on the microphone button cause one report, with the last state', async () => {
  // Each press restarts the 150 ms wait, so three presses at the same instant leave a single
  // timer.
  for (let i = 0; i < 3; i += 1) toggleMic()
  await settle()
  expect(engine.reportState).toHaveBeenCalledOnce()
})
