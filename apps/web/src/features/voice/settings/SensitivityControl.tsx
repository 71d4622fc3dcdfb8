/*
 * Switches between automatic sensitivity and a manual threshold, and mounts the threshold slider
 * only in manual mode. The slider keeps its movement in local state, so that the number and the
 * meter's mark follow at once, while the save waits until the slider has rested. A new stored
 * value or leaving the control drops the local state and the waiting save.
 */
import type { VoicePrefs } from '@kelva/contract/userSettings'
import { Button, Slider } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../../core/account/userSettings'
import { SwitchRow } from '../../../shell/settingsKit'
import { LiveLevel } from './LiveLevel'

const SAVE_DELAY_MS = 400

interface SensitivityControlProps {
  voice: VoicePrefs
  analyser: AnalyserNode | undefined
  isMicOn: boolean
  onStartMic: () => void
}

/** The level that opens the microphone: automatic, or set with the help of the meter. */
export function SensitivityControl({ voice, ...meter }: SensitivityControlProps) {
  const { t } = useTranslation('voice')
  const save = useSaveSettings()
  return (
    <>
      <SwitchRow
        label={t('settings.sensitivityAuto')}
        description={t('settings.sensitivityAutoHelp')}
        checked={voice.sensitivityAuto}
        onChange={(sensitivityAuto) => void save({ voice: { sensitivityAuto } })}
      />
      {!voice.sensitivityAuto && <Threshold stored={voice.sensitivityDb} {...meter} />}
    </>
  )
}

type ThresholdProps = Omit<SensitivityControlProps, 'voice'> & { stored: number }

function Threshold({ stored, analyser, isMicOn, onStartMic }: ThresholdProps) {
  const { t } = useTranslation('voice')
  const save = useSaveSettings()
  // null means that no movement overrides the stored value; a plain number could not express that,
  // since 0 dB is a valid threshold.
  const [moved, setMoved] = useState<number | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // Unlike a volume, an unfinished change of the threshold is not saved.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a newer stored value cancels the movement
  useEffect(
    () => () => {
      // Runs on unmount and whenever the stored value changes, so a late timer cannot overwrite a
      // newer value.
      clearTimeout(timer.current)
      setMoved(null)
    },
    [stored],
  )

  // With -50 stored and the slider moved to -42, -42 shows at once, is sent after 400 ms, and
  // stays shown until the stored value changes and moved returns to null.
  const db = moved ?? stored
  function move(next: number) {
    setMoved(next)
    // Restarting the wait on each step means that a drag sends its last value, not all those in
    // between.
    clearTimeout(timer.current)
    timer.current = setTimeout(() => void save({ voice: { sensitivityDb: next } }), SAVE_DELAY_MS)
  }
  return (
    <div className="vs-threshold">
      <LiveLevel analyser={analyser} litFrom={db} marked />
      <Slider
        label={t('settings.threshold')}
        min={-100}
        max={0}
        width="100%"
        value={db}
        format={(value) => `${value} dB`}
        onValueChange={move}
      />
      <div className="vs-actions">
        <span className="qv-t-caption qv-c-3">{t('settings.thresholdValue', { db })}</span>
        {!isMicOn && (
          <Button size="sm" variant="ghost" icon="mic" onClick={onStartMic}>
            {t('settings.meterStart')}
          </Button>
        )}
      </div>
    </div>
  )
}
