/*
 * Asks for a month and a year of birth with a reason, then sends them as a correction. The dialog
 * owns the choice as two strings, the form in which select fields deliver it, and the fields below
 * only report changes. The numbers for the request are derived from these strings on each render.
 */
import { SelectField } from '@kelva/ui'
import { useState } from 'react'
import { useBirthChoices } from '../../../auth/birthChoices'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../kit'
import { correctBirthDate, touchedByUser } from './api'
import type { UserDialogProps } from './StaffUserActionDialog'
import './birthDate.css'

/**
 * The empty strings match the disabled first option of each select, so both fields open showing
 * their label. This object also gives the props of the fields their type.
 */
const NOTHING_CHOSEN = { month: '', year: '' }

export function BirthDateDialog({ detail: { user }, onClose }: UserDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const [date, setDate] = useState(NOTHING_CHOSEN)
  // Number('') is 0, so a half-made choice such as month '5' without a year gives month 5 and year
  // 0. canConfirm holds the button back until both are chosen.
  const dateOfBirth = { year: Number(date.year), month: Number(date.month) }
  return (
    <ReasonConfirmDialog
      title={t('users.correctBirthDateTitle', { name: user.displayName })}
      description={t('users.correctBirthDateDescription')}
      confirmLabel={t('users.correctBirthDate')}
      reasonLabel={t('users.correctBirthDateReason')}
      isOnce
      canConfirm={date.month !== '' && date.year !== ''}
      onConfirm={(reason) =>
        write(() => correctBirthDate(user.id, dateOfBirth, reason), {
          done: t('users.birthDateCorrected'),
          refresh: touchedByUser(user.id),
        })
      }
      onClose={onClose}
    >
      <BirthMonthYearFields value={date} onChange={setDate} />
    </ReasonConfirmDialog>
  )
}

interface BirthMonthYearFieldsProps {
  value: typeof NOTHING_CHOSEN
  onChange: (value: typeof NOTHING_CHOSEN) => void
}

function BirthMonthYearFields({ value, onChange }: BirthMonthYearFieldsProps) {
  const { t } = useStaffI18n()
  const { months, years } = useBirthChoices()
  // The first entry of each tuple is also the key in the value, so one handler serves both fields
  // and the spread keeps the other one's choice. "as const" keeps these names as literal types,
  // which value[name] needs.
  const fields = [
    ['month', t('users.birthMonth'), months],
    ['year', t('users.birthYear'), years],
  ] as const
  return (
    <div className="staff-birth-date">
      {fields.map(([name, label, choices]) => (
        <SelectField
          key={name}
          label={label}
          data-testid={`staff-birth-${name}`}
          value={value[name]}
          onChange={(event) => onChange({ ...value, [name]: event.target.value })}
        >
          <option value="" disabled>
            {label}
          </option>
          {choices.map(([key, text]) => (
            <option key={key} value={key}>
              {text}
            </option>
          ))}
        </SelectField>
      ))}
    </div>
  )
}
