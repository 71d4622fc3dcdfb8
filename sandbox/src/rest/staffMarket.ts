/** The market from behind its counter: what is sold, its codes, the storefront, quests and orders. */

import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import {
  CosmeticItemInput,
  EpinCodeImportInput,
  EpinGameInput,
  EpinItemInput,
  MarketSlideInput,
  OrdersQuery,
  QuestInput,
  QuestVerifyRequest,
} from '@kelva/contract/staff/commerceRequests'
import type { StaffAuditAction, StaffAuditTarget } from '@kelva/contract/staff/governance'
import { PROVIDER_KINDS, type ProviderSummary } from '@kelva/contract/staff/market'
import { ReasonRequest } from '@kelva/contract/staff/requests'
import type { Context } from 'hono'
import type { z } from 'zod'
import {
  isOwnStock,
  soldOf,
  staffGameView,
  staffItemView,
  staffOrderView,
  staffQuestView,
  staffSlideView,
  stockView,
} from '../economy/staffViews'
import type { QuestState, ShopGame, ShopItem, ShopSlide } from '../economy/state'
import { importCodes, syncPrices, voidBatch } from '../economy/stock'
import { body, type Env, type Family, param, query } from '../http'
import { conflict, forbidden, Refusal, unknown } from '../refusals'
import type { Account } from '../state'
import { newPicture } from './attachments'

/**
 * Turns an ISO instant into milliseconds, the form the state keeps. Null stays null and means no
 * limit was given.
 */
const time = (instant: string | null) => (instant === null ? null : Date.parse(instant))

/**
 * Items, games, slides and quests share one pattern: a save function takes null to create or the
 * record found by id to update, builds a complete new record, stores it under its id, logs it and
 * returns the staff view. A PATCH therefore replaces the record, and what the input doesn't carry
 * has to be copied from current by hand.
 */
export const staffMarket: Family = (app, platform) => {
  const economy = () => platform.world.economy
  const look = (c: Context<Env>) => platform.staff.enter(c, 'economy.view')
  const change = (c: Context<Env>) => platform.staff.change(c, 'market.manage')

  // Reads the path parameter called id, so a route that uses it must have :id in its path.
  const find = <Thing>(things: ReadonlyMap<string, Thing>, c: Context<Env>): Thing => {
    const found = things.get(param(c, 'id'))
    if (!found) throw new Refusal(404, 'NOT_FOUND', 'Bulunamadı.')
    return found
  }
  // more is spread last, so a key called reason in it would replace the given one.
  const log = (
    actor: Account,
    action: StaffAuditAction,
    type: StaffAuditTarget,
    { id, label }: { id: string; label: string },
    reason: string,
    more: object = {},
  ) => platform.staff.log(actor, action, { type, id, label }, { reason, ...more })

  // ── Items ───────────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/staff/market/items', (c) => {
    look(c)
    // Sorts a copy; the map keeps its own order.
    const items = [...economy().items.values()].sort((a, b) => a.position - b.position)
    return c.json({ items: items.map((item) => staffItemView(platform.world, item)) })
  })

  // own lets an item keep its code when it is saved again. For a new item it is undefined, which
  // equals no id, so each item counts.
  const requireNewSku = (sku: string, own?: Snowflake) => {
    const isTaken = [...economy().items.values()].some((item) => item.sku === sku && item.id !== own)
    if (isTaken) throw conflict('Bu kod başka bir üründe kullanılıyor.', undefined, 'sku')
  }

  // Builds everything but the id. The request's reason is taken out here so that it isn't stored
  // with the item.
  const itemFields = (actor: Account, current: ShopItem | null, given: ItemInput): Omit<ShopItem, 'id'> => {
    const { featured, imageAttachmentId, reason: _, ...plain } = given
    // What the form doesn't carry and an update must not lose, above all the codes and their
    // batches. It is spread after the input, so these values win.
    const kept = {
      codes: current?.codes ?? [],
      batches: current?.batches ?? [],
      art: current?.art ?? null,
      paused: current?.paused ?? null,
      picture: newPicture(platform, actor, imageAttachmentId, current?.picture ?? null),
      isFeatured: featured,
    }
    // Only the input for codes has a kind, so its absence marks a cosmetic, and TypeScript narrows
    // the type by the same test.
    if (!('kind' in plain)) {
      // NO_CODES comes first so that later spreads can override it. On stock: 100 entered with 30
      // sold stores 70, 20 entered with 30 sold stores 0 instead of -10, and null stays null.
      return {
        ...NO_CODES,
        ...plain,
        ...kept,
        kind: 'COSMETIC',
        // The staff enter how many there are in total; stored is how many of them are left.
        stock: plain.stock && Math.max(0, plain.stock - (current ? soldOf(platform.world, current) : 0)),
        availableFrom: time(plain.availableFrom),
        availableUntil: time(plain.availableUntil),
      }
    }
    const { source, ...epin } = plain
    // source isn't stored; it only decides whether providerSku is kept. With any source but
    // 'provider' a null is stored, even if the form sent a value.
    return { ...NO_COSMETIC, ...epin, ...kept, providerSku: source === 'provider' ? epin.providerSku : null }
  }

  const saveItem = async (c: Context<Env>, current: ShopItem | null) => {
    const actor = change(c)
    // The kind has to be known before a schema can be chosen. Hono keeps a body it has read, so it
    // can be read again for the validation. Any kind other than 'EPIN' is checked as a cosmetic.
    const { kind } = (await c.req.json()) as { kind?: unknown }
    const given = kind === 'EPIN' ? await body(c, EpinItemInput) : await body(c, CosmeticItemInput)
    requireNewSku(given.sku, current?.id)
    // An item of codes has null as its cosmeticType, so this also refuses to turn one into a
    // cosmetic.
    if (current && 'cosmeticType' in given && given.cosmeticType !== current.cosmeticType) {
      throw conflict('Sahipleri bu türle kullanıyor; tür değişemez.', undefined, 'cosmeticType')
    }
    // Taken before the new record enters the map, so the log can set old against new. For a new
    // item it is null, and the log gets neither.
    const old = current && staffItemView(platform.world, current)
    const item = { id: current?.id ?? platform.world.newId(), ...itemFields(actor, current, given) }
    economy().items.set(item.id, item)
    log(actor, current ? 'MARKET_ITEM_UPDATE' : 'MARKET_ITEM_CREATE', 'MARKET_ITEM', named(item), given.reason, {
      ...(old && { old, new: staffItemView(platform.world, item) }),
    })
    return c.json(staffItemView(platform.world, item))
  }
  app.post('/staff/market/items', (c) => saveItem(c, null))
  app.patch('/staff/market/items/:id', (c) => saveItem(c, find(economy().items, c)))

  // ── Codes ───────────────────────────────────────────────────────────────────────────────────────────────────────

  const ownStockItem = (c: Context<Env>) => {
    const item = find(economy().items, c)
    if (!isOwnStock(item)) throw conflict('Bu ürünün kendi kod stoğu yok.')
    return item
  }
  app.get('/staff/market/items/:id/stock', (c) => {
    look(c)
    return c.json(stockView(platform, ownStockItem(c)))
  })
  app.post('/staff/market/items/:id/stock', async (c) => {
    const actor = change(c)
    const item = ownStockItem(c)
    const { text, reason } = await body(c, EpinCodeImportInput)
    // The counts go into both the log and the reply, so a field added to them shows up in both.
    const counts = importCodes(platform, item, actor.user.id, text)
    // Never the codes themselves.
    log(actor, 'EPIN_STOCK_IMPORT', 'MARKET_ITEM', named(item), reason, counts)
    return c.json(counts)
  })
  app.post('/staff/market/items/:id/stock/imports/:importId/void', async (c) => {
    const actor = change(c)
    const item = ownStockItem(c)
    const { reason } = await body(c, ReasonRequest)
    // Looks among this item's batches alone, so the id of another item's import gives 404.
    const batch = item.batches.find(({ id }) => id === param(c, 'importId'))
    if (!batch) throw new Refusal(404, 'NOT_FOUND', 'Bulunamadı.')
    // Must come before the log line, which reads batch.voided.
    voidBatch(item, batch)
    log(actor, 'EPIN_STOCK_VOID', 'MARKET_ITEM', named(item), reason, { voided: batch.voided })
    return c.body(null, 204)
  })

  // ── Providers ───────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/staff/market/providers', (c) => {
    look(c)
    return c.json({
      providers: PROVIDER_KINDS.map((kind) => ({ kind, code: 'mock', mock: true })),
      codeKeyReady: true,
      products: economy().products,
    } satisfies ProviderSummary)
  })
  app.post('/staff/market/providers/sync', async (c) => {
    const actor = change(c)
    const { reason } = await body(c, ReasonRequest)
    // The sync takes no single item, so it is logged without a target, through staff.log directly
    // instead of the helper above.
    const result = syncPrices(platform)
    platform.staff.log(actor, 'MARKET_PRICE_SYNC', null, { reason, ...result })
    return c.json(result)
  })

  // ── Games ───────────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/staff/market/games', (c) => {
    look(c)
    const games = [...economy().games.values()].sort((a, b) => a.position - b.position)
    return c.json({ games: games.map((game) => staffGameView(platform.world, game)) })
  })
  const saveGame = async (c: Context<Env>, current: ShopGame | null) => {
    const actor = change(c)
    const { reason, featured, logoAttachmentId, posterAttachmentId, bannerAttachmentId, ...plain } = await body(
      c,
      EpinGameInput,
    )
    // Leaves out the game being saved by comparing objects, which works because current is the
    // record found in the map. On create it is null and each game counts.
    const isTaken = [...economy().games.values()].some((game) => game.slug === plain.slug && game !== current)
    if (isTaken) throw conflict('Bu kısa ad başka bir oyunda kullanılıyor.', undefined, 'slug')
    const pictures = current?.pictures
    // The form has no art, so it is carried over. Each of the three pictures is settled on its own
    // from its attachment id and the picture the game has now.
    const game: ShopGame = {
      ...plain,
      id: current?.id ?? platform.world.newId(),
      art: current?.art ?? null,
      isFeatured: featured,
      pictures: {
        logo: newPicture(platform, actor, logoAttachmentId, pictures?.logo ?? null),
        poster: newPicture(platform, actor, posterAttachmentId, pictures?.poster ?? null),
        banner: newPicture(platform, actor, bannerAttachmentId, pictures?.banner ?? null),
      },
    }
    economy().games.set(game.id, game)
    log(actor, current ? 'MARKET_GAME_UPDATE' : 'MARKET_GAME_CREATE', 'MARKET_GAME', named(game), reason)
    return c.json(staffGameView(platform.world, game))
  }
  app.post('/staff/market/games', (c) => saveGame(c, null))
  app.patch('/staff/market/games/:id', (c) => saveGame(c, find(economy().games, c)))

  // ── The storefront ──────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/staff/market/slides', (c) => {
    look(c)
    const slides = [...economy().slides.values()].sort((a, b) => a.position - b.position)
    return c.json({ slides: slides.map((slide) => staffSlideView(platform.world, slide)) })
  })
  const saveSlide = async (c: Context<Env>, current: ShopSlide | null) => {
    const actor = change(c)
    const { reason, imageAttachmentId, startsAt, endsAt, ...plain } = await body(c, MarketSlideInput)
    const { targetType, targetId } = plain
    // A target type other than GAME is looked up among the items.
    const targets = targetType === 'GAME' ? economy().games : economy().items
    // A slide whose target has been deleted can still be hidden.
    const isLeft = current?.targetId === targetId && !plain.enabled
    if (targetId && !isLeft && !targets.has(targetId)) throw unknown(targetType === 'GAME' ? 'MARKET_GAME' : 'PRODUCT')
    const slide: ShopSlide = {
      ...plain,
      id: current?.id ?? platform.world.newId(),
      art: current?.art ?? null,
      picture: newPicture(platform, actor, imageAttachmentId, current?.picture ?? null),
      startsAt: time(startsAt),
      endsAt: time(endsAt),
    }
    economy().slides.set(slide.id, slide)
    log(actor, current ? 'MARKET_SLIDE_UPDATE' : 'MARKET_SLIDE_CREATE', 'MARKET_SLIDE', titled(slide), reason)
    return c.json(staffSlideView(platform.world, slide))
  }
  app.post('/staff/market/slides', (c) => saveSlide(c, null))
  app.patch('/staff/market/slides/:id', (c) => saveSlide(c, find(economy().slides, c)))
  app.delete('/staff/market/slides/:id', async (c) => {
    const actor = change(c)
    const slide = find(economy().slides, c)
    const { reason } = await body(c, ReasonRequest)
    // The constant still holds the slide after it has left the map, which is where the log gets
    // its title.
    economy().slides.delete(slide.id)
    log(actor, 'MARKET_SLIDE_DELETE', 'MARKET_SLIDE', titled(slide), reason)
    return c.body(null, 204)
  })

  // ── Quests ──────────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/staff/market/quests', (c) => {
    look(c)
    return c.json({ quests: [...economy().quests.values()].map((quest) => staffQuestView(platform.world, quest)) })
  })
  const saveQuest = async (c: Context<Env>, current: QuestState | null) => {
    const actor = change(c)
    const { reason, startsAt, endsAt, ...plain } = await body(c, QuestInput)
    // Both are zero for a new quest. They are put after the input in the record, so an edit can't
    // reset what has been paid.
    const { spentZel = 0, paidClaims = 0 } = current ?? {}
    if (paidClaims > 0 && plain.goalType !== current?.goalType) {
      throw conflict('Ödeme yapılmış bir görevin hedef türü değişemez.', undefined, 'goalType')
    }
    // A budget equal to what was spent is allowed; the quest is then closed by the next step if it
    // has a reward.
    if (plain.budgetZel < spentZel) throw conflict('Bütçe ödenenin altına inemez.', undefined, 'budgetZel')
    // A quest is used up when the rest can't pay one more reward. With a budget of 1000, 950 spent
    // and a reward of 100, 50 is left and it closes, keeping an earlier closing time if it has
    // one. Raising the budget to 1100 leaves 150, so closedAt becomes null and it is open again.
    const isUsedUp = plain.budgetZel - spentZel < plain.rewardZel
    const quest: QuestState = {
      ...plain,
      id: current?.id ?? platform.world.newId(),
      startsAt: Date.parse(startsAt),
      endsAt: Date.parse(endsAt),
      spentZel,
      paidClaims,
      closedAt: isUsedUp ? (current?.closedAt ?? platform.now()) : null,
    }
    economy().quests.set(quest.id, quest)
    log(actor, current ? 'QUEST_UPDATE' : 'QUEST_CREATE', 'QUEST', titled(quest), reason)
    return c.json(staffQuestView(platform.world, quest))
  }
  app.post('/staff/market/quests', (c) => saveQuest(c, null))
  app.patch('/staff/market/quests/:id', (c) => saveQuest(c, find(economy().quests, c)))
  app.post('/staff/market/quests/:id/verify', async (c) => {
    const actor = change(c)
    const quest = find(economy().quests, c)
    const { username, reason } = await body(c, QuestVerifyRequest)
    const account = platform.world.accountByName(username)
    // Asks for the exact spelling: an account whose username differs in any character is refused.
    // A missing account gives undefined here and is refused by the same test.
    if (account?.user.username !== username) throw unknown('USER')
    // Quests with other goals can't be completed by hand from here.
    if (quest.goalType !== 'MANUAL_VERIFY') throw conflict('Bu görev ekip onayıyla tamamlanmıyor.')
    platform.economy.quests.complete(quest, account.user.id)
    log(actor, 'QUEST_VERIFY', 'QUEST', titled(quest), reason, { username })
    return c.body(null, 204)
  })

  // ── Orders ──────────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/staff/market/reviews', (c) => {
    look(c)
    // Comes whole, without paging, in the order the orders were added to the map.
    const waiting = [...economy().orders.values()].filter(({ status }) => status === 'MANUAL_REVIEW')
    return c.json({ orders: waiting.map((order) => staffOrderView(platform.world, order)) })
  })
  app.get('/staff/market/orders', (c) => {
    look(c)
    const { userId, before, limit } = query(c, OrdersQuery)
    // Newest first, with before exclusive. The ids are numbers in strings, so they need their own
    // comparison: plain string order would put "9" after "10".
    const found = [...economy().orders.values()]
      .filter((order) => (!userId || order.userId === userId) && (!before || compareIdStrings(order.id, before) < 0))
      .sort((a, b) => compareIdStrings(b.id, a.id))
    const orders = found.slice(0, limit).map((order) => staffOrderView(platform.world, order))
    // Filtering isn't cut to the limit, so found tells whether more remain. With a limit of 20, 21
    // matches give the id of the 20th as the cursor, and 20 matches give null.
    return c.json({ orders, next: found.length > limit ? orders.at(-1)?.id : null })
  })
  // Registers two routes that share the same checks; they differ in the decision passed on and in
  // the action logged.
  for (const decision of ['approve', 'reject'] as const) {
    app.post(`/staff/market/orders/:id/${decision}`, async (c) => {
      const actor = change(c)
      const order = find(economy().orders, c)
      const { reason } = await body(c, ReasonRequest)
      if (order.userId === actor.user.id)
        throw forbidden('Kendi siparişini karara bağlayamazsın.', 'CONFLICT_OF_INTEREST')
      // Checked after the body has been awaited, so an order decided in the meantime is refused
      // and not decided twice.
      if (order.status !== 'MANUAL_REVIEW') throw conflict('Bu sipariş artık inceleme beklemiyor.')
      platform.economy.orders.decide(order, decision)
      const action = decision === 'approve' ? 'MARKET_REVIEW_APPROVE' : 'MARKET_REVIEW_REJECT'
      // An order has no name to show, so its id doubles as the label.
      log(actor, action, 'MARKET_ORDER', { id: order.id, label: order.id }, reason)
      return c.body(null, 204)
    })
  }
}

/**
 * The inputs as they are after zod has parsed them, which is the form itemFields receives.
 */
type ItemInput = z.output<typeof CosmeticItemInput> | z.output<typeof EpinItemInput>

/** Fields of codes that cosmetics don't have. */
const NO_CODES = {
  priceTryKurus: null,
  oldPriceTryKurus: null,
  costTryKurus: null,
  providerSku: null,
  gameId: null,
  lowStockThreshold: 0,
} as const

/** Fields of cosmetics that codes don't have. */
const NO_COSMETIC = {
  cosmeticType: null,
  variant: null,
  stock: null,
  availableFrom: null,
  availableUntil: null,
  // Buying codes for lira always requires an adult, so the item needs no limit.
  minAge: 0,
} as const

/**
 * Gives the log helper its id and label; the label is the tr text whatever language the actor
 * uses. Being constants below their users is fine, since the handlers run only after the module
 * has loaded.
 */
const named = ({ id, name }: ShopItem | ShopGame) => ({ id, label: name.tr })
/**
 * The same for records that have a title instead of a name.
 */
const titled = ({ id, title }: ShopSlide | QuestState) => ({ id, label: title.tr })
