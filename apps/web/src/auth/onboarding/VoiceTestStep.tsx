import { Banner, Button } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { OnboardingNav, StepFrame } from './StepFrame'
import type { StepProps } from './steps'
import { useMicrophoneLevel } from './useMicrophoneLevel'

export function VoiceTestStep({ onNext, onBack }: StepProps) {
  const { t } = useTranslation('onboarding')
  const { phase, level, start, stop } = useMicrophoneLevel()
  const percent = Math.round(level * 100)
  return (
    <StepFrame title={t('voice.title')} body={t('voice.body')}>
      {phase === 'unsupported' && <Banner tone="warning">{t('voice.unsupported')}</Banner>}
      {phase === 'idle' && (
        <Button variant="success" size="lg" icon="voice-channel" className="onb-ask" onClick={start}>
          {t('voice.allow')}
        </Button>
      )}
      {phase === 'denied' && (
        <Banner tone="danger" icon="mic-off">
          {t('voice.denied')}
        </Banner>
      )}
      {phase === 'live' && (
        <div
          className="onb-level"
          role="meter"
          aria-label={t('voice.level')}
          aria-valuemin={0}
          aria-valuemax={100}
          aria-valuenow={percent}
        >
          <span style={{ width: `${percent}%` }} />
        </div>
      )}
      <OnboardingNav
        onBack={onBack}
        onNext={() => {
          stop()
          onNext()
        }}
      />
    </StepFrame>
  )
}
