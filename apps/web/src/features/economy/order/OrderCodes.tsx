/*
 * Matches the deliveries of an order with the revealed codes and draws a row for each delivery,
 * either masked or with its code and a copy button. It holds no state: onReveal tells the parent
 * that the buyer wants to see the codes, and they come back down through the codes prop.
 */
import type { OrderDelivery } from '@kelva/contract/market'
import { Banner, Button } from '@kelva/ui'
import type { RevealedCode } from '../api'
import { useMarketText } from '../useMarketText'
import { CopyCodeButton } from './CopyCodeButton'
import './order.css'

/**
 * The same for each delivery, so it tells nothing about the length of the hidden code.
 */
const MASK = '•••• •••• •••• ••••'

interface OrderCodesProps {
  deliveries: readonly OrderDelivery[]
  /**
   * Empty until the proof is accepted. The order of the entries does not matter, since they are
   * found by id.
   */
  codes: readonly RevealedCode[]
  onReveal: () => void
}

/** The delivered codes, masked until the buyer has proved their identity. One proof shows them all. */
export function OrderCodes({ deliveries, codes, onReveal }: OrderCodesProps) {
  const { t } = useMarketText()
  return (
    <>
      {/* Gets the focus when the dialog has shown the codes, since the button that opened it is gone. */}
      <ul className="eco-codes" tabIndex={-1}>
        {deliveries.map(({ id, viewed }, index) => {
          // Stays undefined without a match, which keeps the row masked. Even a delivery marked as
          // viewed is masked again on a new page, because the mark comes from the server and the
          // code does not.
          const code = codes.find((revealed) => revealed.id === id)?.code
          return (
            <li key={id} className="eco-code">
              <div className="eco-code-text">
                {code === undefined ? (
                  <span className="eco-code-value qv-c-3" aria-hidden="true">
                    {MASK}
                  </span>
                ) : (
                  <code className="eco-code-value" translate="no">
                    {code}
                  </code>
                )}
                <span className="qv-t-caption qv-c-3">
                  {viewed || code !== undefined ? t('order.viewed') : t('order.notViewed')}
                </span>
              </div>
              {code !== undefined && <CopyCodeButton text={code} />}
              {code === undefined && index === 0 && (
                <Button size="sm" icon="eye" onClick={onReveal}>
                  {t('order.reveal')}
                </Button>
              )}
            </li>
          )
        })}
      </ul>
      {codes.length === 0 && <Banner icon="lock">{t('order.revealNote')}</Banner>}
    </>
  )
}
