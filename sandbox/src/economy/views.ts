/** The records of the market as one person sees them. */
import type {
  MarketGame,
  MarketImage,
  MarketItem,
  MarketOrder,
  MarketSlide,
} from '../../../apps/web/src/core/domain/market'
import type { Platform } from '../platform'
import type { Account, World } from '../state'
import { liraBlock, stockLeft, zelBlock } from './availability'
import { ART_WIDTHS, type ArtShape } from './shopArt'
import type { OrderState, ShopGame, ShopItem, ShopSlide } from './state'

const artUrl = (world: World, art: string, shape: ArtShape) => `${world.origin}/api/v1/market/art/${shape}/${art}.svg`

function image(world: World, art: string | null, shape: ArtShape): MarketImage | null {
  if (!art) return null
  const url = artUrl(world, art, shape)
  return { url, srcSet: ART_WIDTHS.map((width) => `${url}?w=${width} ${width}w`).join(', ') }
}

export const itemsOfGame = (world: World, gameId: string) =>
  [...world.economy.items.values()].filter((item) => item.gameId === gameId)

export function gameView(world: World, { art, ...game }: ShopGame): MarketGame {
  const items = itemsOfGame(world, game.id)
  return {
    ...game,
    poster: image(world, art, 'poster'),
    banner: image(world, art, 'banner'),
    logoUrl: artUrl(world, art, 'logo'),
    chips: {
      zel: items.some(({ priceZel }) => priceZel !== null),
      discount: items.some((item) => item.oldPriceTryKurus !== null || item.oldPriceZel !== null),
      new: items.some(({ badges }) => badges.includes('NEW')),
    },
  }
}

export const slideView = (world: World, { art, ...slide }: ShopSlide): MarketSlide => ({
  ...slide,
  image: image(world, art, 'slide'),
})

export function itemView(world: World, item: ShopItem, account: Account): MarketItem {
  const { id, sku, kind, cosmeticType, variant, icon, name, description, badges, amountLabel, availableUntil } = item
  const { priceZel, oldPriceZel, priceTryKurus, oldPriceTryKurus } = item
  const purse = world.economy.purseOf(account.user.id)
  const game = world.economy.games.get(item.gameId ?? '')
  return {
    id,
    sku,
    kind,
    cosmeticType,
    name,
    description,
    priceZel,
    oldPriceZel,
    priceTryKurus,
    oldPriceTryKurus,
    badges,
    amountLabel,
    asset: { variant, icon },
    stockLeft: stockLeft(world, item),
    availableUntil: availableUntil === null ? null : world.iso(availableUntil),
    owned: purse.owned.has(item.id),
    equipped: [...purse.worn.values()].includes(item.id),
    blocked: zelBlock(world, item, { account, purse }),
    tryBlocked: liraBlock(world, item, { account, purse }),
    game: game ? gameView(world, game) : null,
    image: image(world, item.art, 'pack'),
  }
}

export function orderView({ world, siteAddress }: Platform, order: OrderState): MarketOrder {
  const { id, status, totalTryKurus, totalZel, method, paymentToken, failureReason, invoiceStatus, termsVersion } =
    order
  const item = world.economy.items.get(order.itemId)
  return {
    id,
    status,
    items: item ? [{ item: { id: item.id, name: item.name, kind: item.kind, amountLabel: item.amountLabel } }] : [],
    totalTryKurus,
    totalZel,
    paymentMethod: method === 'try' ? 'TRY' : 'ZEL',
    payment: status === 'PAYMENT_PENDING' ? { url: `${siteAddress}/api/v1/market/pay/${paymentToken}` } : null,
    failureReason,
    invoiceStatus,
    deliveries: order.deliveries.map(({ id: deliveryId, viewed }) => ({ id: deliveryId, viewed })),
    termsVersion,
    createdAt: world.iso(order.createdAt),
  }
}
