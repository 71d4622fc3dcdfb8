/** The records of the market as one person sees them. */
import type { MarketGame, MarketImage, MarketItem, MarketOrder, MarketSlide } from '@kelva/contract/market'
import { LIVE_SLIDES_MAX } from '@kelva/contract/staff/market'
import type { Platform } from '../platform'
import type { Account, World } from '../state'
import { isShown, liraBlock, stockLeft, zelBlock } from './availability'
import { ART_WIDTHS, type ArtShape } from './shopArt'
import type { OrderState, ShopGame, ShopItem, ShopSlide } from './state'

const artUrl = (art: string, shape: ArtShape) => `/api/v1/market/art/${shape}/${art}.svg`

/**
 * Each width becomes one candidate of the `srcSet`: 320 would give the address with `?w=320`,
 * followed by `320w`. Without a drawing there is no image at all.
 */
function image(art: string | null, shape: ArtShape): MarketImage | null {
  if (!art) return null
  const url = artUrl(art, shape)
  return { url, srcSet: ART_WIDTHS.map((width) => `${url}?w=${width} ${width}w`).join(', ') }
}

/** An uploaded picture comes in one size. */
const picture = (url: string | null): MarketImage | null => (url ? { url, srcSet: null } : null)

/**
 * Sorts a copy. Equal positions keep the order in which they came, since the sort is stable.
 */
const inOrder = <Thing extends { position: number }>(things: Iterable<Thing>) =>
  [...things].sort((a, b) => a.position - b.position)

/** What people find in the market. */
export const shownItems = (world: World) => inOrder(world.economy.items.values()).filter((item) => isShown(world, item))
/**
 * The second sort puts featured games first and, being stable, keeps the order by position within
 * both groups: with only the game at position 2 featured, 1, 2, 3 becomes 2, 1, 3.
 */
export const shownGames = ({ economy }: World) =>
  inOrder(economy.games.values())
    .filter(({ enabled }) => enabled)
    .sort((a, b) => Number(b.isFeatured) - Number(a.isFeatured))
export const itemsOfGame = (world: World, gameId: string) => shownItems(world).filter((item) => item.gameId === gameId)

/**
 * The start is included and the end is not: from 100 to 200 a slide is live at 100 and at 199, but
 * not at 200. A null start counts as already begun, a null end as never reached.
 */
export const isLive = ({ enabled, startsAt, endsAt }: ShopSlide, now: number): boolean =>
  enabled && (startsAt ?? now) <= now && (endsAt ?? Number.POSITIVE_INFINITY) > now
/**
 * Filters before it cuts, so that slides that are off or out of their time take no place from live
 * ones. Beyond the limit, those with the highest positions drop out.
 */
export const liveSlides = (world: World) =>
  inOrder(world.economy.slides.values())
    .filter((slide) => isLive(slide, world.now()))
    .slice(0, LIVE_SLIDES_MAX)

/**
 * An uploaded picture wins over the drawing, separately for each shape. The logo is a bare
 * address, not an image with a `srcSet`.
 */
export const gamePictures = ({ art, pictures }: ShopGame) => ({
  poster: picture(pictures.poster) ?? image(art, 'poster'),
  banner: picture(pictures.banner) ?? image(art, 'banner'),
  logoUrl: pictures.logo ?? (art && artUrl(art, 'logo')),
})

/**
 * The chips look only at items that are shown now, so a discount on a hidden package does not
 * count, and a game without shown items has none. A former price in either currency is enough for
 * `discount`.
 */
export function gameView(world: World, game: ShopGame): MarketGame {
  const { id, slug, name, tagline, platformNote, description, howTo } = game
  const items = itemsOfGame(world, id)
  return {
    id,
    slug,
    name,
    tagline,
    platformNote,
    description,
    howTo,
    ...gamePictures(game),
    chips: {
      zel: items.some(({ priceZel }) => priceZel !== null),
      discount: items.some((item) => item.oldPriceTryKurus !== null || item.oldPriceZel !== null),
      new: items.some(({ badges }) => badges.includes('NEW')),
    },
  }
}

export const slidePicture = (slide: ShopSlide) => picture(slide.picture) ?? image(slide.art, 'slide')

export function slideView(world: World, slide: ShopSlide): MarketSlide {
  const { id, title, subtitle, cta, targetType, targetId } = slide
  return { id, title, subtitle, cta, to: pageOf(world, targetType, targetId ?? ''), image: slidePicture(slide) }
}

/**
 * The id may belong to an item or a game. An item with a game leads to that game's page with its
 * package selected, and a game's id to the page alone. Whatever has no game, such as a cosmetic,
 * falls through to the cosmetics tab.
 */
function pageOf({ economy }: World, targetType: ShopSlide['targetType'], targetId: string): string {
  if (targetType === 'QUEST') return '/market?tab=quests'
  const item = economy.items.get(targetId)
  const game = economy.games.get(item?.gameId ?? targetId)
  if (!game) return `/market?tab=cosmetics&item=${targetId}`
  return `/market/games/${game.slug}${item ? `?package=${item.id}` : ''}`
}

export const itemPicture = (item: ShopItem) => picture(item.picture) ?? image(item.art, 'pack')

export function itemView(world: World, item: ShopItem, account: Account): MarketItem {
  const { id, sku, kind, cosmeticType, variant, icon, name, description, badges, amountLabel, availableUntil } = item
  const { priceZel, oldPriceZel, priceTryKurus, oldPriceTryKurus } = item
  // `purseOf` creates and stores an empty purse for somebody who has none yet, so even looking at
  // an item can add to the state.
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
    image: itemPicture(item),
  }
}

export function orderView({ world, siteAddress }: Platform, order: OrderState): MarketOrder {
  const { id, status, totalTryKurus, totalZel, method, paymentToken, failureReason, invoiceStatus, termsVersion } =
    order
  const item = world.economy.items.get(order.itemId)
  // The payment address contains the order's token and is given out only while the payment is
  // pending. Deliveries carry their id and whether they were viewed, but not the code. An item
  // that is gone leaves `items` empty.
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
