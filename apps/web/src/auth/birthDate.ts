import { type BirthDateProblem, checkBirthDate, MINIMUM_AGE } from '@kelva/contract/validators'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { ApiError } from '../core/server/api'

/** The values of the two pickers; an empty text is not chosen yet. */
export interface BirthDateDraft {
  month: string
  year: string
}

export const EMPTY_BIRTH_DATE: BirthDateDraft = { month: '', year: '' }

const BIRTH_ERROR_KEYS = {
  required: 'register.birthRequired',
  invalid: 'register.birthInvalid',
  underage: 'register.underage',
} as const satisfies Record<BirthDateProblem, string>

const numberOf = (text: string) => (text === '' ? undefined : Number(text))

export const toBirthDate = ({ year, month }: BirthDateDraft) => ({ year: numberOf(year), month: numberOf(month) })

interface BirthDateRules {
  /** For accounts that exist already: there the server decides what becomes of them. */
  allowUnderage?: boolean
  minAge?: number
}

/** Returns the function that says what is wrong with a draft, or nothing. */
export function useBirthDateValidator({ allowUnderage = false, minAge = MINIMUM_AGE }: BirthDateRules) {
  const { t } = useTranslation('auth')
  return useCallback(
    (draft: BirthDateDraft): string | undefined => {
      const problem = checkBirthDate(toBirthDate(draft), new Date(), minAge)
      if (!problem || (allowUnderage && problem === 'underage')) return undefined
      return t(BIRTH_ERROR_KEYS[problem], { age: Math.max(MINIMUM_AGE, minAge) })
    },
    [t, allowUnderage, minAge],
  )
}

/** Returns the function that turns the refusal of a too young person into a text, and any other error into nothing. */
export function useUnderageErrorText() {
  const { t } = useTranslation('auth')
  return useCallback(
    (error: unknown): string | undefined => {
      if (!(error instanceof ApiError) || error.code !== 'UNDERAGE') return undefined
      const age = error.details?.minAge
      return t('register.underage', { age: typeof age === 'number' ? age : MINIMUM_AGE })
    },
    [t],
  )
}
