import { textIn } from '@kelva/contract/localizedText'
import type { MarketItem } from '@kelva/contract/market'
import { Button, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { invalidateMarket, type PaymentMethod, wearItem } from '../api'
import { useMarketText } from '../useMarketText'
import { blockedText } from './blockedText'
import { showWorn } from './cachedItems'
import { offerOf } from './offer'
import './facts.css'

export interface ItemActionProps {
  item: MarketItem
  onBuy: (method: PaymentMethod) => void
}

/** What can be done with an item: buying it, wearing it, or reading why neither. */
export function ItemAction({ item, onBuy }: ItemActionProps) {
  const text = useMarketText()
  if (item.owned) return <WearButton item={item} />
  const { blocked, ways } = offerOf(item)
  return (
    <div className="eco-action">
      {blocked && (
        <Button size="sm" variant="secondary" disabled>
          {blockedText(text, blocked)}
        </Button>
      )}
      {ways.map(({ method, label }, index) => (
        <Button
          key={method}
          size="sm"
          variant={index === ways.length - 1 ? 'primary' : 'secondary'}
          onClick={() => onBuy(method)}
        >
          {text.t(label)}
        </Button>
      ))}
    </div>
  )
}

function WearButton({ item }: { item: MarketItem }) {
  const { t, lang } = useMarketText()
  const { toast } = useToast()
  const cache = useQueryClient()
  const errorText = useApiErrorText()
  const { isSending, submit } = useSubmission((reason) => {
    const title = errorText(reason)
    toast({ tone: 'error', title })
    return title
  })

  const wear = () =>
    submit(async () => {
      const equipped = !item.equipped
      await wearItem(item.id, equipped)
      toast({ tone: 'success', title: t(equipped ? 'equipped' : 'unequipped', { name: textIn(item.name, lang) }) })
      showWorn(cache, item, equipped)
      void invalidateMarket(cache)
    })
  return (
    <div className="eco-action">
      <Button size="sm" variant={item.equipped ? 'secondary' : 'primary'} loading={isSending} onClick={wear}>
        {t(item.equipped ? 'unequip' : 'equip')}
      </Button>
    </div>
  )
}
