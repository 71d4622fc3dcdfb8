/** The market: its showcase, games, catalog and orders. */

import { compareIdStrings } from '@kelva/contract/snowflake'
import { z } from 'zod'
import { sellsCodes } from '../economy/availability'
import { drawArt, isArt } from '../economy/shopArt'
import {
  gameView,
  itemsOfGame,
  itemView,
  liveSlides,
  orderView,
  shownGames,
  shownItems,
  slideView,
} from '../economy/views'
import { wear } from '../economy/wardrobe'
import { body, type Family, id, me, pageLimit, param, query, text } from '../http'
import { invalid, unknown } from '../refusals'
import { requireProof } from './auth'

const CATALOG_PAGE = 60
const CATALOG_PAGE_MAX = 100
const ORDERS_PAGE = 20
const ORDERS_PAGE_MAX = 50
/**
 * Measured after the header has been trimmed.
 */
const KEY_MAX = 200

export const market: Family = (app, platform) => {
  // A function, so that each call reads the world's current economy instead of one captured at
  // registration.
  const economy = () => platform.world.economy
  // One open way of selling codes is enough here, whereas epinOpen on a game's page looks at try
  // alone.
  const hasCodes = () => Object.values(sellsCodes(platform.world)).includes(true)

  app.get('/market/home', (c) => {
    me(c)
    const { world } = platform
    return c.json({
      slides: liveSlides(world).map((slide) => slideView(world, slide)),
      games: hasCodes() ? shownGames(world).map((game) => gameView(world, game)) : [],
      epinTab: hasCodes(),
    })
  })

  app.get('/market/games/:slug', (c) => {
    const own = me(c)
    const game = shownGames(platform.world).find(({ slug }) => slug === param(c, 'slug'))
    if (!game) throw unknown('MARKET_GAME')
    const items = itemsOfGame(platform.world, game.id).map((item) => itemView(platform.world, item, own))
    return c.json({ game: gameView(platform.world, game), items, epinOpen: sellsCodes(platform.world).try })
  })

  /** A cursor names the last item seen and its place, so that the next page begins behind it. */
  app.get('/market/catalog', (c) => {
    const own = me(c)
    const wanted = query(
      c,
      z.object({
        type: z.enum(['cosmetic', 'epin']).optional(),
        featured: z.enum(['1', 'true']).optional(),
        cursor: z
          .string()
          .regex(/^\d+:\d+$/)
          .optional(),
        limit: pageLimit(CATALOG_PAGE, CATALOG_PAGE_MAX),
      }),
    )
    // The filters add up. Items other than cosmetics vanish while no codes are sold, even when the
    // request asks for that type.
    const items = shownItems(platform.world).filter(
      ({ kind, isFeatured }) =>
        (!wanted.type || kind === wanted.type.toUpperCase()) &&
        (!wanted.featured || isFeatured) &&
        (kind === 'COSMETIC' || hasCodes()),
    )
    // With cursor 60:123, the page starts at index 59 if item 123 has moved to index 58, and falls
    // back on index 60 if the item is gone. Without a cursor nothing is found and the page starts
    // at 0.
    const [place = '0', lastId] = wanted.cursor?.split(':') ?? []
    const lastSeen = items.findIndex((item) => item.id === lastId)
    const start = lastSeen < 0 ? Number(place) : lastSeen + 1
    const page = items.slice(start, start + wanted.limit)
    // The place right behind the page, which goes into the next cursor. Once it reaches the end of
    // the list next is null, and so it is for a cursor beyond the end.
    const end = start + page.length
    return c.json({
      items: page.map((item) => itemView(platform.world, item, own)),
      next: end < items.length ? `${end}:${page.at(-1)?.id}` : null,
    })
  })

  // Drawn on request; the picture for an address never changes.
  app.get('/market/art/:shape/:file', (c) => {
    const name = param(c, 'file').replace(/\.svg$/, '')
    const shape = param(c, 'shape')
    // Name and shape come from the address, so both are checked before anything is drawn.
    if (!isArt(name, shape)) return c.notFound()
    const headers = { 'content-type': 'image/svg+xml', 'cache-control': 'public, max-age=86400' }
    return c.body(drawArt(name, shape), 200, headers)
  })

  // ── Orders ──────────────────────────────────────────────────────────────────────────────────────────────────────

  const orderRequest = z.object({
    itemId: id,
    paymentMethod: z.enum(['zel', 'try']),
    termsVersion: z.string().max(32).optional(),
  })
  app.post('/market/orders', async (c) => {
    const own = me(c)
    const request = await body(c, orderRequest)
    const key = c.req.header('idempotency-key')?.trim()
    // The key is required, since the order is placed under it; a blank header counts as missing.
    if (!key || key.length > KEY_MAX) throw invalid('Sipariş anahtarı eksik.', 'Idempotency-Key')
    return c.json(orderView(platform, platform.economy.orders.place(own, request, key)))
  })

  app.get('/market/orders/:id', (c) =>
    c.json(orderView(platform, platform.economy.orders.find(param(c, 'id'), me(c).user.id))),
  )

  app.post('/market/orders/:id/reveal', async (c) => {
    const own = me(c)
    const proof = await body(c, z.object({ password: z.string().min(1).max(200), code: text(20).optional() }))
    const { deliveries } = platform.economy.orders.find(param(c, 'id'), own.user.id)
    // Has to stay ahead of the loop, so that a refused proof neither marks a delivery as viewed
    // nor returns its code.
    requireProof(platform, own, proof)
    for (const delivery of deliveries) delivery.viewed = true
    return c.json({ codes: deliveries.map(({ id: deliveryId, code }) => ({ id: deliveryId, code })) })
  })

  app.get('/users/@me/orders', (c) => {
    const { id: userId } = me(c).user
    const { before, limit } = query(
      c,
      z.object({ before: id.optional(), limit: pageLimit(ORDERS_PAGE, ORDERS_PAGE_MAX) }),
    )
    // Ids order the list, highest first, and before excludes the order it names. With a limit of
    // 20 and 21 matches, next is the id of the 20th order; with 20 matches it is null.
    const older = [...economy().orders.values()]
      .filter((order) => order.userId === userId && (!before || compareIdStrings(order.id, before) < 0))
      .sort((a, b) => compareIdStrings(b.id, a.id))
    const orders = older.slice(0, limit).map((order) => orderView(platform, order))
    return c.json({ orders, next: older.length > limit ? orders.at(-1)?.id : null })
  })

  app.post('/users/@me/inventory/:itemId/equip', async (c) => {
    // The strict schema refuses a body with further keys.
    const { equipped } = await body(c, z.strictObject({ equipped: z.boolean() }))
    wear(platform.world, me(c), param(c, 'itemId'), equipped)
    return c.body(null, 204)
  })
}
