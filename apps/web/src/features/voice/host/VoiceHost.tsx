import { useEffect } from 'react'
import { VoiceConnectedPanel } from '../../../core/frame/shellModules'
import { StreamPreviews } from '../floating/StreamPreviews'
import { installVoiceRuntime } from '../runtime'
import { ShareSettingsHost } from '../share/ShareSettingsHost'
import { IncomingCallCard } from './IncomingCallCard'
import { MoveConfirmDialog } from './MoveConfirmDialog'
import { PrejoinDialog } from './PrejoinDialog'
import { RecordingNoticeHost } from './RecordingNoticeHost'
import { useAudioToasts } from './useAudioToasts'
import { useMissingKeyNotice } from './useMissingKeyNotice'
import { useVoiceNotices } from './useVoiceNotices'

/** The notices and questions of voice, on every page of the application. */
export function VoiceHost() {
  useEffect(installVoiceRuntime, [])
  // Loaded early, so that a join is visible right after the click.
  useEffect(VoiceConnectedPanel.preload, [])
  useVoiceNotices()
  useAudioToasts()
  useMissingKeyNotice()
  return (
    <>
      <RecordingNoticeHost />
      <PrejoinDialog />
      <MoveConfirmDialog />
      <IncomingCallCard />
      <StreamPreviews />
      <ShareSettingsHost />
    </>
  )
}
