/*
 * Edits a Turkish and an English text as one value. Each change passes on the complete pair, with
 * the other language copied: typing Hi over the English text of tr Selam, en H gives tr Selam, en
 * Hi.
 */
import type { BothLanguages } from '@kelva/contract/staff/settings'
import { Input, TextArea } from '@kelva/ui'
import { useStaffI18n } from '../kit'
import '../kit/staffGrids.css'

/**
 * Sets the order on the screen. Each entry is also a field of the value and the ending of a
 * translation key and a test id, so it cannot be renamed alone.
 */
const LANGUAGES = ['tr', 'en'] as const

interface BilingualFieldProps {
  label: string
  value: BothLanguages
  onChange: (value: BothLanguages) => void
  /** The maximum length of each text. */
  max: number
  /** The number of lines; 1 means an ordinary field. */
  rows?: number
  /**
   * Takes effect when rows is above 1; the single-line field does not receive it.
   */
  counter?: boolean
  help?: string
  testId?: string
}

/** One text in both languages, beside each other. */
export function BilingualField({ label, value, onChange, max, rows = 1, counter, help, testId }: BilingualFieldProps) {
  const { t } = useStaffI18n()
  return (
    <div className="staff-pair">
      {LANGUAGES.map((language) => {
        const field = {
          label: `${label} (${t(`market.storefront.${language}`)})`,
          help,
          value: value[language],
          maxLength: max,
          'data-testid': testId && `${testId}-${language}`,
          onChange: ({ target }: { target: { value: string } }) => onChange({ ...value, [language]: target.value }),
        }
        return rows > 1 ? (
          <TextArea key={language} {...field} rows={rows} counter={counter} />
        ) : (
          <Input key={language} {...field} />
        )
      })}
    </div>
  )
}
