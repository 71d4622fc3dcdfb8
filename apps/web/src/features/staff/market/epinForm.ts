/** What the editors of codes share: prices typed as text, and the check before saving. */
import type { StaffMarketItem } from '@kelva/contract/staff/market'
import {
  attachmentMember,
  type ImageFieldValue,
  isWritten,
  kurusToText,
  NO_TEXT,
  storefrontDefaults,
  typedPrice,
} from '../storefront/values'
import { isSku } from './ItemFields'

const KURUS_MIN = 100

/** The values of an item, or those of a new one. */
export const epinStart = (item: StaffMarketItem | null, fresh: { enabled: boolean; position: number }) => ({
  sku: item?.sku ?? '',
  name: item?.name ?? NO_TEXT,
  description: item?.description ?? NO_TEXT,
  icon: item?.asset.icon ?? 'gamepad',
  providerSku: item?.providerSku ?? null,
  gameId: item?.gameId ?? null,
  priceZel: item?.priceZel ?? null,
  lowStockThreshold: item?.lowStockThreshold ?? 5,
  enabled: item?.enabled ?? fresh.enabled,
  featured: item?.featured ?? false,
  position: item?.position ?? fresh.position,
  ...storefrontDefaults(item),
  // As they are typed.
  price: kurusToText(item?.priceTryKurus),
  cost: kurusToText(item?.costTryKurus),
  oldPrice: kurusToText(item?.oldPriceTryKurus),
  image: null as ImageFieldValue,
})
export type EpinForm = ReturnType<typeof epinStart>

/** The prices of a form in kuruş; null for an invalid or missing one. */
export const pricesOf = ({ price, cost, oldPrice }: EpinForm) => ({
  price: typedPrice(price),
  cost: typedPrice(cost),
  oldPrice: typedPrice(oldPrice),
})

/** An old price must be higher than the present one. */
export function isOldPriceFit(form: EpinForm): boolean {
  const { price, oldPrice } = pricesOf(form)
  return form.oldPrice.trim() === '' || (oldPrice !== null && price !== null && oldPrice > price)
}

export function isEpinComplete(form: EpinForm): boolean {
  const { price } = pricesOf(form)
  const { priceZel, oldPriceZel } = form
  const isOldZelFit = oldPriceZel === null || (priceZel !== null && oldPriceZel > priceZel)
  return (
    isSku(form.sku) &&
    isWritten(form.name) &&
    price !== null &&
    price >= KURUS_MIN &&
    isOldPriceFit(form) &&
    isOldZelFit
  )
}

/** The part of the request that both editors send. */
export function epinBody(form: EpinForm) {
  const { price: _, cost: __, oldPrice: ___, image, ...plain } = form
  const { price, oldPrice } = pricesOf(form)
  return {
    ...plain,
    kind: 'EPIN',
    priceTryKurus: price,
    oldPriceTryKurus: oldPrice,
    ...attachmentMember('imageAttachmentId', image),
  }
}
