/** The platform's own codes: how they come in, how many are left, and what the provider's prices do to the rest. */

import type { Snowflake } from '@kelva/contract/records'
import type { PriceSyncResult, StockImportCounts } from '@kelva/contract/staff/market'
import type { Platform } from '../platform'
import { invalid } from '../refusals'
import { productOf } from './availability'
import type { CodeBatch, ShopItem } from './state'

const CODES_MAX = 5000
const HEADING = /^(kod|code)$/i
/** No invisible characters: nobody could type them, and copies of the same code would count as different. */
const CODE = /^[^\s\p{C}"]+$/u

/** The codes in a pasted list or a file: one a line; if there are several columns, from the first. */
function codesIn(text: string): string[] {
  const cells = text
    .split(/\r\n?|\n/)
    .filter((line) => line.trim())
    .map((line) => (line.split(/[,;\t]/)[0] ?? '').trim().replace(/^"(.*)"$/, '$1'))
  return HEADING.test(cells[0] ?? '') ? cells.slice(1) : cells
}

export function importCodes(platform: Platform, item: ShopItem, actorId: Snowflake, text: string): StockImportCounts {
  const { world } = platform
  const given = codesIn(text)
  if (given.length > CODES_MAX) throw invalid('Bir seferde en fazla 5.000 kod eklenebilir.', 'text')
  const known = new Set(
    [...world.economy.items.values()].flatMap(({ batches }) => batches.flatMap((one) => [...one.codes])),
  )
  const fresh = new Set<string>()
  const counts = { added: 0, duplicates: 0, invalid: 0 }
  for (const code of given) {
    if (!CODE.test(code)) counts.invalid += 1
    else if (known.has(code) || fresh.has(code)) counts.duplicates += 1
    else fresh.add(code)
  }
  counts.added = fresh.size
  item.batches.push({ id: world.newId(), createdAt: world.now(), actorId, ...counts, codes: fresh, voided: 0 })
  item.codes.push(...fresh)
  return counts
}

export const leftOf = ({ codes }: ShopItem, batch: CodeBatch): number =>
  codes.filter((code) => batch.codes.has(code)).length

export function voidBatch(item: ShopItem, batch: CodeBatch) {
  batch.voided += leftOf(item, batch)
  item.codes = item.codes.filter((code) => !batch.codes.has(code))
}

/** Takes off sale what the provider no longer sells, or sells dearer than the platform; what is right again comes back. */
export function syncPrices({ world }: Platform): PriceSyncResult {
  const result: PriceSyncResult = { checked: 0, disabled: [], restored: [] }
  for (const item of world.economy.items.values()) {
    if (!item.providerSku) continue
    result.checked += 1
    const product = productOf(world, item)
    const isTooDear = product && product.costTryKurus > (item.priceTryKurus ?? 0)
    const reason = !product ? 'product-gone' : isTooDear ? 'cost-above-price' : null
    if (reason && !item.paused) result.disabled.push(item.id)
    if (!reason && item.paused) result.restored.push(item.id)
    item.paused = reason && { at: item.paused?.at ?? world.now(), reason }
  }
  return result
}
