// @vitest-environment node

import type { StaffMarketItem, StaffMarketOrder, StockImportCounts } from '@kelva/contract/staff/market'
import { beforeEach, expect, test } from 'vitest'
import { controls, names, sandbox, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE } from '../world'

let asli: Visitor
let deniz: Visitor
const reason = 'Yeni sezon'

beforeEach(async () => {
  ;[asli, deniz] = (await signInAll('asli', 'deniz')) as [Visitor, Visitor]
  // Only asli works on the staff routes here; deniz sees the shop as a customer.
  await asli.call('POST', '/staff/sudo', { code: SAMPLE_CODE })
})

/**
 * Asks the API anew on every call, so a test can compare the item before and after a change.
 */
const itemOf = async (sku: string) => {
  const { body } = await asli.call<{ items: StaffMarketItem[] }>('GET', '/staff/market/items')
  return body.items.find((item) => item.sku === sku)!
}
/**
 * Whether a customer can see the item, which the staff list does not tell. The sample shop has 31
 * items, so one page of 100 holds them all.
 */
const inShop = async (sku: string) => {
  const { body } = await deniz.call<{ items: { sku: string }[] }>('GET', '/market/catalog?limit=100')
  return body.items.some((item) => item.sku === sku)
}

test('codes come in once, are counted and never told, and a batch can be taken back', async () => {
  const { id } = await itemOf('kiyi_ligi_1200')
  // This pack starts without codes, so every code counted below comes from the test itself.
  expect(await itemOf('kiyi_ligi_1200')).toMatchObject({ available: 0, disabledReason: 'out-of-stock' })
  const add = (text: string) =>
    asli.call<StockImportCounts>('POST', `/staff/market/items/${id}/stock`, { text, reason })
  // The heading and the empty line are skipped without being counted, and only the first column is
  // read. AAA-1 and BBB-2 are new, the second AAA-1 is a duplicate, and the space makes “C C”
  // invalid.
  expect((await add('kod,tarih\r\nAAA-1,2026\r\n\r\nBBB-2\nAAA-1\nC C\n')).body).toEqual({
    added: 2,
    duplicates: 1,
    invalid: 1,
  })
  // Codes are compared with the stock from earlier imports and not only within one text.
  expect((await add('BBB-2')).body).toEqual({ added: 0, duplicates: 1, invalid: 0 })
  // Byte order mark, quotes, semicolon, tab and bare carriage returns must not hide the two known
  // codes. The three invalid lines are a code with an invisible space inside, a quoted one with a
  // comma, and an empty first column.
  const unreadable = '\uFEFF"AAA-1";1\rBBB-2\t2\rD\u200BD\r"E,E"\r,2026\r'
  expect((await add(unreadable)).body).toEqual({ added: 0, duplicates: 2, invalid: 3 })

  const stock = await asli.call<{ imports: { id: string; added: number }[] }>('GET', `/staff/market/items/${id}/stock`)
  // Imports are listed with the newest first, and those that added nothing are listed too.
  expect(stock.body).toMatchObject({
    available: 2,
    voided: 0,
    imports: [{ added: 0 }, { added: 0 }, { added: 2, available: 2 }],
  })
  // Neither the stock page nor the audit log may repeat a code in plain text.
  expect(JSON.stringify([stock.body, sandbox.platform.world.staff.audit])).not.toContain('AAA-1')
  const batch = stock.body.imports.find(({ added }) => added === 2)!
  await asli.call('POST', `/staff/market/items/${id}/stock/imports/${batch.id}/void`, { reason })
  // Both codes came with that batch, so none are left for sale.
  expect(await itemOf('kiyi_ligi_1200')).toMatchObject({ available: 0 })
})

test('what the provider no longer sells for less goes off sale, and comes back when its price is right', async () => {
  const sku = 'yildiz_kervani_300'
  const item = await itemOf(sku)
  // The stock is null and not a number, since the codes of this pack stay with the provider.
  expect([item.available, await inShop(sku)]).toEqual([null, true])
  // Sends the whole item back with a new price. The icon lies under asset in the answer but is
  // expected at the top level.
  const save = (priceTryKurus: number) =>
    asli.call('PATCH', `/staff/market/items/${item.id}`, {
      ...item,
      kind: 'EPIN',
      source: 'provider',
      icon: item.asset.icon,
      priceTryKurus,
      reason,
    })
  const sync = async () => (await asli.call('POST', '/staff/market/providers/sync', { reason })).body
  // A price below the cost of 6449 is accepted when it is saved. Taking the item off sale is left
  // to the next sync.
  expect((await save(1000)).status).toBe(200)
  expect(await sync()).toMatchObject({ disabled: [item.id], restored: [] })
  expect([await itemOf(sku), await inShop(sku)]).toMatchObject([{ disabledReason: 'cost-above-price' }, false])
  // The new price lies above the cost again, but it is the sync after it that brings the item
  // back.
  await save(9900)
  expect(await sync()).toMatchObject({ disabled: [], restored: [item.id] })
  expect(await inShop(sku)).toBe(true)
})

test('the first codes for ZEL wait for one of the staff, who cannot decide on their own', async () => {
  // Far more than the 350 ZEL that the pack costs, so the order cannot fail for lack of money.
  await controls.setBalance('deniz', 5000)
  const order = (visitor: Visitor) =>
    visitor.call<{ id: string; status: string }>(
      'POST',
      '/market/orders',
      { itemId: names.items.gokyuzu_adalari_80, paymentMethod: 'zel' },
      { 'idempotency-key': `key of ${visitor.ready.user.username}` },
    )
  const { id } = (await order(deniz)).body
  // Five minutes on, the order must still be in review: time alone does not deliver it.
  await controls.setClock(new Date(Date.now() + 5 * 60_000))
  const { body } = await asli.call<{ orders: StaffMarketOrder[] }>('GET', '/staff/market/reviews')
  // The zero says that deniz has not yet received any codes for ZEL, which is what sends this
  // order to the staff.
  expect(body.orders).toMatchObject([{ id, user: { username: 'deniz' }, review: { fulfilledZelEpins: 0 } }])
  expect((await asli.call('POST', `/staff/market/orders/${id}/reject`, { reason })).status).toBe(204)
  expect((await deniz.call('GET', `/market/orders/${id}`)).body).toMatchObject({ failureReason: 'review-rejected' })
  // A decision is final, so a rejected order cannot be approved afterwards.
  expect((await asli.call('POST', `/staff/market/orders/${id}/approve`, { reason })).status).toBe(409)
})

test('a price that nobody meant is refused with its reason', async () => {
  const item = await itemOf('name_violet')
  // The changes come last and so replace what was read from the item.
  const save = (edits: object) =>
    asli.call('PATCH', `/staff/market/items/${item.id}`, {
      ...item,
      icon: 'gift',
      variant: item.asset.variant,
      reason,
      ...edits,
    })
  // An old price of 100 lies below the current 180 and would show a rise as a discount. The answer
  // names the field, so a form can mark it.
  expect((await save({ kind: undefined, oldPriceZel: 100 })).body).toMatchObject({
    message: 'Eski fiyat bugünkünden yüksek olmalı.',
    details: { field: 'oldPriceZel' },
  })
  // A name colour cannot be turned into a badge once it exists.
  expect((await save({ kind: undefined, cosmeticType: 'BADGE', variant: null })).status).toBe(409)
  // The same request with a sensible price goes through, so the refusals above are due to the
  // edits alone.
  expect((await save({ kind: undefined, priceZel: 200 })).status).toBe(200)
})

test('saving a cosmetic again does not create another one', async () => {
  const save = async () => {
    // The item as read has no icon or variant at the top level. Both are taken out of asset and
    // put where saving expects them.
    const { kind: _, asset, ...item } = await itemOf('frame_dusk')
    const body = { ...item, icon: asset.icon ?? 'gift', variant: asset.variant, reason }
    expect((await asli.call('PATCH', `/staff/market/items/${item.id}`, body)).status).toBe(200)
  }
  await controls.setBalance('deniz', 5000)
  const order = { itemId: names.items.frame_dusk, paymentMethod: 'zel' }
  await deniz.call('POST', '/market/orders', order, { 'idempotency-key': 'frame' })
  // A sale raises the sold count and leaves the stock at 7, so the stock is not what remains.
  expect(await itemOf('frame_dusk')).toMatchObject({ stock: 7, sold: 1 })
  await save()
  // Saving must change neither number: the sale is not forgotten and the stock is not topped up.
  expect(await itemOf('frame_dusk')).toMatchObject({ stock: 7, sold: 1 })
})
