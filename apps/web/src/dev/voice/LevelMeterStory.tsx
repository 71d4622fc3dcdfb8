/*
 * Shows three level meters: two follow one changeable level against different thresholds, and the
 * third stays silent.
 */
import { Button, LevelMeter } from '@kelva/ui'
import { useState } from 'react'
import { stageLabel } from '../sample/stageLabel'

const AUTOMATIC_DB = -50
/**
 * The label above the second meter repeats this number as text, so change both.
 */
const MANUAL_DB = -55
const SILENCE_DB = -92

/**
 * Passed to setDb as an updater: the level goes from -38 to -70, then alternates between -20 and
 * -70. Thus both meters are open at -38 and -20, and closed at -70.
 */
const otherLevel = (db: number) => (db > -40 ? -70 : -20)

export function LevelMeterStory() {
  const [db, setDb] = useState(-38)
  return (
    <div className="qv-stage col stretch" style={{ width: 360 }}>
      {stageLabel('Otomatik hassasiyet (konuşuyor)')}
      <LevelMeter db={db} open={db > AUTOMATIC_DB} />
      {stageLabel('Elle eşik: −55 dB')}
      <LevelMeter db={db} threshold={MANUAL_DB} open={db > MANUAL_DB} />
      {stageLabel('Sessiz')}
      <LevelMeter db={SILENCE_DB} threshold={MANUAL_DB} />
      <Button size="sm" variant="secondary" onClick={() => setDb(otherLevel)}>
        Seviyeyi değiştir
      </Button>
    </div>
  )
}
