import type { VoicePrefs } from '@kelva/contract/userSettings'
import { Banner, Button } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { SettingsBlock } from '../../../shell/settingsKit'
import { LiveLevel } from './LiveLevel'
import { canRecord, useEcho } from './useEcho'
import type { MicrophoneState } from './useMicrophone'

const AUDIBLE_DB = -50

interface MicTestProps {
  microphone: MicrophoneState
  voice: VoicePrefs
  isOn: boolean
  onToggle: (on: boolean) => void
}

/** Shows the microphone's level, and plays a recording of the user's own voice. */
export function MicTest({ microphone: { mic, error }, voice, isOn, onToggle }: MicTestProps) {
  const { t } = useTranslation('voice')
  const echo = useEcho(mic?.stream, voice)
  const hasFailedInRoom = useVoiceSessionStore(({ denoise }) => denoise === 'failed')
  const echoLabel =
    echo.phase === null
      ? t('settings.recordPlay')
      : echo.phase === 'playing'
        ? t('settings.playing')
        : t('settings.recording', { count: echo.phase })
  return (
    <SettingsBlock id="vs-test" title={t('settings.testTitle')} description={t('settings.testHelp')}>
      <LiveLevel analyser={mic?.analyser} litFrom={AUDIBLE_DB} />
      <div className="vs-actions">
        <Button icon="mic" variant={isOn ? 'secondary' : 'primary'} onClick={() => onToggle(!isOn)}>
          {t(isOn ? 'settings.testStop' : 'settings.testStart')}
        </Button>
        <Button
          icon="voice"
          variant="secondary"
          disabled={!mic || echo.phase !== null || !canRecord()}
          onClick={echo.start}
        >
          {echoLabel}
        </Button>
      </div>
      {error && (
        <Banner tone="warning" icon="mic-off">
          {t(error === 'denied' ? 'notice.micDeniedSub' : 'notice.micUnavailableSub')}
        </Banner>
      )}
      {mic?.denoiseFailed && !hasFailedInRoom && (
        <p className="vs-note qv-t-caption qv-c-3">{t('settings.enhancedNoiseFailed')}</p>
      )}
    </SettingsBlock>
  )
}
