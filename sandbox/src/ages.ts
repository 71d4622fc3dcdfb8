import { ageInYears } from '@kelva/contract/validators'
import type { Account } from './state'

export const ADULT_AGE = 18

/** Null for people without a date of birth. */
export const isMinor = ({ birthDate }: Pick<Account, 'birthDate'>, now: number): boolean | null =>
  birthDate && ageInYears(birthDate.year, birthDate.month, new Date(now)) < ADULT_AGE

export const isAdult = (account: Pick<Account, 'birthDate'>, now: number): boolean => isMinor(account, now) === false
