/*
 * Shows the recorder held, locked and about to be cancelled, each frozen by fixed props; no sound
 * is recorded.
 */
import { VoiceRecorder } from '@kelva/ui'
import { doNothing } from '../sample/doNothing'
import { stageLabel } from '../sample/stageLabel'

/**
 * The levels stay between 0.2 and 0.9: index 0 gives 0.2, and index 4 gives about 0.9 because
 * sin(1.67) is nearly 1.
 */
const LEVELS = Array.from({ length: 32 }, (_, i) => 0.2 + 0.7 * Math.abs(Math.sin(i / 2.4)))

export function VoiceRecorderStory() {
  return (
    <div className="qv-stage col stretch" style={{ maxWidth: 640 }}>
      {stageLabel('Basılı tut')}
      <VoiceRecorder elapsed={12} levels={LEVELS} mode="hold" />
      {stageLabel('Kilitli (tıkla-başlat)')}
      <VoiceRecorder elapsed={174} levels={LEVELS} mode="locked" onCancel={doNothing} onSend={doNothing} />
      {stageLabel('İptale kaydırıldı')}
      <VoiceRecorder elapsed={4} levels={LEVELS.slice(0, 10)} cancelArmed />
    </div>
  )
}
