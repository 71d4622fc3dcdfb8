/*
 * Lists the orders that wait for a decision and lets staff with the manage permission approve or
 * reject them. A button in a row stores the order together with the decision, which opens one
 * shared dialog below the table. The dialog asks for a reason, sends the decision and refreshes
 * all market queries.
 */
import type { StaffMarketOrder } from '@kelva/contract/staff/market'
import { Button, EmptyState } from '@kelva/ui'
import { useState } from 'react'
import { RelativeTime } from '../../../../shell/parts/dates'
import { recordRow } from '../../../../shell/parts/recordRow'
import {
  formatStaffNumber,
  MISSING,
  ReasonConfirmDialog,
  StaffBlock,
  StaffData,
  StaffPersonChip,
  StaffTable,
  useStaffI18n,
  useStaffPermission,
  useStaffWrite,
} from '../../kit'
import { decideOrder, staffMarketKeys, useMarketReviews } from '../api'
import { useNameIn } from '../useNameIn'

/**
 * Also a part of translation keys: "approve" leads to market.reviews.approve, approveTitle and
 * approveLead. A new value needs these three texts, and the choices in DecisionDialog that treat
 * anything but "approve" as a rejection need a look.
 */
type Decision = 'approve' | 'reject'

/** The first codes that somebody buys with ZEL wait here for a review. */
export function MarketReviewsTab() {
  const { t } = useStaffI18n()
  const canDecide = useStaffPermission('market.manage')
  const query = useMarketReviews()
  // Order and decision are set together, so the dialog cannot open with one of them missing. Null
  // means that it is closed.
  const [deciding, setDeciding] = useState<{ order: StaffMarketOrder; decision: Decision } | null>(null)
  return (
    <StaffData query={query} rows={3}>
      {({ orders }) => (
        <StaffBlock title={t('market.reviews.title')} titleId="staff-market-reviews" lead={t('market.reviews.lead')}>
          {orders.length === 0 ? (
            <EmptyState
              kind="no-messages"
              size={90}
              headingLevel={3}
              title={t('market.reviews.empty')}
              description={null}
            />
          ) : (
            <StaffTable
              labelledBy="staff-market-reviews"
              columns={[
                { label: t('market.buyer') },
                { label: t('market.item') },
                { label: t('market.price') },
                { label: t('market.reviews.signals') },
                { label: t('market.when') },
                { label: t('market.reviews.decide'), hidden: true },
              ]}
            >
              {orders.map((order) => (
                <ReviewRow
                  key={order.id}
                  order={order}
                  onDecide={canDecide ? (decision) => setDeciding({ order, decision }) : undefined}
                />
              ))}
            </StaffTable>
          )}
          {deciding && <DecisionDialog {...deciding} onClose={() => setDeciding(null)} />}
        </StaffBlock>
      )}
    </StaffData>
  )
}

/**
 * Shows one order with the signals for the decision. An order without a ZEL total or without a
 * review gets the missing mark in that cell. Within a review just a null risk score is replaced by
 * the mark, so a score of 0 stays visible as 0.
 */
const ReviewRow = recordRow(function ReviewRow({
  order,
  onDecide,
}: {
  order: StaffMarketOrder
  /**
   * Left out for staff who may not decide. The row then keeps its last cell, but empty, so that
   * the cells still match the six columns.
   */
  onDecide?: (decision: Decision) => void
}) {
  const { t, lang } = useStaffI18n()
  const nameIn = useNameIn()
  const { totalZel, review } = order
  return (
    <tr>
      <td>
        <StaffPersonChip user={order.user} />
      </td>
      <td>{order.items.map(({ item }) => nameIn(item.name)).join(', ')}</td>
      <td>{totalZel === null ? MISSING : t('market.zel', { value: formatStaffNumber(totalZel, lang) })}</td>
      <td>
        {review
          ? t('market.reviews.signalsValue', {
              risk: review.riskScore ?? MISSING,
              days: review.accountAgeDays,
              done: review.fulfilledZelEpins,
            })
          : MISSING}
      </td>
      <td>
        <RelativeTime date={order.createdAt} />
      </td>
      <td>
        {onDecide && (
          <span className="staff-cell">
            <Button size="sm" onClick={() => onDecide('approve')}>
              {t('market.reviews.approve')}
            </Button>
            <Button size="sm" variant="ghost" onClick={() => onDecide('reject')}>
              {t('market.reviews.reject')}
            </Button>
          </span>
        )}
      </td>
    </tr>
  )
}, 'tr')

interface DecisionDialogProps {
  order: StaffMarketOrder
  decision: Decision
  onClose: () => void
}

/**
 * Serves both decisions, and just a rejection is styled as destructive. The order comes from the
 * state of MarketReviewsTab, as it was when the button was pressed, and its id is what decideOrder
 * gets.
 */
function DecisionDialog({ order, decision, onClose }: DecisionDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  // Chosen before the write, since the message depends on the decision alone and not on the
  // answer.
  const done = t(decision === 'approve' ? 'market.reviews.approved' : 'market.reviews.rejected')
  return (
    <ReasonConfirmDialog
      title={t(`market.reviews.${decision}Title`)}
      description={t(`market.reviews.${decision}Lead`)}
      confirmLabel={t(`market.reviews.${decision}`)}
      destructive={decision === 'reject'}
      isOnce
      onConfirm={(reason) =>
        write(() => decideOrder(order.id, decision, reason), { done, refresh: [staffMarketKeys.all] })
      }
      onClose={onClose}
    />
  )
}
