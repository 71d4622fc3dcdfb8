import { useLanguage } from '../core/texts/i18n'

type Choice = [value: string, label: string]

const MONTHS = Array.from({ length: 12 }, (_, index) => index + 1)
/** The years begin with people this old and go back this many. */
const YOUNGEST = 5
const YEARS = 100

/** The options of the two pickers for a date of birth; only month and year are ever asked. */
export function useBirthChoices(): { months: Choice[]; years: Choice[] } {
  const monthName = new Intl.DateTimeFormat(useLanguage(), { month: 'long' })
  const firstYear = new Date().getFullYear() - YOUNGEST
  return {
    months: MONTHS.map((month) => [String(month), monthName.format(new Date(2026, month - 1, 1))]),
    years: Array.from({ length: YEARS }, (_, age) => [String(firstYear - age), String(firstYear - age)]),
  }
}
