/*
 * Checks offerOf with a table of items, each with the expected reason and the expected ways to
 * buy.
 */
import type { ItemBlock, MarketItem } from '@kelva/contract/market'
import { expect, test } from 'vitest'
import { itemOf, packOf } from '../fixtures'
import { offerOf } from './offer'

/**
 * This one closes the lira side and the next one the ZEL side, so the reason in the result shows
 * which side it came from.
 */
const soon: ItemBlock = { reason: 'epin-soon' }
const short: ItemBlock = { reason: 'balance', missing: 150 }

// A pack starts with both ways open, and each row closes some. A closed lira side is told only if
// ZEL cannot be used either.
test.each<[string, MarketItem, ItemBlock | null, string[]]>([
  ['a look is bought with ZEL', itemOf(), null, ['buy zel']],
  ['a look that the balance does not reach says so', itemOf({ blocked: short }), short, []],
  ['a code is bought either way', packOf(), null, ['buyWithZel zel', 'buyWithTry try']],
  ['a code without a ZEL price costs lira', packOf({ priceZel: null, blocked: short }), null, ['buy try']],
  ['a code that is not sold at all says so', packOf({ priceZel: null, tryBlocked: soon }), soon, []],
  ['without enough ZEL lira are left', packOf({ blocked: short }), short, ['buyWithTry try']],
  ['without sales for lira ZEL is left', packOf({ tryBlocked: soon }), null, ['buyWithZel zel']],
  ['with both closed the reason for ZEL is told', packOf({ blocked: short, tryBlocked: soon }), short, []],
])('%s', (_, item, blocked, ways) => {
  const offer = offerOf(item)
  expect(offer.blocked).toEqual(blocked)
  // The order matters, because ItemAction makes the last way the primary button.
  expect(offer.ways.map(({ label, method }) => `${label} ${method}`)).toEqual(ways)
})
