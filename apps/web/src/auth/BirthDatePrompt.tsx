import type { User } from '@kelva/contract/records'
import { Button, Modal, useToast } from '@kelva/ui'
import { type FormEvent, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../core/account/session'
import { ApiError } from '../core/server/api'
import { apiErrorText } from '../core/server/errorTexts'
import { whenNobodyTypes } from '../shell/parts/whenNobodyTypes'
import { saveBirthDate } from './api'
import { BirthDateFields } from './BirthDateFields'
import { EMPTY_BIRTH_DATE, toBirthDate, useBirthDateValidator, useUnderageErrorText } from './birthDate'

const FORM_ID = 'birth-date-prompt'

export function BirthDatePrompt({ onLater }: { onLater: () => void }) {
  const { t } = useTranslation('auth')
  const { toast } = useToast()
  const [isOpen, setIsOpen] = useState(false)
  const [birth, setBirth] = useState(EMPTY_BIRTH_DATE)
  const [error, setError] = useState<string>()
  const [saving, setSaving] = useState(false)
  const birthProblem = useBirthDateValidator({ allowUnderage: true })
  const underageText = useUnderageErrorText()

  useEffect(() => whenNobodyTypes(() => setIsOpen(true)), [])

  function keep(user: User) {
    useSessionStore.getState().setMe(user)
    // For an account that is now blocked, the page says what there is to say.
    if (!user.ageBlock) toast({ tone: 'success', title: t('birthPrompt.saved') })
  }

  async function submit(event: FormEvent) {
    event.preventDefault()
    const problem = birthProblem(birth)
    setError(problem)
    if (problem) return
    setSaving(true)
    try {
      keep(await saveBirthDate(toBirthDate(birth)))
    } catch (failure) {
      const { me } = useSessionStore.getState()
      // Answered already, perhaps on another device.
      if (me && failure instanceof ApiError && failure.code === 'CONFLICT') keep({ ...me, birthDateMissing: false })
      else setError(underageText(failure) ?? apiErrorText(failure))
    } finally {
      setSaving(false)
    }
  }

  return (
    <Modal
      open={isOpen}
      unasked
      size="sm"
      dismissable={!saving}
      onOpenChange={(open) => !open && onLater()}
      title={t('birthPrompt.title')}
      description={t('birthPrompt.body')}
      footer={
        <>
          <Button variant="ghost" disabled={saving} onClick={onLater}>
            {t('birthPrompt.later')}
          </Button>
          <Button type="submit" form={FORM_ID} loading={saving}>
            {t('birthPrompt.save')}
          </Button>
        </>
      }
    >
      <form id={FORM_ID} className="birth-prompt" noValidate onSubmit={submit}>
        <BirthDateFields
          value={birth}
          onChange={(draft) => {
            setBirth(draft)
            setError(undefined)
          }}
          error={error}
        />
        <p className="birth-prompt-note">{t('birthPrompt.restricted')}</p>
      </form>
    </Modal>
  )
}
