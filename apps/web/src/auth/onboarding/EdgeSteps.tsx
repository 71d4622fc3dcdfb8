/*
 * Renders the two ends of the onboarding, a greeting with the person's avatar and a closing card,
 * each with one large button in place of the usual navigation. Both leave the moving on to the
 * callback they are given.
 */
import { Avatar, Button } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../../core/account/session'
import { toPersonView } from '../../core/people/relationships'
import { StepFrame } from './StepFrame'

export function WelcomeStep({ onNext }: { onNext: () => void }) {
  const { t } = useTranslation('onboarding')
  // May be null, so the name is read with an optional chain.
  const me = useSessionStore((state) => state.me)
  return (
    <div className="onb-edge">
      <Avatar person={toPersonView(me, null)} size={96} decorative className="onb-edge-avatar" />
      <StepFrame title={t('welcome.title', { name: me?.displayName })} body={t('welcome.body')}>
        <Button size="lg" onClick={onNext}>
          {t('welcome.start')}
        </Button>
      </StepFrame>
    </div>
  )
}

/**
 * Busy belongs to the page, which sets it while the end is being saved; this step keeps no state
 * of its own.
 */
export function DoneStep({ busy, onFinish }: { busy: boolean; onFinish: () => void }) {
  const { t } = useTranslation('onboarding')
  return (
    <div className="onb-edge">
      <StepFrame title={t('done.title')} body={t('done.body')}>
        <Button size="lg" loading={busy} onClick={onFinish}>
          {t('done.go')}
        </Button>
      </StepFrame>
    </div>
  )
}
