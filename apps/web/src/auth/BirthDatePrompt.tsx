/*
 * Asks a signed-in person for a missing date of birth in a dialog and saves the answer to the
 * account. The draft is checked here first, then sent, and the session store takes in the result.
 * Nothing here closes the dialog after saving: the parent has to stop rendering it once the
 * session no longer reports the date as missing.
 */
import { Button, Modal, useToast } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../core/account/session'
import { takeMe } from '../core/account/takeMe'
import { ApiError } from '../core/server/api'
import { apiErrorText } from '../core/server/errorTexts'
import { DialogForm } from '../shell/parts/DialogForm'
import { useSubmission } from '../shell/parts/useSubmission'
import { whenNobodyTypes } from '../shell/parts/whenNobodyTypes'
import { saveBirthDate } from './api'
import { BirthDateFields } from './BirthDateFields'
import { EMPTY_BIRTH_DATE, toBirthDate, useBirthDateValidator, useUnderageErrorText } from './birthDate'

/**
 * The save button sits in the dialog's footer, outside the form, and submits it through this id.
 */
const FORM_ID = 'birth-date-prompt'

interface BirthDatePromptProps {
  /** Opens by itself, so it waits until nobody types. */
  unasked?: boolean
  /**
   * Called by the “later” button and by any other way of closing the dialog; the parent must then
   * remove it, as `isOpen` stays true.
   */
  onLater: () => void
}

export function BirthDatePrompt({ unasked = false, onLater }: BirthDatePromptProps) {
  const { t } = useTranslation('auth')
  const { toast } = useToast()
  const [isOpen, setIsOpen] = useState(!unasked)
  const [birth, setBirth] = useState(EMPTY_BIRTH_DATE)
  // An age below the minimum is no input error here: the date is sent, and the server decides what
  // follows.
  const birthProblem = useBirthDateValidator({ allowUnderage: true })
  const underageText = useUnderageErrorText()
  // Failures about age get their own text first; the others fall back to the general one.
  const { isSending, error, setError, submit } = useSubmission(
    (failure) => underageText(failure) ?? apiErrorText(failure),
  )

  useEffect(() => {
    // What `whenNobodyTypes` returns goes to React as the effect's cleanup, to run when the prompt
    // goes away.
    if (unasked) return whenNobodyTypes(() => setIsOpen(true))
  }, [unasked])

  function save() {
    const problem = birthProblem(birth)
    if (problem) return setError(problem)
    void submit(async () => {
      try {
        await takeMe(() => saveBirthDate(toBirthDate(birth)))
      } catch (failure) {
        // Reads the store at the moment of failure, since the session may have changed since the
        // last render.
        const { me, setMe } = useSessionStore.getState()
        // Any other failure, or a session that has ended meanwhile, is passed on to
        // `useSubmission`, and the prompt stays.
        if (!me || !(failure instanceof ApiError && failure.code === 'CONFLICT')) throw failure
        // Answered already, perhaps on another device.
        setMe({ ...me, birthDateMissing: false })
      }
      // For an account that is now blocked, the page says what there is to say.
      if (!useSessionStore.getState().me?.ageBlock) toast({ tone: 'success', title: t('birthPrompt.saved') })
    })
  }

  return (
    <Modal
      open={isOpen}
      unasked={unasked}
      size="sm"
      dismissable={!isSending}
      onOpenChange={(open) => !open && onLater()}
      title={t('birthPrompt.title')}
      description={t('birthPrompt.body')}
      footer={
        <>
          <Button variant="ghost" disabled={isSending} onClick={onLater}>
            {t('birthPrompt.later')}
          </Button>
          <Button type="submit" form={FORM_ID} loading={isSending}>
            {t('birthPrompt.save')}
          </Button>
        </>
      }
    >
      <DialogForm id={FORM_ID} className="birth-prompt" isSending={isSending} onSubmit={save}>
        <BirthDateFields
          value={birth}
          onChange={(draft) => {
            // A changed choice also clears the error, which was about the previous one.
            setBirth(draft)
            setError(null)
          }}
          error={error ?? undefined}
        />
        <p className="birth-prompt-note">{t('birthPrompt.restricted')}</p>
      </DialogForm>
    </Modal>
  )
}
