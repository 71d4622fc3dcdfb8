/*
 * Collects an identity number, a name, a birth year and an explicit consent, and hands them to
 * checkAge. Input is filtered while typing, completeness and consent unlock the submit button, and
 * the validity of the number is tested only on submit, before a request is made. That local test
 * and a refused request set the same error string, which appears under one of two inputs. The
 * answer goes to onVerified, and closing is left to the parent.
 */
import { isValidIdentityNumber } from '@kelva/contract/identity'
import { Checkbox, Input, type InputProps } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CONTACT_EMAIL } from '../../../core/host/config'
import { siteLink } from '../../../core/host/siteLinks'
import { apiErrorText } from '../../../core/server/errorTexts'
import { useLanguage } from '../../../core/texts/i18n'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { type AgeCheckStatus, checkAge } from './api'
import { ageCheckErrorKey } from './identityErrors'

const IDENTITY_NUMBER_LENGTH = 11
const YEAR_LENGTH = 4

const EMPTY = { tcNo: '', firstName: '', lastName: '', birthYear: '' }
type Details = typeof EMPTY

/**
 * Removes other characters before cutting, so separators do not use up the length: '1000000014-7'
 * with length 11 gives '10000000147'.
 */
const digits = (text: string, length: number) => text.replace(/\D/g, '').slice(0, length)

interface AgeCheckDialogProps {
  onVerified: (status: AgeCheckStatus) => void
  onClose: () => void
}

/** Asks for the details that the population register needs, and for the consent to query it. */
export function AgeCheckDialog({ onVerified, onClose }: AgeCheckDialogProps) {
  const { t } = useTranslation('settings')
  const [details, setDetails] = useState(EMPTY)
  const [consents, setConsents] = useState(false)
  // Refusals that ageCheckErrorKey recognises get a text of this dialog; other failures get the
  // general API text.
  const { isSending, error, setError, submit } = useSubmission((failure) => {
    const key = ageCheckErrorKey(failure)
    return key ? t(key) : apiErrorText(failure)
  })
  const { tcNo, firstName, lastName, birthYear } = details
  // The error is translated text, not a code, so its field is found by comparing it with the same
  // translation. Any other error is shown under the birth year.
  const isNumberWrong = error === t('account.age.errors.tcNo')
  const isComplete =
    tcNo.length === IDENTITY_NUMBER_LENGTH &&
    firstName.trim() !== '' &&
    lastName.trim() !== '' &&
    birthYear.length === YEAR_LENGTH

  // Builds the props that the four inputs share. The text passes through take before it is stored,
  // so the state holds only digits for the number and the year.
  const field = (name: keyof Details, take = (text: string) => text): InputProps => ({
    label: t(`account.age.${name}`),
    value: details[name],
    autoComplete: 'off',
    spellCheck: false,
    onChange: (event) => setDetails({ ...details, [name]: take(event.target.value) }),
  })

  // The button is enabled only with a birth year of four digits, so Number gives an integer such
  // as 1996. The details hold no consent; checkAge adds it to the request, which is why the
  // checkbox must gate the submission.
  function check() {
    if (!isValidIdentityNumber(tcNo)) return setError(t('account.age.errors.tcNo'))
    void submit(async () => onVerified(await checkAge({ ...details, birthYear: Number(birthYear) })))
  }

  return (
    <FormDialog
      title={t('account.age.title')}
      submitLabel={t('account.age.submit')}
      canSubmit={isComplete && consents}
      isSending={isSending}
      onSubmit={check}
      onClose={onClose}
    >
      <p className="account-step">{t('account.age.lead')}</p>
      <Input
        {...field('tcNo', (text) => digits(text, IDENTITY_NUMBER_LENGTH))}
        autoFocus
        inputMode="numeric"
        error={isNumberWrong && error}
      />
      <div className="account-pair">
        <Input {...field('firstName')} />
        <Input {...field('lastName')} />
      </div>
      <Input
        {...field('birthYear', (text) => digits(text, YEAR_LENGTH))}
        inputMode="numeric"
        error={!isNumberWrong && error}
      />
      <Consent given={consents} onChange={setConsents} />
    </FormDialog>
  )
}

/** A click anywhere in the text toggles its checkbox, except on the link. */
function Consent({ given, onChange }: { given: boolean; onChange: (given: boolean) => void }) {
  const { t } = useTranslation('settings')
  const language = useLanguage()
  return (
    <div className="account-consent">
      <Checkbox label={t('account.age.consentLabel')} checked={given} onCheckedChange={onChange} />
      <p onClick={(event) => !(event.target instanceof HTMLAnchorElement) && onChange(!given)}>
        {t('account.age.consent')} {t('account.age.consentMore', { email: CONTACT_EMAIL })}
        <a className="qv-link" href={siteLink('kvkk', language)} target="_blank" rel="noopener noreferrer">
          {t('account.age.consentLink')}
        </a>
        {t('account.age.consentAfter')}
      </p>
    </div>
  )
}
