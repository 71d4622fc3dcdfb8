/*
 * Lists the market orders in a read-only table. StaffList takes the query and hands the loaded
 * orders to the table, which draws one OrderRow for each. The rows hold no actions and nothing
 * here writes.
 */
import type { StaffMarketOrder } from '@kelva/contract/staff/market'
import { Badge, EmptyState } from '@kelva/ui'
import { RelativeTime } from '../../../../shell/parts/dates'
import { recordRow } from '../../../../shell/parts/recordRow'
import { formatStaffNumber, MISSING, StaffBlock, StaffList, StaffPersonChip, StaffTable, useStaffI18n } from '../../kit'
import { formatTry } from '../../storefront/values'
import { useMarketOrders } from '../api'
import { useNameIn } from '../useNameIn'
import { ORDER_TONES } from './statuses'

/** All orders, only for viewing. */
export function MarketOrdersTab() {
  const { t } = useStaffI18n()
  const query = useMarketOrders()
  return (
    <StaffBlock title={t('market.orders')} titleId="staff-market-orders">
      <StaffList
        query={query}
        rows={4}
        empty={
          <EmptyState kind="no-messages" size={90} headingLevel={3} title={t('market.noOrders')} description={null} />
        }
      >
        {(orders) => (
          <StaffTable
            labelledBy="staff-market-orders"
            columns={['buyer', 'item', 'price', 'state', 'code', 'when'].map((name) => ({
              label: t(`market.${name}`),
            }))}
          >
            {orders.map((order) => (
              <OrderRow key={order.id} order={order} />
            ))}
          </StaffTable>
        )}
      </StaffList>
    </StaffBlock>
  )
}

/**
 * The cells must keep the order of the column names in MarketOrdersTab: buyer, item, price, state,
 * code, when. Those names are also the ends of the translation keys, so a renamed column needs a
 * matching text. A status without an entry in ORDER_TONES passes an undefined tone to its badge.
 */
const OrderRow = recordRow(function OrderRow({ order }: { order: StaffMarketOrder }) {
  const { t, lang } = useStaffI18n()
  const nameIn = useNameIn()
  // codesViewed has three states: null shows the missing mark, false the text for hidden codes,
  // and true the text for shown ones.
  const { totalZel, totalTryKurus, status, failureReason, codesViewed } = order
  // A ZEL total comes first, and lira are used just when it is null. The test is against null, so
  // a total of 0 ZEL still reads as a ZEL price. With both totals null the cell shows the missing
  // mark.
  const price = () => {
    if (totalZel !== null) return t('market.zel', { value: formatStaffNumber(totalZel, lang) })
    return totalTryKurus === null ? MISSING : formatTry(totalTryKurus, lang)
  }
  return (
    <tr>
      <td>
        <StaffPersonChip user={order.user} />
      </td>
      <td>{order.items.map(({ item }) => nameIn(item.name)).join(', ')}</td>
      <td>{price()}</td>
      <td>
        <span className="staff-cell">
          <Badge tone={ORDER_TONES[status]}>{t(`market.status.${status}`)}</Badge>
          {failureReason && <span className="qv-t-caption qv-c-3">{failureReason}</span>}
        </span>
      </td>
      <td>{codesViewed === null ? MISSING : t(codesViewed ? 'market.codeShown' : 'market.codeHidden')}</td>
      <td>
        <RelativeTime date={order.createdAt} />
      </td>
    </tr>
  )
}, 'tr')
