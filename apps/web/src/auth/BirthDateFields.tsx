/*
 * Lets somebody choose a month and a year of birth from two lists, without keeping any state of
 * its own. The caller holds the draft, and each choice hands back a whole new one in which the
 * other half is unchanged. One line below the lists shows either the help text or the error, and
 * both lists refer to it when there is an error.
 */
import { MINIMUM_AGE } from '@kelva/contract/validators'
import { Icon, joinClassNames } from '@kelva/ui'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { useBirthChoices } from './birthChoices'
import type { BirthDateDraft } from './birthDate'
import './birthDate.css'
import '@kelva/ui/components/Field/Field.css'

interface BirthDateFieldsProps {
  /**
   * Holds both parts as the strings of the chosen options, with an empty string for a part not
   * chosen yet.
   */
  value: BirthDateDraft
  onChange: (draft: BirthDateDraft) => void
  error?: string
  /**
   * Can raise the age named in the help text but not lower it, since the larger of this and
   * `MINIMUM_AGE` is shown. It affects the text alone and checks nothing.
   */
  minAge?: number
}

/** Month and year of birth; nothing more is ever asked. */
export function BirthDateFields({ value, onChange, error, minAge = MINIMUM_AGE }: BirthDateFieldsProps) {
  const { t } = useTranslation('auth')
  const { months, years } = useBirthChoices()
  // Ties the help line to the fieldset at all times, and to the lists themselves while an error
  // stands.
  const helpId = useId()
  // An error marks both lists, as it is not known here which of them caused it.
  const shared = { error: Boolean(error), describedBy: helpId }
  return (
    <fieldset className={joinClassNames('qv-field birth-date', error && 'is-error')} aria-describedby={helpId}>
      <legend className="qv-field-label">{t('register.birth')}</legend>
      <div className="birth-date-row">
        <BirthSelect
          {...shared}
          label={t('register.month')}
          autoComplete="bday-month"
          value={value.month}
          onChange={(month) => onChange({ ...value, month })}
          options={months}
        />
        <BirthSelect
          {...shared}
          label={t('register.year')}
          autoComplete="bday-year"
          value={value.year}
          onChange={(year) => onChange({ ...value, year })}
          options={years}
        />
      </div>
      <div id={helpId} className="qv-field-help" role={error ? 'alert' : undefined}>
        {error || t('register.birthHelp', { age: Math.max(MINIMUM_AGE, minAge) })}
      </div>
    </fieldset>
  )
}

interface BirthSelectProps {
  label: string
  autoComplete: string
  value: string
  onChange: (value: string) => void
  /**
   * The first of each pair is the value handed to `onChange`, the second the text shown.
   */
  options: [value: string, label: string][]
  error: boolean
  describedBy: string
}

function BirthSelect({ label, autoComplete, value, onChange, options, error, describedBy }: BirthSelectProps) {
  // Each list needs an id of its own, or both labels would point to the same one.
  const id = useId()
  return (
    <div className={joinClassNames('qv-input c-select', error && 'is-error', value === '' && 'is-unchosen')}>
      <label className="qv-sr" htmlFor={id}>
        {label}
      </label>
      <select
        id={id}
        autoComplete={autoComplete}
        aria-invalid={error || undefined}
        aria-describedby={error ? describedBy : undefined}
        value={value}
        onChange={(event) => onChange(event.target.value)}
      >
        <option value="">{label}</option>
        {options.map(([key, text]) => (
          <option key={key} value={key}>
            {text}
          </option>
        ))}
      </select>
      <Icon name="chevron-down" size={16} />
    </div>
  )
}
