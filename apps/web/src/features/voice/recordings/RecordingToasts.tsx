/*
 * Compares the recording of the user's present room with the one seen before and shows a toast
 * when it has changed. It renders nothing and only needs to stay mounted. Changing rooms is told
 * apart from a change within a room, so that leaving a recorded room is not reported as the end of
 * its recording.
 */
import type { LiveRecording, Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useEffect, useRef } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { isRecordingAcknowledged, useVoiceSessionStore } from '../../../core/voice/session'
import { recordingStarted, recordingStopped } from './recordingToasts'

interface Seen {
  channelId: Snowflake | null
  recording: LiveRecording | undefined
}

/** Shows the people in a room when a recording begins or ends there. */
export function RecordingToasts() {
  const { t } = useI18nNamespace('recordings')
  const { toast } = useToast()
  const userId = useGatewayStore((state) => state.me?.id)
  const channelId = useVoiceSessionStore((session) => session.channelId)
  const recording = useGatewayStore((state) => (channelId ? state.recordings[channelId] : undefined))
  // A ref, because remembering the last state must not cause another render.
  const seen = useRef<Seen>({ channelId: null, recording: undefined })

  useEffect(() => {
    const before = seen.current
    // Stored before the early return, so that the next run compares with this state even if
    // nothing is shown now.
    seen.current = { channelId, recording }
    // Comparing ids means that a recording going from `starting` to `recording` is not announced
    // twice.
    if (!channelId || before.recording?.id === recording?.id) return
    const isSameRoom = before.channelId === channelId
    if (!recording) {
      if (isSameRoom && before.recording) toast(recordingStopped(t, before.recording, userId))
    } else if (isSameRoom || !isRecordingAcknowledged(recording.id)) {
      // People who joined have just read the notice before; people who were moved here have not.
      toast(recordingStarted(t, recording, userId))
    }
  }, [channelId, recording, userId, t, toast])
  return null
}
