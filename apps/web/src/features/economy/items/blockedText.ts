import type { ItemBlock } from '@kelva/contract/market'
import type { MarketText } from '../useMarketText'

/** The reason why something cannot be bought now, as a button's text. */
export function blockedText({ t, n, date }: Pick<MarketText, 't' | 'n' | 'date'>, block: ItemBlock): string {
  const { reason, missing = 0, at } = block
  if (reason === 'balance') return t('blocked.balance', { value: n(missing) })
  if (reason === 'monthly-cap') return t('blocked.monthlyCap', { value: n(missing) })
  if (reason === 'not-yet' && at) return t('blocked.notYet', { date: date(at) })
  if (reason === 'account-age' && at) return t('blocked.accountAgeAt', { date: date(at) })
  // A newer server may send further reasons.
  return t(`blocked.${reason}`, { defaultValue: t('blocked.risk') })
}
