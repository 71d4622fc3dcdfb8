/*
 * These tests run OwnVideo against plain objects that stand for the room, the engine and the
 * browser's capture functions. Each test builds its own set with setUp, puts the session into a
 * starting state with show, calls one or two methods and then reads the session store, the notices
 * and the fake tracks. The session store is shared by all of them, so it is reset after each test.
 * The tests of a new camera or share also replace the global navigator, and restore it at their
 * end.
 */
import type { Room } from 'livekit-client'
import { afterEach, expect, test, vi } from 'vitest'
import { subscribeVoiceNotices, type VoiceNotice } from '../../../core/voice/notices'
import { resetVoiceSession, useVoiceSessionStore, type VoiceSession } from '../../../core/voice/session'
import { FakeCapture } from './fakePlatform'
import { OwnVideo } from './ownVideo'
import type { VoiceEngine } from './parts'

/** A room with the user's camera and a screen in two sizes. */
function setUp() {
  // Muting changes isMuted as a real publication would, because OwnVideo reads the camera's state
  // back from there.
  const camera = {
    isMuted: false,
    mute: async () => {
      camera.isMuted = true
    },
    unmute: async () => {
      camera.isMuted = false
    },
  }
  // The smaller size comes first, and the full one names no scale, which counts as 1. An
  // assumption that the first entry is the largest would therefore fail the quality test.
  const encodings: RTCRtpEncodingParameters[] = [{ scaleResolutionDownBy: 1.5 }, { active: true }]
  const mediaStreamTrack = { readyState: 'live', applyConstraints: vi.fn(async () => {}) }
  // The same array is returned each time, so changes that setShareQuality makes in place are
  // visible to the test.
  const sender = { getParameters: () => ({ encodings }), setParameters: async () => {} }
  const published: Record<string, unknown> = { camera, screen_share: { track: { mediaStreamTrack, sender } } }
  const reportState = vi.fn()
  const engine = {
    room: { localParticipant: { getTrackPublication: (source: string) => published[source] } } as unknown as Room,
    connection: { grants: { canVideo: true, canStream: false } },
    reportState,
  } as unknown as VoiceEngine
  return { engine, video: new OwnVideo(engine), camera, encodings, mediaStreamTrack, reportState }
}

const session = () => useVoiceSessionStore.getState()
const show = (status: VoiceSession['status']) =>
  useVoiceSessionStore.setState({ status, cameraOn: true, sharing: true })

afterEach(resetVoiceSession)

test('a camera can be switched off while the connection is lost, but not on', async () => {
  const { video, camera, reportState } = setUp()
  show('reconnecting')
  await video.setCamera(false)
  expect([camera.isMuted, session().cameraOn]).toEqual([true, false])
  // Only cameraOn changes, from true to false; the fake share is still published, so sharing stays
  // true. That one change makes one report.
  expect(reportState).toHaveBeenCalledOnce()
  await video.setCamera(true)
  expect(camera.isMuted).toBe(true)
})

test('a camera that cannot be switched off does not count as off, and sharing needs the permission', async () => {
  const notices: VoiceNotice[] = []
  const stop = subscribeVoiceNotices((notice) => notices.push(notice))
  const { video, camera } = setUp()
  show('connected')
  // The rejected call leaves isMuted false, so the state read back from the room is still on.
  camera.mute = () => Promise.reject(new Error('lost'))
  await video.setCamera(false)
  expect(session().cameraOn).toBe(true)
  await video.setScreenShare(true)
  expect(notices).toEqual([{ kind: 'camera-unavailable' }, { kind: 'no-permission', reason: 'stream' }])
  stop()
})

test('a camera that is still being published ends with the room, and is not reported as missing', async () => {
  const notices: VoiceNotice[] = []
  const stop = subscribeVoiceNotices((notice) => notices.push(notice))
  const { video, engine } = setUp()
  show('connected')
  const capture = Object.assign(new FakeCapture(), { kind: 'video' })
  const getUserMedia = async () => ({ getTracks: () => [capture], getVideoTracks: () => [capture] })
  vi.stubGlobal('navigator', { userAgent: '', mediaDevices: { getUserMedia, enumerateDevices: async () => [] } })
  let lose = (_: Error) => {}
  const publishTrack = vi.fn(() => new Promise((_, reject) => (lose = reject)))
  const localParticipant = { getTrackPublication: () => {}, publishTrack, unpublishTrack: async () => {} }
  // This room lists no camera, so setCamera has to open and publish one instead of unmuting it.
  Object.assign(engine, { room: { localParticipant } })
  const switching = video.setCamera(true)
  // The camera is opened over several asynchronous steps. An earlier reset would find no track
  // underway to stop.
  await vi.waitFor(() => expect(publishTrack).toHaveBeenCalled())
  expect(capture.readyState).toBe('live')
  video.reset()
  expect(capture.readyState).toBe('ended')
  // The status has to change before the rejection, since a failure during a connected session does
  // emit a notice.
  show('reconnecting')
  lose(new Error('not connected'))
  await switching
  expect(notices).toEqual([])
  vi.unstubAllGlobals()
  stop()
})

test.each(['720p', 'source'] as const)('a share at %s begins with the chosen frame rate', async (resolution) => {
  const { video, engine } = setUp()
  show('connected')
  // With the share from setUp still listed, setScreenShare would return before it asks for a
  // capture.
  Object.assign(engine, { room: { localParticipant: { getTrackPublication: () => {} } } })
  engine.connection!.grants.canStream = true
  const getDisplayMedia = vi.fn(async (_: DisplayMediaStreamOptions) => {
    throw new DOMException('', 'NotAllowedError')
  })
  vi.stubGlobal('navigator', { userAgent: '', mediaDevices: { getDisplayMedia } })
  await video.setScreenShare(true, { resolution, fps: 15 })
  expect(getDisplayMedia.mock.calls[0]?.[0].video).toMatchObject({ frameRate: 15 })
  vi.unstubAllGlobals()
})

test('another quality is applied to the capture and both sizes of a running share, and to no ended one', async () => {
  const { video, encodings, mediaStreamTrack } = setUp()
  expect(await video.setShareQuality('720p', 15)).toBe(true)
  // The entry with scale 1.5 gets the low layer's limits, the unscaled one the full encoding of
  // 720p at 15 frames.
  expect(encodings).toMatchObject([
    { maxBitrate: 400_000, maxFramerate: 15 },
    { maxBitrate: 1_500_000, maxFramerate: 15 },
  ])
  expect(mediaStreamTrack.applyConstraints).toHaveBeenCalledWith({
    frameRate: { max: 15 },
    width: { max: 1280 },
    height: { max: 720 },
  })
  expect(session().shareQuality).toEqual({ resolution: '720p', fps: 15 })
  mediaStreamTrack.readyState = 'ended'
  expect(await video.setShareQuality('1080p', 30)).toBe(false)
})
