import { act, render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { resetVoiceSession, useVoiceSessionStore, type VoiceSession } from '../../core/voice/session'
import * as runtime from './runtime'
import { TrackVideo } from './TrackVideo'

const track = (id: string) => ({ id }) as MediaStreamTrack
const change = (session: Partial<VoiceSession>) => act(() => useVoiceSessionStore.setState(session))
const camera = (cameraTrack?: MediaStreamTrack) => ({
  media: { '1': { camera: Boolean(cameraTrack), screen: false, screenAudio: false, cameraTrack } },
})

afterEach(resetVoiceSession)

test('the picture is attached while there is one, and again when its track was replaced', () => {
  const detach = vi.fn()
  const attachVideo = vi.fn(() => detach)
  const controller = { attachVideo } as unknown as ReturnType<typeof runtime.voiceControllerIfLoaded>
  vi.spyOn(runtime, 'voiceControllerIfLoaded').mockReturnValue(controller)
  const calls = () => [attachVideo.mock.calls.length, detach.mock.calls.length]

  const { unmount, container } = render(<TrackVideo userId="1" source="camera" />)
  change(camera(track('a')))
  expect(calls()).toEqual([0, 0])
  change({ status: 'connected' })
  expect(attachVideo).toHaveBeenLastCalledWith('1', 'camera', container.querySelector('video'))
  change(camera(track('b')))
  expect(calls()).toEqual([2, 1])
  change({ status: 'reconnecting' })
  expect(calls()).toEqual([2, 2])
  change({ status: 'connected' })
  unmount()
  expect(calls()).toEqual([3, 3])
})
