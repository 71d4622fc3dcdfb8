/*
 * Shows which adapter serves each kind of provider, whether the code key is ready, and the
 * products of the code provider with their cost and stock. One query delivers all three parts.
 * Staff with the manage permission can also start a price sync, which asks for a reason, reports
 * its numbers and refreshes all market queries, so that this tab reads its data again.
 */
import type { ProviderProduct, ProviderSummary } from '@kelva/contract/staff/market'
import { Badge, Banner, Button, EmptyState } from '@kelva/ui'
import { useState } from 'react'
import {
  formatStaffNumber,
  ReasonConfirmDialog,
  StaffBlock,
  StaffData,
  StaffTable,
  useStaffI18n,
  useStaffPermission,
  useStaffWrite,
} from '../../kit'
import { formatTry } from '../../storefront/values'
import { staffMarketKeys, syncPrices, useMarketProviders } from '../api'
import { Thing } from '../Thing'

/** The providers of codes, payments and invoices, and the code provider's prices. */
export function MarketProvidersTab() {
  const { t } = useStaffI18n()
  // Governs just the sync button. The tables show the same data with or without this permission.
  const canEdit = useStaffPermission('market.manage')
  // The answer's codeKeyReady is a single flag and not an entry of providers, so it gets a row of
  // its own after them. One mock provider among them is enough to show the warning banner.
  const query = useMarketProviders()
  // Opens the sync dialog. The button is disabled while the product list is empty, so a sync
  // cannot be started from here without products.
  const [isSyncing, setIsSyncing] = useState(false)
  return (
    <StaffData query={query} rows={3}>
      {({ providers, codeKeyReady, products }) => (
        <>
          <StaffBlock
            title={t('market.providers.title')}
            titleId="staff-market-providers"
            lead={t('market.providers.lead')}
            actions={
              canEdit && (
                <Button
                  size="sm"
                  variant="secondary"
                  icon="refresh"
                  disabled={products.length === 0}
                  onClick={() => setIsSyncing(true)}
                >
                  {t('market.providers.sync')}
                </Button>
              )
            }
          >
            {providers.some(({ mock }) => mock) && (
              <Banner tone="warning" icon="info">
                {t('market.providers.mockNote')}
              </Banner>
            )}
            <StaffTable
              labelledBy="staff-market-providers"
              columns={[{ label: t('market.providers.kind') }, { label: t('market.providers.adapter') }]}
            >
              {providers.map((provider) => (
                <tr key={provider.kind}>
                  <td>{t(`market.providers.kinds.${provider.kind}`)}</td>
                  <td>
                    <AdapterBadge provider={provider} />
                  </td>
                </tr>
              ))}
              <tr>
                <td>{t('market.providers.codeKey')}</td>
                <td>
                  <Badge tone={codeKeyReady ? 'success' : 'danger'}>
                    {t(codeKeyReady ? 'market.providers.ready' : 'market.providers.missing')}
                  </Badge>
                </td>
              </tr>
            </StaffTable>
          </StaffBlock>
          <StaffBlock title={t('market.providers.products')} titleId="staff-market-products">
            <Products products={products} />
          </StaffBlock>
          {isSyncing && <PriceSyncDialog onClose={() => setIsSyncing(false)} />}
        </>
      )}
    </StaffData>
  )
}

/**
 * Turns one provider into one of three badges: mock, the adapter's code, or none.
 */
function AdapterBadge({ provider: { code, mock } }: { provider: ProviderSummary['providers'][number] }) {
  const { t } = useStaffI18n()
  // Checked before the code, so a mock provider that has a code still shows as a mock.
  if (mock) return <Badge tone="warning">{t('market.providers.mock')}</Badge>
  return code ? <Badge tone="success">{code}</Badge> : <Badge tone="outline">{t('market.providers.none')}</Badge>
}

/**
 * The SKU is the key of a row, so it must be unique within the list. Costs are in kurus and go
 * through formatTry, while stock is a plain number.
 */
function Products({ products }: { products: ProviderProduct[] }) {
  const { t, lang } = useStaffI18n()
  // Returns before the table, so an empty list shows a message in place of bare column headings.
  if (products.length === 0) {
    return (
      <EmptyState
        kind="no-messages"
        size={80}
        headingLevel={3}
        title={t('market.providers.noProducts')}
        description={null}
      />
    )
  }
  return (
    <StaffTable
      labelledBy="staff-market-products"
      columns={[
        { label: t('market.providers.product') },
        { label: t('market.providers.cost'), numeric: true },
        { label: t('market.providers.stock'), numeric: true },
      ]}
    >
      {products.map(({ sku, name, costTryKurus, stock }) => (
        <tr key={sku}>
          <td>
            <Thing name={name} sub={sku} />
          </td>
          <td className="is-numeric">{formatTry(costTryKurus, lang)}</td>
          <td className="is-numeric">{formatStaffNumber(stock, lang)}</td>
        </tr>
      ))}
    </StaffTable>
  )
}

/**
 * Mounted just while the sync is open. The text for done is a function here, because it needs the
 * answer of syncPrices. disabled and restored arrive as lists and just their lengths are shown: an
 * answer with 40 checked, two entries in disabled and one in restored reads as 40, 2 and 1.
 */
function PriceSyncDialog({ onClose }: { onClose: () => void }) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  return (
    <ReasonConfirmDialog
      title={t('market.providers.sync')}
      description={t('market.providers.syncLead')}
      confirmLabel={t('market.providers.sync')}
      onConfirm={(reason) =>
        write(() => syncPrices(reason), {
          done: ({ checked, disabled, restored }) =>
            t('market.providers.synced', { checked, disabled: disabled.length, restored: restored.length }),
          refresh: [staffMarketKeys.all],
        })
      }
      onClose={onClose}
    />
  )
}
