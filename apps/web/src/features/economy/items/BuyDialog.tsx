import { textIn } from '@kelva/contract/localizedText'
import type { MarketItem } from '@kelva/contract/market'
import type { SitePage } from '@kelva/contract/sitePages'
import { Button, Checkbox, Modal } from '@kelva/ui'
import { useQuery } from '@tanstack/react-query'
import { type ReactNode, useState } from 'react'
import { siteLink } from '../../../core/host/siteLinks'
import { itemQuery } from '../api'
import { useMarketText } from '../useMarketText'
import { CosmeticPreview, ItemIconBadge } from './CosmeticPreview'
import { type Purchase, usePurchase } from './usePurchase'
import './buyDialog.css'

interface BuyDialogProps extends Purchase {
  onClose: () => void
}

/** The last check of a purchase: the item, its price and the terms. */
export function BuyDialog({ item: listed, method, onClose }: BuyDialogProps) {
  // The list may be old, and the price may have changed since.
  const { data: item } = useQuery(itemQuery(listed))
  const { t, n, tl, lang } = useMarketText()
  const { confirm, isSending, error, balanceAfter } = usePurchase({ item, method }, onClose)
  const [hasRead, setHasRead] = useState(false)
  const [waives, setWaives] = useState(false)

  const isEpin = item.kind === 'EPIN'
  const isLira = isEpin && method === 'try'
  const name = textIn(item.name, lang)
  const description = isLira ? 'epinDescription' : isEpin ? 'zelEpinDescription' : 'description'
  return (
    <Modal
      open
      onOpenChange={(open) => !open && !isSending && onClose()}
      dismissable={!isSending}
      size="sm"
      className="eco-buy-dialog"
      title={t('confirm.title', { name })}
      description={t(`confirm.${description}`)}
      footer={
        <>
          <Button variant="ghost" disabled={isSending} onClick={onClose}>
            {t('cancel')}
          </Button>
          <Button loading={isSending} disabled={isLira && !(hasRead && waives)} onClick={confirm}>
            {isLira
              ? t('confirm.payObligation', { value: tl(item.priceTryKurus ?? 0) })
              : t('confirm.buy', { value: n(item.priceZel ?? 0) })}
          </Button>
        </>
      }
    >
      <div className="eco-buy">
        <div className="eco-buy-item">
          {isEpin ? (
            <ItemIconBadge icon={item.asset.icon ?? 'gamepad'} label={name} />
          ) : (
            <CosmeticPreview item={item} label={name} />
          )}
          <div>
            <strong className="qv-t-label">{item.amountLabel ? `${item.amountLabel} · ${name}` : name}</strong>
            {!isLira && balanceAfter !== null && (
              <span className="qv-t-sm qv-c-2">{t('confirm.after', { value: n(balanceAfter) })}</span>
            )}
          </div>
        </div>
        {isLira ? (
          <>
            <OrderSummary item={item} name={name} />
            <Consent label={t('confirm.presaleLabel')} checked={hasRead} onChange={setHasRead}>
              {t('confirm.presaleBefore')}
              <TermsLink page="presale">{t('confirm.presaleLink')}</TermsLink>
              {t('confirm.presaleMiddle')}
              <TermsLink page="sales">{t('confirm.salesLink')}</TermsLink>
              {t('confirm.presaleAfter')}
            </Consent>
            <Consent label={t('confirm.noWithdrawalLabel')} checked={waives} onChange={setWaives}>
              {t('confirm.noWithdrawal')}
            </Consent>
          </>
        ) : (
          <p className="qv-t-sm qv-c-3">
            {t('confirm.zelTermsBefore')}
            <TermsLink page="market">{t('confirm.zelTermsLink')}</TermsLink>
            {t('confirm.zelTermsAfter')}
          </p>
        )}
        {error && (
          <p className="eco-buy-error" role="alert">
            {error}
          </p>
        )}
      </div>
    </Modal>
  )
}

function OrderSummary({ item, name }: { item: MarketItem; name: string }) {
  const { t, tl, n, lang } = useMarketText()
  const rows = [
    ['summaryProduct', name],
    ['summaryGame', textIn(item.game?.name, lang)],
    ['summaryPlatform', textIn(item.game?.platformNote, lang)],
    ['summaryAmount', item.amountLabel],
    ['summaryQuantity', n(1)],
    ['summaryTotal', tl(item.priceTryKurus ?? 0)],
  ] as const
  return (
    <section className="eco-summary" aria-label={t('confirm.summary')}>
      <h3 className="qv-t-label">{t('confirm.summary')}</h3>
      <dl>
        {rows.map(
          ([key, value]) =>
            value && (
              <div key={key}>
                <dt>{t(`confirm.${key}`)}</dt>
                <dd>{value}</dd>
              </div>
            ),
        )}
      </dl>
    </section>
  )
}

interface ConsentProps {
  label: string
  checked: boolean
  onChange: (checked: boolean) => void
  children: ReactNode
}

/** A click anywhere in the sentence toggles its checkbox, except on links. */
const Consent = ({ label, checked, onChange, children }: ConsentProps) => (
  <div className="eco-consent">
    <Checkbox label={label} checked={checked} onCheckedChange={onChange} />
    <p
      className="qv-t-sm qv-c-2"
      onClick={(event) => !(event.target instanceof HTMLAnchorElement) && onChange(!checked)}
    >
      {children}
    </p>
  </div>
)

function TermsLink({ page, children }: { page: SitePage; children: string }) {
  const { lang } = useMarketText()
  return (
    <a className="qv-link" href={siteLink(page, lang)} target="_blank" rel="noopener noreferrer">
      {children}
    </a>
  )
}
