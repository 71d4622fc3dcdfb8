/*
 * Gives the onboarding steps their common card, with a heading, an optional text and the content,
 * and the row of buttons that moves between them.
 */
import { Button, joinClassNames } from '@kelva/ui'
import { type ReactNode, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'

interface StepFrameProps {
  title: ReactNode
  body?: ReactNode
  width?: 'narrow' | 'wide'
  children?: ReactNode
}

/** One step on its card. Its heading takes the focus, so that a screen reader says where the person has come to. */
export function StepFrame({ title, body, width = 'narrow', children }: StepFrameProps) {
  const heading = useRef<HTMLHeadingElement>(null)
  // Runs once per mount, so a new title alone does not move the focus; a new step has to mount its
  // own frame. The tabIndex of -1 below lets a script focus the heading while the Tab key passes
  // it by. The page does not jump, because scrolling is prevented.
  useEffect(() => heading.current?.focus({ preventScroll: true }), [])
  return (
    <section className={joinClassNames('onb-step', `is-${width}`)}>
      <header className="onb-step-head">
        <h1 ref={heading} tabIndex={-1} className="onb-title">
          {title}
        </h1>
        {body && <p className="onb-lead">{body}</p>}
      </header>
      {children}
    </section>
  )
}

interface OnboardingNavProps {
  /**
   * Left out where there is no way back; the button is then not rendered.
   */
  onBack?: () => void
  onNext: () => void
  busy?: boolean
}

/**
 * Only the continue button shows the wait. Going back stays possible while a save is running,
 * which is why steps check that they are still shown before moving on.
 */
export function OnboardingNav({ onBack, onNext, busy = false }: OnboardingNavProps) {
  const { t } = useTranslation('common')
  return (
    <footer className="onb-nav">
      {onBack && (
        <Button variant="ghost" icon="back" onClick={onBack}>
          {t('actions.back')}
        </Button>
      )}
      <span className="onb-nav-gap" />
      <Button loading={busy} onClick={onNext}>
        {t('actions.continue')}
      </Button>
    </footer>
  )
}
