/*
 * Shows a StageBar whose quality, frame rate and volume are held in local state, so that each of
 * them can be changed and keeps what was chosen. The viewer count and the elapsed time are fixed
 * samples.
 */
import { StageBar } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { stageLabel } from '../sample/stageLabel'
import { SAMPLE_STREAM } from '../sample/stream'

export function StageBarStory() {
  const [quality, setQuality] = useState('1080p')
  const [fps, setFps] = useState('60')
  const [volume, setVolume] = useState(70)
  return (
    <div className="qv-stage col stretch">
      {stageLabel('Yayın çubuğu')}
      <StageBar
        {...SAMPLE_STREAM}
        viewers={5}
        elapsed="01:12:44"
        quality={quality}
        onQualityChange={setQuality}
        fps={fps}
        onFpsChange={setFps}
        volume={volume}
        onVolumeChange={setVolume}
        onPopOut={doNothing}
        onFullscreen={doNothing}
      />
    </div>
  )
}
