/*
 * Takes the step from the address, renders it between a progress header and a backdrop, and moves
 * through the list of steps by changing the address. Each move also tells the server which step
 * comes next, without waiting for the answer. Skipping and finishing share one function, which
 * waits a short while for the save and then goes home. A ref follows the step on screen, so that
 * this late move can be dropped if the person has gone elsewhere.
 */
import { darkTheme } from '@kelva/tokens/themes'
import { Button, useTheme, Wordmark } from '@kelva/ui'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate, useNavigate, useParams } from 'react-router'
import { AuthBackdrop } from '../AuthBackdrop'
import { saveOnboardingStep } from './api'
import { CommunitiesStep } from './CommunitiesStep'
import { DoneStep, WelcomeStep } from './EdgeSteps'
import { FriendsStep } from './FriendsStep'
import { InterestsStep } from './InterestsStep'
import { NotificationsStep } from './NotificationsStep'
import { ProfileStep } from './ProfileStep'
import { ONBOARDING_STEPS, type OnboardingStep } from './steps'
import { VoiceTestStep } from './VoiceTestStep'
import './onboarding.css'

/** The server's note of the end is not worth a longer wait. */
const LONGEST_FAREWELL_MS = 3000

/** Leads a new person through their first steps. The present step is in the address, so the browser can go back. */
export function OnboardingPage() {
  const navigate = useNavigate()
  // The part of the address after the route's own path. It is an empty string without a step, so
  // this needs || where ?? would let the empty string through.
  const path = useParams()['*'] || 'welcome'
  const { resolved: theme } = useTheme()
  // Undefined for a name that is not in the list, which leads to the redirect below.
  const step = ONBOARDING_STEPS.find((name) => name === path)
  /** The step on which the person asked to leave. */
  const [finishedOn, setFinishedOn] = useState<OnboardingStep>()
  // A ref and not state, because finish reads it after its wait, when the step it closed over may
  // be out of date. The cleanup empties it, so after unmounting it matches no step.
  const shownStep = useRef<OnboardingStep>(undefined)
  useEffect(() => {
    shownStep.current = step
    return () => {
      shownStep.current = undefined
    }
  }, [step])
  // Must stay below the hooks, which React needs to run in the same order on every render.
  // Replacing the entry keeps the bad address out of the history, so going back does not land on
  // it again.
  if (!step) return <Navigate to="/onboarding/welcome" replace />

  const position = ONBOARDING_STEPS.indexOf(step)
  // Builds a handler for a move by that many steps. Before the first step or after the last there
  // is no target: at position 0 a distance of -1 reads index -1, gets undefined and does nothing.
  const goBy = (distance: number) => () => {
    const target = ONBOARDING_STEPS[position + distance]
    if (!target) return
    // Not awaited, so a slow server does not hold up the move.
    void saveOnboardingStep(target)
    void navigate(`/onboarding/${target}`)
    window.scrollTo(0, 0)
  }
  const onNext = goBy(1)
  const onBack = goBy(-1)

  // Goes home when the save is done or after 3000 ms, whichever comes first. The step in this
  // closure is the one on which the button was pressed, and that is what the ref is compared with.
  async function finish() {
    setFinishedOn(step)
    await Promise.race([
      saveOnboardingStep('done', { completedAt: new Date().toISOString() }),
      new Promise((resolve) => setTimeout(resolve, LONGEST_FAREWELL_MS)),
    ])
    // Somebody who has opened another step meanwhile has changed their mind.
    if (shownStep.current === step) void navigate('/home', { replace: true })
  }
  // Compared with the present step, so the buttons stop showing the wait as soon as another step
  // is opened.
  const finishing = finishedOn === step

  // Functions, so that only the step on screen creates its element. The record type makes the
  // compiler ask for an entry whenever a step is added. The key on main below mounts each step
  // anew.
  const content: Record<OnboardingStep, () => ReactNode> = {
    welcome: () => <WelcomeStep onNext={onNext} />,
    profile: () => <ProfileStep onNext={onNext} onBack={onBack} />,
    interests: () => <InterestsStep onNext={onNext} onBack={onBack} />,
    friends: () => <FriendsStep onNext={onNext} onBack={onBack} />,
    communities: () => <CommunitiesStep onNext={onNext} onBack={onBack} />,
    voice: () => <VoiceTestStep onNext={onNext} onBack={onBack} />,
    notifications: () => <NotificationsStep onNext={onNext} onBack={onBack} />,
    done: () => <DoneStep busy={finishing} onFinish={finish} />,
  }

  return (
    <div className="onb qv-root" data-theme={darkTheme(theme)}>
      <AuthBackdrop />
      <Header position={position} onSkip={step === 'done' ? undefined : finish} busy={finishing} />
      <main key={step} className="onb-main" data-theme={theme}>
        {content[step]()}
      </main>
    </div>
  )
}

/**
 * Without onSkip there is no skip button, which is the case on the last step.
 */
function Header({ position, onSkip, busy }: { position: number; onSkip?: () => void; busy: boolean }) {
  const { t } = useTranslation('onboarding')
  const total = ONBOARDING_STEPS.length
  // Positions start at 0 but people count from 1: at position 2 the label says 3, and the marks 0,
  // 1 and 2 are lit.
  const current = position + 1
  return (
    <header className="onb-top">
      <Wordmark height={20} surface="dark" />
      <div
        className="onb-progress"
        role="progressbar"
        aria-valuemin={1}
        aria-valuemax={total}
        aria-valuenow={current}
        aria-label={t('progress', { current, total })}
      >
        {ONBOARDING_STEPS.map((name, index) => (
          <span key={name} className={index <= position ? 'is-lit' : undefined} />
        ))}
      </div>
      <div className="onb-skip">
        {onSkip && (
          <Button variant="ghost" size="sm" loading={busy} onClick={onSkip}>
            {t('skipAll')}
          </Button>
        )}
      </div>
    </header>
  )
}
