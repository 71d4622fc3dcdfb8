import type { VoicePrefs } from '@kelva/contract/userSettings'
import { Banner, Segmented, useCoarsePointer } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../../core/account/userSettings'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { DebouncedSlider, SettingRow, SettingsBlock } from '../../../shell/settingsKit'
import { PushToTalkKeyField } from './PushToTalkKeyField'
import { SensitivityControl } from './SensitivityControl'

interface InputModeProps {
  voice: VoicePrefs
  analyser: AnalyserNode | undefined
  isMicOn: boolean
  onStartMic: () => void
}

/** When the microphone transmits: by voice activity, or while a key is held. */
export function InputMode({ voice, ...meter }: InputModeProps) {
  const { t } = useTranslation('voice')
  const save = useSaveSettings()
  const isActivityForbidden = useVoiceSessionStore(({ grants }) => grants?.voiceActivity === false)
  return (
    <SettingsBlock id="vs-mode" title={t('settings.modeTitle')}>
      <Segmented
        label={t('settings.modeTitle')}
        value={voice.mode}
        onValueChange={(mode) => void save({ voice: { mode } })}
        options={[
          { value: 'voice-activity', label: t('settings.voiceActivity') },
          { value: 'push-to-talk', label: t('settings.pushToTalk') },
        ]}
      />
      {isActivityForbidden && (
        <Banner tone="warning" icon="mic">
          {t('settings.forcedPtt')}
        </Banner>
      )}
      {isActivityForbidden || voice.mode === 'push-to-talk' ? (
        <PushToTalk voice={voice} />
      ) : (
        <SensitivityControl voice={voice} {...meter} />
      )}
    </SettingsBlock>
  )
}

function PushToTalk({ voice }: { voice: VoicePrefs }) {
  const { t } = useTranslation('voice')
  const save = useSaveSettings()
  const isTouch = useCoarsePointer()
  return (
    <>
      {!isTouch && <PushToTalkKeyField />}
      <SettingRow
        label={t('settings.pttDelay')}
        description={t('settings.pttDelayHelp')}
        control={
          <DebouncedSlider
            label={t('settings.pttDelay')}
            value={voice.pttReleaseDelayMs}
            min={0}
            max={2000}
            step={20}
            format={(ms) => `${ms} ms`}
            onCommit={(pttReleaseDelayMs) => void save({ voice: { pttReleaseDelayMs } })}
          />
        }
      />
      <Banner icon="info">{t(isTouch ? 'settings.pttTouch' : 'settings.pttWebLimit')}</Banner>
    </>
  )
}
