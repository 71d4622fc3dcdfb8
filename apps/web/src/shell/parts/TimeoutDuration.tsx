import { parseCustomDuration, TIMEOUT_PRESETS, TIMEOUT_UNITS, type TimeoutUnit } from '@kelva/contract/timeouts'
import { Input, joinClassNames, SelectField } from '@kelva/ui/index'
import type { TFunction } from 'i18next'
import { radioItemProps } from './radioItems'
import '@kelva/ui/components/Chip/Chip.css'
import './timeoutDuration.css'

const CHOICES = [...TIMEOUT_PRESETS, 'custom'] as const

export interface TimeoutDraft {
  choice: (typeof CHOICES)[number]
  amount: string
  unit: TimeoutUnit
}

export const ONE_HOUR: TimeoutDraft = { choice: 3600, amount: '2', unit: 'h' }

/** The duration in seconds; null while what was typed is none. */
export const timeoutSeconds = ({ choice, amount, unit }: TimeoutDraft): number | null =>
  choice === 'custom' ? parseCustomDuration(amount, unit) : choice

interface TimeoutDurationProps {
  /** Translates a namespace with the group `timeout`. */
  t: TFunction
  value: TimeoutDraft
  onChange: (value: TimeoutDraft) => void
}

/** How long a member stays silent: one of the usual durations, or a typed one. */
export function TimeoutDuration({ t, value, onChange }: TimeoutDurationProps) {
  const { choice, amount, unit } = value
  return (
    <>
      <div className="timeout-chips" role="radiogroup" aria-label={t('timeout.duration')}>
        {CHOICES.map((one) => (
          <button
            key={one}
            className={joinClassNames('qv-chip', one === choice && 'is-selected')}
            {...radioItemProps(CHOICES, one, choice, (chosen) => onChange({ ...value, choice: chosen }))}
          >
            {t(`timeout.presets.${one}`)}
          </button>
        ))}
      </div>
      {choice === 'custom' && (
        <div className="timeout-custom">
          <Input
            label={t('timeout.amount')}
            inputMode="decimal"
            value={amount}
            onChange={(event) => onChange({ ...value, amount: event.target.value })}
            error={timeoutSeconds(value) === null && t('timeout.customInvalid')}
          />
          <SelectField
            label={t('timeout.unit')}
            value={unit}
            onChange={(event) => onChange({ ...value, unit: event.target.value as TimeoutUnit })}
          >
            {TIMEOUT_UNITS.map((option) => (
              <option key={option} value={option}>
                {t(`timeout.units.${option}`)}
              </option>
            ))}
          </SelectField>
        </div>
      )}
    </>
  )
}
