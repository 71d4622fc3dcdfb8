import { useState } from 'react'
import { useSessionStore } from '../core/account/session'
import { lazyComponent } from '../core/frame/lazyCode'
import { isBirthDatePromptSnoozed, snoozeBirthDatePrompt } from './birthPromptSnooze'

const BirthDatePrompt = lazyComponent(
  () => import('./BirthDatePrompt').then((module) => module.BirthDatePrompt),
  ['auth'],
)

/** Asks people whose account is older than the question for their date of birth, at most once a day. */
export function BirthDatePromptHost() {
  const userId = useSessionStore((state) => (state.me?.birthDateMissing ? state.me.id : null))
  const [dismissedFor, setDismissedFor] = useState<string>()
  if (!userId || dismissedFor === userId || isBirthDatePromptSnoozed(userId)) return null
  return (
    <BirthDatePrompt
      unasked
      onLater={() => {
        snoozeBirthDatePrompt(userId)
        setDismissedFor(userId)
      }}
    />
  )
}
