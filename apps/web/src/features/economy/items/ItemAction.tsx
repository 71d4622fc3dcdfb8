import { textIn } from '@kelva/contract/localizedText'
import type { ItemBlock, ItemBlockReason, MarketItem } from '@kelva/contract/market'
import { Button } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useId } from 'react'
import { Link } from 'react-router'
import { hasPage } from '../../../core/routes/pages'
import { useAction } from '../../../shell/parts/useAction'
import { invalidateMarket, type PaymentMethod, wearItem } from '../api'
import { useMarketText } from '../useMarketText'
import { blockedText } from './blockedText'
import { showWorn } from './cachedItems'
import { offerOf } from './offer'
import './facts.css'

/** Reasons that the user can settle in the account settings, and in which part of them. */
const SETTLED_IN_ACCOUNT: Partial<Record<ItemBlockReason, string>> = {
  email: '',
  phone: '#us-account-phone',
  'age-verification': '#us-account-age',
}
const ACCOUNT_PAGE = '/settings/account'

export interface ItemActionProps {
  item: MarketItem
  onBuy: (method: PaymentMethod) => void
}

/** The action for an item: buying it, wearing it, or the reason why neither is possible. */
export function ItemAction({ item, onBuy }: ItemActionProps) {
  const text = useMarketText()
  const id = useId()
  if (item.owned) return <WearButton item={item} />
  const { blocked, ways } = offerOf(item)
  return (
    <div className="eco-action">
      {blocked && <Blocked block={blocked} />}
      {ways.map(({ method, label }, index) => (
        <Button
          key={method}
          id={`${id}-${method}`}
          // A page has many of these buttons, so each is read out with the name of its item.
          aria-labelledby={`${id}-${method} ${id}-name`}
          size="sm"
          variant={index === ways.length - 1 ? 'primary' : 'secondary'}
          onClick={() => onBuy(method)}
        >
          {text.t(label)}
        </Button>
      ))}
      <span id={`${id}-name`} hidden>
        {textIn(item.name, text.lang)}
      </span>
    </div>
  )
}

function Blocked({ block }: { block: ItemBlock }) {
  const why = blockedText(useMarketText(), block)
  const part = SETTLED_IN_ACCOUNT[block.reason]
  if (part !== undefined && hasPage(ACCOUNT_PAGE)) {
    return (
      <Link className="qv-btn qv-btn--secondary qv-btn--sm" to={ACCOUNT_PAGE + part}>
        {why}
      </Link>
    )
  }
  return (
    <Button size="sm" variant="secondary" disabled>
      {why}
    </Button>
  )
}

function WearButton({ item }: { item: MarketItem }) {
  const { t, lang } = useMarketText()
  const cache = useQueryClient()
  const { isBusy, run } = useAction()
  const equipped = !item.equipped

  const wear = () =>
    run(() => wearItem(item.id, equipped), {
      done() {
        showWorn(cache, item, equipped)
        return t(equipped ? 'equipped' : 'unequipped', { name: textIn(item.name, lang) })
      },
      // Also after a failure: only the answer may have been lost.
      after: () => invalidateMarket(cache),
    })
  return (
    <div className="eco-action">
      <Button size="sm" variant={item.equipped ? 'secondary' : 'primary'} loading={isBusy} onClick={wear}>
        {t(item.equipped ? 'unequip' : 'equip')}
      </Button>
    </div>
  )
}
