import { useState } from 'react'
import { lazyComponent } from '../../../core/frame/lazyCode'
import { useVoiceSessionStore } from '../../../core/voice/session'

const RecordingNoticeDialog = lazyComponent(
  () => import('../recordings/RecordingNoticeDialog').then((module) => module.RecordingNoticeDialog),
  ['recordings'],
)
const RecordingToasts = lazyComponent(
  () => import('../recordings/RecordingToasts').then((module) => module.RecordingToasts),
  ['recordings'],
)

/** The code for recordings is loaded with the first room that may be recorded. */
export function RecordingNoticeHost() {
  const isAsked = useVoiceSessionStore((session) => session.recordingNotice !== null)
  const isInRoom = useVoiceSessionStore(({ status, communityId }) => status !== 'idle' && communityId !== null)
  // After its first use the dialog stays mounted, so that it can fade out.
  const [hasAsked, setHasAsked] = useState(isAsked)
  if (isAsked && !hasAsked) setHasAsked(true)
  return (
    <>
      {hasAsked && <RecordingNoticeDialog />}
      {isInRoom && <RecordingToasts />}
    </>
  )
}
