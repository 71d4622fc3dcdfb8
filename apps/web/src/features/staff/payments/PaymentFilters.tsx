/*
 * Holds a draft of the search fields and hands it over only on submit, trimmed and without blank
 * fields. Typing changes just the local draft; the parent owns the applied filters and tells
 * through isFiltered whether there is something to clear. Selects and inputs share one helper that
 * binds a control to its name in the draft.
 */
import type { PaymentFilters as AppliedFilters } from '@kelva/contract/staff/commerceRequests'
import { PAYMENT_PROVIDERS, PAYMENT_STATUSES } from '@kelva/contract/staff/payments'
import { Button, Input, SelectField } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { useStaffI18n } from '../kit'
import './payments.css'

/**
 * An empty string means no filter, so it has to stay the value of the option for all statuses or
 * providers too.
 */
const PAYMENT_FILTER_DEFAULTS = { status: '', provider: '', user: '', ref: '', from: '', to: '' }
type Filters = typeof PAYMENT_FILTER_DEFAULTS

/** Only filters with a value; spaces do not count as one. */
const nonEmptyFilters = (filters: Filters) =>
  Object.fromEntries(
    Object.entries(filters).flatMap(([name, value]) => (value.trim() ? [[name, value.trim()]] : [])),
  ) as AppliedFilters

interface PaymentFiltersProps {
  isFiltered: boolean
  onApply: (filters: AppliedFilters) => void
}

/** Searches only when the form is sent. */
export function PaymentFilters({ isFiltered, onApply }: PaymentFiltersProps) {
  const { t } = useStaffI18n()
  const [filters, setFilters] = useState(PAYMENT_FILTER_DEFAULTS)
  // Spread into a control, this supplies its value and change handler; the name must be a key of
  // the draft.
  const field = (name: keyof Filters) => ({
    value: filters[name],
    onChange: ({ target }: { target: { value: string } }) => setFilters({ ...filters, [name]: target.value }),
  })
  const choice = (name: 'status' | 'provider', codes: readonly string[], texts: string) => (
    <SelectField label={t(`payments.${name}`)} {...field(name)}>
      <option value="">{t('payments.all')}</option>
      {codes.map((code) => (
        <option key={code} value={code}>
          {t(`${texts}.${code}`)}
        </option>
      ))}
    </SelectField>
  )
  return (
    <form
      className="staff-payments-filters"
      aria-label={t('payments.filters')}
      onSubmit={(event: FormEvent) => {
        // Without this the browser would send the form itself and load a new page.
        event.preventDefault()
        // A draft with status PAID, user " ada " and four empty fields is applied as status PAID
        // and user ada alone.
        onApply(nonEmptyFilters(filters))
      }}
    >
      {choice('status', PAYMENT_STATUSES, 'market.status')}
      {choice('provider', PAYMENT_PROVIDERS, 'payments.providers')}
      <Input
        label={t('payments.buyer')}
        help={t('payments.buyerHelp')}
        icon="mention"
        maxLength={64}
        autoComplete="off"
        {...field('user')}
      />
      <Input
        label={t('payments.ref')}
        help={t('payments.refHelp')}
        icon="search"
        maxLength={128}
        autoComplete="off"
        {...field('ref')}
      />
      <Input type="date" label={t('payments.from')} max={filters.to || undefined} {...field('from')} />
      <Input type="date" label={t('payments.to')} min={filters.from || undefined} {...field('to')} />
      <div className="staff-payments-apply">
        <Button type="submit" icon="filter" data-testid="payments-apply">
          {t('payments.apply')}
        </Button>
        {isFiltered && (
          <Button
            variant="ghost"
            onClick={() => {
              // Both calls are needed: the first empties the fields, the second drops the applied
              // filters at once, without a submit.
              setFilters(PAYMENT_FILTER_DEFAULTS)
              onApply({})
            }}
          >
            {t('payments.clear')}
          </Button>
        )}
      </div>
    </form>
  )
}
