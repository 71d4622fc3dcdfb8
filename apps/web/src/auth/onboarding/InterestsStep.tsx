/*
 * Lets the person pick up to five interests and saves them before the next step opens. The choice
 * is stored with the onboarding progress first, and the same tags then go to the profile if there
 * are any.
 */
import { Chip } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useIsShown } from '../../core/hooks/useIsShown'
import { useOneAtATime } from '../../core/hooks/useOneAtATime'
import { INTEREST_TAGS, interestName } from '../../core/people/interests'
import { saveOnboardingStep, saveProfile } from './api'
import { OnboardingNav, StepFrame } from './StepFrame'
import type { StepProps } from './steps'

const MAX_INTERESTS = 5

export function InterestsStep({ onNext, onBack }: StepProps) {
  const { t } = useTranslation(['onboarding', 'social'])
  const [chosen, setChosen] = useState<string[]>([])
  const { isBusy, run } = useOneAtATime()
  const isShown = useIsShown()

  // A chosen tag can always be taken away. A new one is added only below the limit, so with five
  // chosen a sixth changes nothing.
  function toggle(tag: string) {
    if (chosen.includes(tag)) setChosen(chosen.filter((other) => other !== tag))
    else if (chosen.length < MAX_INTERESTS) setChosen([...chosen, tag])
  }

  async function save() {
    // Names the step that comes next, not this one. An empty choice is saved too. If this save
    // rejects, the lines below do not run and the person stays here.
    await saveOnboardingStep('friends', { interests: chosen })
    if (chosen.length > 0) {
      // The suggestions work without it, and the profile can be changed at any time.
      await saveProfile({ tags: chosen }).catch(() => {})
    }
    // The person may have gone back while the saves were running; moving on then would pull them
    // away from where they went.
    if (isShown()) onNext()
  }

  return (
    <StepFrame title={t('interests.title')} body={t('interests.body')}>
      <div className="onb-interests">
        {INTEREST_TAGS.map((tag) => {
          // With five chosen, only the unchosen chips are disabled, so one can still be swapped
          // for another.
          const selected = chosen.includes(tag)
          return (
            <Chip
              key={tag}
              selected={selected}
              disabled={!selected && chosen.length === MAX_INTERESTS}
              onClick={() => toggle(tag)}
            >
              {interestName(tag, t)}
            </Chip>
          )
        })}
      </div>
      <OnboardingNav onBack={onBack} onNext={() => run(save)} busy={isBusy} />
    </StepFrame>
  )
}
