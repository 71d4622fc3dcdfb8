/*
 * Keeps the applied filters, which feed the paged query and the export and choose the text for an
 * empty list. The banner and the totals come from the first page of the answer, the rows from the
 * list. A decision made in a row is stored together with its payment, which opens the decision
 * dialog; closing the dialog clears that state.
 */
import type { PaymentFilters as AppliedFilters } from '@kelva/contract/staff/commerceRequests'
import type { PaymentListPage, StaffPayment } from '@kelva/contract/staff/payments'
import { Banner, Button, EmptyState } from '@kelva/ui'
import { useState } from 'react'
import {
  formatStaffNumber,
  StaffList,
  StaffSectionHeader,
  StaffTable,
  StaffTile,
  useStaffI18n,
  useStaffPermission,
} from '../kit'
import { formatTry } from '../storefront/values'
import { usePayments } from './api'
import { PaymentDecisionDialog } from './PaymentDecisionDialog'
import { PaymentExportDialog } from './PaymentExportDialog'
import { PaymentFilters } from './PaymentFilters'
import { type PaymentDecision, PaymentRow } from './PaymentRow'
import { useProviderName } from './useProviderName'

/**
 * The order must match the cells of PaymentRow. Each name is also the last part of a text key, so
 * renaming one means renaming its text.
 */
const COLUMNS = ['buyer', 'item', 'amount', 'state', 'provider', 'when', 'actions'] as const

/** The payments in lira, and where the money is now. */
export function PaymentsPage() {
  const { t } = useStaffI18n()
  // Without this permission the rows get no onDecide and show neither refund nor cancel.
  const canRefund = useStaffPermission('billing.refund')
  // Holds submitted filters only, never the draft. They are part of the query key, so other
  // filters mean a separately cached list.
  const [filters, setFilters] = useState<AppliedFilters>({})
  const [isExporting, setExporting] = useState(false)
  // One state for both values, so the dialog cannot open with one of them missing. The payment is
  // the copy from the moment of the click, which is why the dialog reads it again before a refund.
  const [deciding, setDeciding] = useState<{ payment: StaffPayment; decision: PaymentDecision } | null>(null)
  // Until the first page arrives there are no totals: the export button stays disabled, and banner
  // and tiles are left out.
  const query = usePayments(filters)
  // Data about the whole list is in its first page.
  const first = query.data?.pages[0]
  // Counting keys is enough because PaymentFilters leaves out blank fields. An object with empty
  // values would wrongly count as filtered.
  const isFiltered = Object.keys(filters).length > 0
  return (
    <>
      <StaffSectionHeader
        title={t('sections.payments')}
        description={t('payments.lead')}
        actions={
          <Button
            variant="secondary"
            icon="download"
            data-testid="payments-export"
            disabled={!first?.totals.count}
            onClick={() => setExporting(true)}
          >
            {t('payments.export')}
          </Button>
        }
      />
      {first && (
        <>
          <PaymentSalesBanner sales={first.sales} />
          <Totals totals={first.totals} />
        </>
      )}
      <PaymentFilters isFiltered={isFiltered} onApply={setFilters} />
      <StaffList
        query={query}
        rows={5}
        empty={
          <EmptyState
            kind="no-messages"
            size={100}
            title={t(isFiltered ? 'payments.noMatch' : 'payments.empty')}
            description={isFiltered ? null : t('payments.emptyHelp')}
          />
        }
      >
        {(payments) => (
          <StaffTable
            label={t('sections.payments')}
            testId="payments-table"
            columns={COLUMNS.map((name) => ({ label: t(`payments.columns.${name}`), hidden: name === 'actions' }))}
          >
            {payments.map((payment) => (
              <PaymentRow
                key={payment.id}
                payment={payment}
                onDecide={canRefund ? (decision) => setDeciding({ payment, decision }) : undefined}
              />
            ))}
          </StaffTable>
        )}
      </StaffList>
      {isExporting && <PaymentExportDialog filters={filters} onClose={() => setExporting(false)} />}
      {deciding && <PaymentDecisionDialog {...deciding} onClose={() => setDeciding(null)} />}
    </>
  )
}

/**
 * The two sums arrive in kurus and go through formatTry, the counts through formatStaffNumber. The
 * attention tile turns to a warning from a count of 1.
 */
function Totals({ totals }: Pick<PaymentListPage, 'totals'>) {
  const { t, lang } = useStaffI18n()
  const { count, paidKurus, refundedKurus, attention } = totals
  return (
    <div className="staff-tiles" data-testid="payments-totals">
      <StaffTile label={t('payments.totals.count')} value={formatStaffNumber(count, lang)} />
      <StaffTile label={t('payments.totals.paid')} value={formatTry(paidKurus, lang)} />
      <StaffTile label={t('payments.totals.refunded')} value={formatTry(refundedKurus, lang)} />
      <StaffTile
        label={t('payments.totals.attention')}
        value={formatStaffNumber(attention, lang)}
        hint={t('payments.attentionHint')}
        tone={attention === 0 ? undefined : 'warning'}
      />
    </div>
  )
}

/**
 * While sales are closed, the text depends on whether a provider is set. While they are open, it
 * names the provider and the mode, and a null provider is named as mock.
 */
function PaymentSalesBanner({ sales }: Pick<PaymentListPage, 'sales'>) {
  const { t } = useStaffI18n()
  const providerName = useProviderName()
  const { open, provider, mock, live } = sales
  if (!open) {
    return (
      <div data-testid="payments-sales-off">
        <Banner tone="warning" icon="info">
          {t(provider ? 'payments.salesOff' : 'payments.salesOffNoProvider')}
        </Banner>
      </div>
    )
  }
  // The order matters: mock wins over live, so both true gives mock, and both false gives test.
  const mode = mock ? 'mock' : live ? 'live' : 'test'
  return (
    <Banner tone="accent" icon="check">
      {t('payments.salesOn', { provider: providerName(provider ?? 'mock'), mode: t(`payments.modes.${mode}`) })}
    </Banner>
  )
}
