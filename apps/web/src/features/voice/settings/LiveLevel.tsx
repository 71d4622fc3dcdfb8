import { LEVEL_FLOOR_DB, LevelMeter } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { rmsDbfs } from '../../../core/voice/devices'

const SAMPLE_MS = 60
/** The share of the distance by which the meter falls at once towards a quieter level. */
const FALL = 0.3

interface LiveLevelProps {
  /** Without one the meter does not move. */
  analyser: AnalyserNode | undefined
  /** The level from which the meter is highlighted. */
  litFrom: number
  /** Marks that level on the meter. */
  marked?: boolean
}

/** The level of the microphone. It renders alone, sixteen times a second. */
export function LiveLevel({ analyser, litFrom, marked = false }: LiveLevelProps) {
  const { t } = useTranslation('voice')
  const db = useMicLevel(analyser)
  return (
    <LevelMeter
      db={db}
      open={analyser !== undefined && db >= litFrom}
      threshold={marked ? litFrom : undefined}
      label={t('settings.meterLabel')}
    />
  )
}

function useMicLevel(analyser: AnalyserNode | undefined): number {
  const [db, setDb] = useState(LEVEL_FLOOR_DB)
  useEffect(() => {
    if (!analyser) return
    const samples = new Float32Array(analyser.fftSize)
    let shown = LEVEL_FLOOR_DB
    const timer = setInterval(() => {
      const level = rmsDbfs(analyser, samples)
      shown = level > shown ? level : shown + (level - shown) * FALL
      setDb(Math.round(shown))
    }, SAMPLE_MS)
    return () => {
      clearInterval(timer)
      setDb(LEVEL_FLOOR_DB)
    }
  }, [analyser])
  return db
}
