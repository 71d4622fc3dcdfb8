/*
 * Shows one voice panel with working switches and, below it, a row of fixed states such as
 * connecting, failed and a poor connection.
 */
import { VoiceConnected, type VoiceConnectedProps } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { stageLabel } from '../sample/stageLabel'

const PLACE = { room: 'Oyun Odası', community: 'Pixel World' }

/**
 * Each entry names only what differs; room and community come from PLACE, and the rest is left to
 * the component's defaults. The list never changes order, so the index is good enough as a key.
 */
const STATES: Partial<VoiceConnectedProps>[] = [
  { state: 'connecting' },
  { ping: 182, quality: 'poor' },
  { state: 'failed', onRetry: doNothing },
  { ping: 312, quality: 'fair', warning: 'Yüksek ping', activityHint: 'Yakında' },
  { state: 'connecting', cameraDisabled: true, shareDisabled: true, activityHint: 'Yakında' },
]

export function VoiceConnectedStory() {
  const [sharing, setSharing] = useState(true)
  const [cameraOn, setCameraOn] = useState(false)
  // This switch takes the new value from the component, while sharing and camera ignore any
  // argument and flip the value kept here.
  const [noiseSuppression, setNoiseSuppression] = useState(true)
  return (
    <div className="story-sidebar story-list" style={{ width: 264 }}>
      <VoiceConnected
        {...PLACE}
        ping={28}
        sharing={sharing}
        onToggleShare={() => setSharing(!sharing)}
        cameraOn={cameraOn}
        onToggleCamera={() => setCameraOn(!cameraOn)}
        noiseSuppression={noiseSuppression}
        onToggleNoise={setNoiseSuppression}
        onActivity={doNothing}
        onDisconnect={doNothing}
        onOpenRoom={doNothing}
      />
      {stageLabel('Durumlar')}
      {STATES.map((state, index) => (
        <VoiceConnected key={index} {...PLACE} {...state} />
      ))}
    </div>
  )
}
