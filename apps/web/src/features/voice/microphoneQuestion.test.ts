import { expect, test, vi } from 'vitest'
import * as nativeBridge from '../../core/host/nativeBridge'
import { subscribeVoiceNotices } from '../../core/voice/notices'
import { useVoiceSelfStore } from '../../core/voice/self'
import { checkIosMicrophone } from './microphoneQuestion'

test.each([
  ['granted', 'granted', false, false, []],
  ['prompt', 'granted', false, false, []],
  ['prompt', 'denied', false, true, ['mic-denied']],
  // A user who is muted anyway needs no notice.
  ['denied', 'denied', true, true, []],
  // An older app does not know the permission; the page asks itself, and finds no microphone here.
  ['unknown', 'unknown', false, true, ['mic-unavailable']],
] as const)('an iPhone whose microphone is %s, then %s', async (before, answer, wasOff, isOff, expected) => {
  vi.spyOn(nativeBridge, 'nativeMicPermission').mockResolvedValue(before)
  vi.spyOn(nativeBridge, 'requestNativeMicPermission').mockResolvedValue(answer)
  useVoiceSelfStore.setState({ micOff: wasOff })
  const notices: string[] = []
  const stop = subscribeVoiceNotices(({ kind }) => notices.push(kind))
  await checkIosMicrophone()
  stop()
  expect([useVoiceSelfStore.getState().micOff, notices]).toEqual([isOff, expected])
})
