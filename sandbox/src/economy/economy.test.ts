// @vitest-environment node

import type { PendingRating, RatingForm } from '@kelva/contract/arena'
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@kelva/contract/durations'
import {
  type LedgerEntry,
  MARKET_TERMS_VERSION,
  type MarketItem,
  type MarketOrder,
  type Quest,
  type WalletSummary,
} from '@kelva/contract/market'
import { GatewayOp } from '@kelva/contract/protocol'
import { beforeEach, describe, expect, test } from 'vitest'
import { Refusal } from '../refusals'
import { controls, names, sandbox, signIn } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE, SAMPLE_PASSWORD } from '../world'
import { dayOf } from './calendar'

beforeEach(async () => {
  // Days count here, and none of them ends in the middle of a test. More than a few hours must not pass before it begins,
  // since what the sample people have just done counts, too.
  const now = Date.now()
  // Started at 23:20, the tests run from 00:20 of the next day; started at 22:30, they keep the
  // real time.
  await controls.setClock(new Date(dayOf(now) === dayOf(now + HOUR_MS) ? now : now + HOUR_MS))
})

/** Moves the clock forward, so that everything due by then happens. */
const wait = (ms: number) => controls.setClock(new Date(sandbox.platform.now() + ms))

const wallet = async (who: Visitor) => (await who.call<WalletSummary>('GET', '/users/@me/wallet')).body
const order = async (who: Visitor, id: string) => (await who.call<MarketOrder>('GET', `/market/orders/${id}`)).body
/**
 * The key goes out as the idempotency key, so two calls with the same key stand for one attempt to
 * buy. `more` is spread last and can therefore replace any other field, which is how a test sends
 * an outdated termsVersion.
 */
const buy = (who: Visitor, sku: string, paymentMethod: 'zel' | 'try', key: string, more = {}) => {
  const termsVersion = paymentMethod === 'try' ? MARKET_TERMS_VERSION : undefined
  const request = { itemId: names.items[sku], paymentMethod, termsVersion, ...more }
  return who.call<MarketOrder>('POST', '/market/orders', request, { 'idempotency-key': key })
}
/**
 * Without `manual`, fetch would follow the redirect to the order's page, and the 303 and its
 * location could not be checked.
 */
const pay = (url: string, answer: 'approve' | 'decline') =>
  fetch(url, { method: 'POST', body: new URLSearchParams({ answer }), redirect: 'manual' })

describe('buying', () => {
  test('an order that is sent again and again is paid for once, also when its answers are lost', async () => {
    const deniz = await signIn('deniz')
    const { balance } = await wallet(deniz)
    // Two of the six answers get lost, so those calls reject. That is why allSettled is used below
    // and four answers remain to be compared.
    const lost = await controls.cut({ method: 'POST', path: '/market/orders', times: 2 }, 'answer')
    const answers = await Promise.allSettled(
      Array.from({ length: 6 }, () => buy(deniz, 'frame_dusk', 'zel', 'one dialog')),
    )
    await lost.remove()
    const heard = answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : []))
    expect(heard).toHaveLength(4)
    // Four answers with one id, and 380 taken instead of 6 × 380 = 2280: the repeats found the
    // first order and did not place their own.
    expect(new Set(heard.map(({ body }) => body.id)).size).toBe(1)
    expect((await wallet(deniz)).balance).toBe(balance - 380)
    await deniz.settle()
    // The whole list is compared, so a second WALLET_UPDATE from one of the repeats would fail
    // here even if its balance were right.
    expect(deniz.events('WALLET_UPDATE')).toEqual([{ balance: balance - 380, pending: 100 }])

    // A used key with a different item is a conflict and not a repeat. With a fresh key the
    // request gets past that check and is stopped because the frame is already owned.
    const another = await buy(deniz, 'name_mint', 'zel', 'one dialog')
    expect([another.status, (await wallet(deniz)).balance]).toEqual([409, balance - 380])
    const again = await buy(deniz, 'frame_dusk', 'zel', 'another dialog')
    expect(again.body).toMatchObject({ code: 'MARKET_BLOCKED', details: { reason: 'owned' } })
  })

  test.each([
    ['too little ZEL', 'effect_aurora', 'zel', {}, 'balance'],
    ['nothing left', 'kupa_avcisi', 'zel', {}, 'stock'],
    ['not yet on sale', 'plak_koleksiyoncusu', 'zel', {}, 'not-yet'],
    ['dearer than orders for lira may be', 'gokyuzu_adalari_3000', 'try', {}, 'order-max'],
    ['old sales texts', 'kiyi_ligi_100', 'try', { termsVersion: '2020-01-01' }, 'TERMS_CHANGED'],
  ] as const)('%s: refused, and nothing is taken', async (_, sku, method, more, reason) => {
    const deniz = await signIn('deniz')
    const before = await wallet(deniz)
    const refused = await buy(deniz, sku, method, 'key', more)
    expect([refused.status, refused.body]).toMatchObject([409, { details: { reason } }])
    // Compares the whole summary, so a refusal may not touch pending ZEL, expiry or caps either.
    expect(await wallet(deniz)).toEqual(before)
  })

  test('two people who want the last code: one gets it, the other keeps the ZEL', async () => {
    const people = await Promise.all([signIn('deniz'), signIn('ece')])
    await controls.setStock('kiyi_ligi_100', 1)
    // A code costs 200, so with 500 Ece could pay. Whoever is refused is refused for the stock of
    // one and not for the balance.
    await controls.setBalance('ece', 500)
    const answers = await Promise.all(people.map((who, index) => buy(who, 'kiyi_ligi_100', 'zel', `key ${index}`)))
    // Sorted, because either of the two may come first.
    expect(answers.map(({ status }) => status).sort()).toEqual([200, 409])
  })

  test('many orders at once never share a code, and what cannot be delivered is given back', async () => {
    const people = await Promise.all(['deniz', 'ece', 'zeynep'].map(signIn))
    await controls.setStock('kiyi_ligi_100', 9)
    // 600 is exactly three codes at 200, so the nine orders use up both the stock of nine and all
    // the ZEL.
    for (const username of ['deniz', 'ece', 'zeynep']) await controls.setBalance(username, 600)
    // The keys 1 to 3 are the same for all three people. Nine separate orders come out of this
    // only because a key counts per person.
    const placed = await Promise.all(
      people.flatMap((who) =>
        [1, 2, 3].map(async (n) => ({ who, order: (await buy(who, 'kiyi_ligi_100', 'zel', `${n}`)).body })),
      ),
    )
    // A person's first code for ZEL goes to manual review, so the orders are approved before the
    // clock moves on to their delivery.
    await Promise.all(placed.map(({ order: { id } }) => controls.decideOrder(id, 'approve')))
    // The stock turns out to be smaller than shown.
    await controls.setStock('kiyi_ligi_100', 7)
    // Elsewhere five seconds are enough for a delivery. Here the orders that find no code must
    // have been given up as well.
    await wait(2 * MINUTE_MS)
    const codes: string[] = []
    const states: string[] = []
    for (const {
      who,
      order: { id },
    } of placed) {
      const { status, failureReason } = await order(who, id)
      // A failed order is counted by its reason, so that a failure for another cause is not
      // mistaken for a lack of codes.
      states.push(failureReason ?? status)
      const proof = { password: SAMPLE_PASSWORD, code: SAMPLE_CODE }
      // Failed orders are asked, too. They have to answer with a list, if an empty one, or the
      // next line throws.
      const revealed = await who.call<{ codes: { code: string }[] }>('POST', `/market/orders/${id}/reveal`, proof)
      codes.push(...revealed.body.codes.map(({ code }) => code))
    }
    expect(states.filter((state) => state === 'FULFILLED')).toHaveLength(7)
    expect(states.filter((state) => state === 'no-provider')).toHaveLength(2)
    // Seven orders were fulfilled; if two of them shared a code, the set would hold six or fewer.
    expect(new Set(codes).size).toBe(7)
    const left = await Promise.all(people.map(async (who) => (await wallet(who)).balance))
    // Of 3 × 600 = 1800 ZEL, seven codes cost 1400. The 400 left are the two orders given back,
    // whoever they belonged to.
    expect(left.reduce((sum, balance) => sum + balance, 0)).toBe(2 * 200)
  })
})

describe('paying in lira', () => {
  test('only the first answer on the payment page counts, and the code needs password and second step', async () => {
    const deniz = await signIn('deniz')
    sandbox.platform.account(names.users.deniz!).backupCodes = new Set()
    const placed = (await buy(deniz, 'demir_kanat_500', 'try', 'key')).body
    const url = placed.payment?.url ?? ''
    const shown = await (await fetch(url)).text()
    expect(shown).toContain('500 Madalya · Demir Kanat kesesi')
    expect(shown).toContain('₺89,99')

    const back = await pay(url, 'approve')
    expect([back.status, back.headers.get('location')]).toEqual([303, `${sandbox.url}/market/orders/${placed.id}`])
    // The order is already paid, so this later answer must change nothing: the next line still
    // finds it PAID.
    await pay(url, 'decline')
    expect(await order(deniz, placed.id)).toMatchObject({ status: 'PAID', payment: null, invoiceStatus: 'PENDING' })
    // Payment alone delivers nothing. The code and the invoice come when the clock moves, which is
    // why the order was PAID with a pending invoice until now.
    await wait(5000)
    const ready = await order(deniz, placed.id)
    expect(ready).toMatchObject({ status: 'FULFILLED', deliveries: [{ viewed: false }], invoiceStatus: 'ISSUED' })

    const reveal = (proof: object, who = deniz) => who.call('POST', `/market/orders/${placed.id}/reveal`, proof)
    expect((await reveal({ password: 'wrong', code: SAMPLE_CODE })).body.code).toBe('REAUTH_REQUIRED')
    expect((await reveal({ password: SAMPLE_PASSWORD })).body.code).toBe('INVALID_MFA_CODE')
    // For somebody else the order does not seem to exist: 404, and no hint that a proof is
    // lacking.
    expect((await reveal({ password: SAMPLE_PASSWORD }, await signIn('ece'))).status).toBe(404)
    // The three refused attempts must not mark the code as viewed; that happens with the
    // successful one below.
    expect((await order(deniz, placed.id)).deliveries).toMatchObject([{ viewed: false }])
    const { codes } = (await reveal({ password: SAMPLE_PASSWORD, code: SAMPLE_CODE })).body as { codes: unknown[] }
    // The id is that of the delivery, which ties a code to its place in the order. The pattern
    // takes four groups of four, such as AB12-CD34-EF56-GH78, with or without hyphens.
    expect(codes).toEqual([{ id: ready.deliveries[0]?.id, code: expect.stringMatching(/^(\w{4}-?){4}$/) }])
    expect((await order(deniz, placed.id)).deliveries).toMatchObject([{ viewed: true }])
  })

  test.each([
    ['declined', (url: string) => pay(url, 'decline'), 'payment-failed'],
    ['never answered', () => wait(11 * MINUTE_MS), 'payment-expired'],
  ])('a payment that is %s ends the order and frees its code', async (_, end, failureReason) => {
    const deniz = await signIn('deniz')
    // With a single code in stock the reservation shows in the shop: 0 left while the payment is
    // open, 1 again once the order has failed.
    await controls.setStock('kiyi_ligi_550', 1)
    const placed = (await buy(deniz, 'kiyi_ligi_550', 'try', 'key')).body
    const inShop = async () => {
      const { body } = await deniz.call<{ items: MarketItem[] }>('GET', '/market/games/kiyi-ligi')
      return body.items.find(({ sku }) => sku === 'kiyi_ligi_550')?.stockLeft
    }
    expect(await inShop()).toBe(0)
    await end(placed.payment?.url ?? '')
    expect(await order(deniz, placed.id)).toMatchObject({ status: 'FAILED', failureReason, payment: null })
    expect(await inShop()).toBe(1)
  })
})

// Runs 4000 random steps directly on the platform, without HTTP, and checks the codes after each
// step and the wallets at the end.
test('whatever people, payments, staff and time do: everyone has paid for what they got, and no code is given twice', () => {
  const { platform } = sandbox
  const { world, economy } = platform
  const { items, orders, purses, quests } = world.economy
  // A fixed start gives the same series of draws in every run, so a failure can be repeated.
  let state = 7
  // A linear congruential generator. Math.imul keeps the product within 32 bits and `>>> 0` makes
  // the sum unsigned. The low eight bits are dropped because they repeat after few draws. From 7
  // the state becomes 3429651764, shifted 13397077, and 13397077 % 8 = 5: the first step completes
  // a quest.
  const roll = (sides: number) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) >>> 0
    return (state >>> 8) % sides
  }
  // The values must not be empty: roll(0) is NaN, and the result would be undefined in spite of
  // its type.
  const pick = <T>(values: Iterable<T>) => {
    const list = [...values]
    return list[roll(list.length)]!
  }
  const people = ['deniz', 'ece', 'zeynep', 'emre'].map((name) => platform.account(names.users[name]!))
  // Payments are approved in about three of four draws. The clock mostly moves 0 to 19 seconds, so
  // orders stay open between steps; about once in thirty it jumps up to 89 days, which brings
  // expiries and the ends of holds.
  const steps: (() => unknown)[] = [
    () => {
      const { id: itemId } = pick(items.values())
      const request = { itemId, paymentMethod: pick(['zel', 'try'] as const), termsVersion: MARKET_TERMS_VERSION }
      // With 150 keys for each person and about 500 attempts to buy, keys come up again, sometimes
      // for the same request and sometimes for another one.
      economy.orders.place(pick(people), request, `key ${roll(150)}`)
    },
    () => economy.orders.paymentAnswered(pick(orders.values()), roll(4) > 0),
    () => economy.orders.decide(pick(orders.values()), pick(['approve', 'reject', 'refund', 'cancel'] as const)),
    () => economy.earning.reward(pick(people).user.id, pick(['invite_activated', 'event_hosted', 'streak_7'] as const)),
    () => economy.setStock(pick(items.values()).sku, roll(4)),
    () => economy.quests.complete(pick(quests.values()), pick(people).user.id),
    () => economy.quests.claim(pick(quests.values()), pick(people)),
    () => platform.setClock(platform.now() + (roll(30) ? roll(20) * 1000 : roll(90) * DAY_MS)),
  ]
  // Remembers codes for good, so a code still counts as given if its order later changes or loses
  // its deliveries.
  const seen = new Set<string>()
  for (let step = 0; step < 4000; step++) {
    try {
      pick(steps)()
    } catch (error) {
      // Many random steps are not allowed at their moment, and a Refusal is the right answer to
      // them. Any other error fails the test.
      if (!(error instanceof Refusal)) throw error
    }
    const delivered = [...orders.values()].flatMap(({ deliveries }) => deliveries.map(({ code }) => code))
    for (const code of delivered) seen.add(code)
    // The first check finds a code that two deliveries share, the second a delivered code that
    // went back into stock, for instance after a refund.
    expect(new Set(delivered).size).toBe(delivered.length)
    expect([...items.values()].flatMap(({ codes }) => codes).filter((code) => seen.has(code))).toEqual([])
  }
  for (const { user } of people) {
    const { wallet: own } = purses.get(user.id)!
    // Without types it adds up all entries, which must give the balance.
    const sum = (...types: LedgerEntry['type'][]) =>
      own.entries
        .filter(({ type }) => !types.length || types.includes(type))
        .reduce((all, { amount }) => all + amount, 0)
    // Failed orders are left out because their ZEL came back: a SPEND of -200 and a REFUND of 200
    // add up to 0. For the others the net spending must equal the totals of the orders.
    const bought = [...orders.values()].filter(({ userId, status }) => userId === user.id && status !== 'FAILED')
    expect(sum()).toBe(own.balance)
    expect(-sum('SPEND', 'REFUND')).toBe(bought.reduce((all, { totalZel }) => all + (totalZel ?? 0), 0))
  }
  // Guards the test itself: if the draws never led to one of these ends, the checks above would
  // have passed without trying it.
  const ends = new Set([...orders.values()].map(({ status }) => status))
  expect([...ends]).toEqual(expect.arrayContaining(['FULFILLED', 'FAILED', 'REFUNDED', 'CANCELLED']))
})

test('a first code for ZEL is looked at, and a rejected one gives the ZEL back with the days it had left', async () => {
  const ece = await signIn('ece')
  await controls.setBalance('ece', 500)
  const before = await wallet(ece)
  const first = (await buy(ece, 'kiyi_ligi_100', 'zel', '1')).body
  expect(first.status).toBe('MANUAL_REVIEW')
  await controls.decideOrder(first.id, 'reject')
  expect(await order(ece, first.id)).toMatchObject({ status: 'FAILED', failureReason: 'review-rejected' })
  // Equal down to the expiry, so returned ZEL does not start a new term.
  expect(await wallet(ece)).toEqual(before)

  const second = (await buy(ece, 'kiyi_ligi_100', 'zel', '2')).body
  await controls.decideOrder(second.id, 'approve')
  await wait(5000)
  expect((await order(ece, second.id)).status).toBe('FULFILLED')
  // Once a code has been fulfilled, the next order skips the review. 500 ZEL are enough for this,
  // since the rejected order gave its 200 back: 500 - 200 - 200 = 100.
  expect((await buy(ece, 'kiyi_ligi_100', 'zel', '3')).body.status).toBe('ZEL_RESERVED')
  await ece.settle()
  const news = ece.events('NOTIFICATION_CREATE').map(({ extra }) => [extra.orderId, extra.status])
  // The third order is still only reserved, so there is no news about it.
  expect(news).toEqual([
    [first.id, 'FAILED'],
    [second.id, 'FULFILLED'],
  ])
})

describe('earning', () => {
  const questOf = async (who: Visitor, title: string) => {
    const { quests } = (await who.call<{ quests: Quest[] }>('GET', '/quests')).body
    return quests.find((quest) => quest.title.tr === title)
  }

  test('a reward that is claimed twice at once is paid once', async () => {
    const deniz = await signIn('deniz')
    const { balance } = await wallet(deniz)
    const path = `/quests/${names.quests['Bir etkinliğe uğra']}/claim`
    // Both claims are under way before either is answered; one after the other would not show
    // whether they can overlap.
    const answers = await Promise.all([deniz.call('POST', path), deniz.call('POST', path)])
    expect(answers.map(({ status }) => status).sort()).toEqual([200, 409])
    expect((await wallet(deniz)).balance).toBe(balance + 60)
  })

  test('a sponsor’s page has to be looked at for half a minute, by the platform’s clock', async () => {
    const deniz = await signIn('deniz')
    const title = 'Kahvenin yolculuğu'
    const step = (name: string) => deniz.call('POST', `/quests/${names.quests[title]}/${name}`)
    expect((await step('return')).body).toMatchObject({ details: { reason: 'incomplete' } })
    await step('visit')
    // The visit has only just begun by the platform's clock. Waiting 31 seconds takes it past the
    // 30 that are needed.
    expect((await step('return')).body).toMatchObject({ details: { reason: 'too-soon' } })
    expect(await questOf(deniz, title)).toMatchObject({ blocked: { reason: 'incomplete' } })
    await wait(31_000)
    expect((await step('return')).body).toMatchObject({ blocked: null, progress: 1 })
    expect((await step('claim')).body).toMatchObject({ reward: { amount: 25, held: false } })
  })

  test('rating all teammates of a match in which one has really talked is paid once', async () => {
    const deniz = await signIn('deniz')
    const { sessions } = (await deniz.call<{ sessions: PendingRating[] }>('GET', '/arena/ratings/pending')).body
    const path = `/arena/sessions/${sessions[0]?.sessionId}`
    const form = async () => (await deniz.call<RatingForm>('GET', `${path}/rating-form`)).body
    const { members, zelReward } = await form()
    expect(zelReward).toBe(5)
    const ratings = members.map(({ user }) => ({ userId: user.id, rematch: true, tagCodes: [] }))
    const { balance } = await wallet(deniz)
    // The first form leaves out one teammate and earns nothing, the complete one earns 5, and
    // sending it again earns nothing more.
    for (const some of [ratings.slice(1), ratings, ratings]) {
      await deniz.call('POST', `${path}/ratings`, { ratings: some, createSquad: false })
    }
    expect([(await wallet(deniz)).balance, (await form()).zelReward]).toEqual([balance + 5, 0])
    expect((await deniz.call('GET', '/arena/trust/me')).body.zelThisWeek).toBe(5)
  })

  test('who invited a newcomer is rewarded once the newcomer has been there on three days', async () => {
    const deniz = await signIn('deniz')
    const coffee = names.communities['Kod Kahvesi']!
    const invited = { maxAgeSec: 0, maxUses: 0, temporary: false }
    const { code } = (await deniz.call('POST', `/channels/${coffee.channels.genel}/invites`, invited)).body
    const newcomer = sandbox.platform.account(names.users.selin!)
    newcomer.devices = null
    // Makes the sample account as young as a newcomer's.
    newcomer.user.createdAt = new Date(sandbox.platform.now()).toISOString()
    const pending: number[] = []
    for (const day of [0, 1, 2]) {
      if (day) await wait(DAY_MS)
      const selin = await signIn('selin')
      if (!day) expect((await selin.call('POST', `/invites/${code}/accept`)).status).toBe(200)
      // Moves the clock by nothing, just to run the work that depends on it, such as the check of
      // invitations.
      await wait(0)
      pending.push((await wallet(await signIn('deniz'))).pending)
    }
    // 100 are pending from the start. The rule asks for three active days, so its 100 are added on
    // the third and not before.
    expect(pending).toEqual([100, 100, 200])
    // A suspension soon after the reward takes it back while it is still held: pending falls from
    // 200 to 100.
    newcomer.suspension = { since: sandbox.platform.world.iso(), until: null, reason: 'Sahte hesap' }
    await wait(0)
    expect(await wallet(await signIn('deniz'))).toMatchObject({ pending: 100 })
    const quest = await questOf(await signIn('deniz'), 'Üç arkadaş getir')
    expect(quest?.progress).toBe(2)
  })

  test('a minute in voice counts once, in company and with a sign of life', async () => {
    const deniz = await signIn('deniz')
    const room = names.communities['Kod Kahvesi']!.channels.Mola!
    const minutes = async () =>
      (await deniz.call<{ voiceMinutesToday: number }>('GET', '/economy/rules')).body.voiceMinutesToday
    // Reads the count after settling, so that the heartbeat has been dealt with.
    const beat = async (d: object) => {
      deniz.socket.send(JSON.stringify({ op: GatewayOp.ACTIVITY_HEARTBEAT, d }))
      await deniz.settle()
      return minutes()
    }
    await controls.joinVoice('deniz', room)
    // Active but alone: 0. Then in company but without input or speech: still 0. With both the
    // minute counts, and a second heartbeat within it adds nothing.
    expect(await beat({ focused: true, input: true, speaking: false })).toBe(0)
    await controls.joinVoice('mert', room)
    expect(await beat({ focused: true, input: false, speaking: false })).toBe(0)
    expect(await beat({ focused: true, input: true, speaking: false })).toBe(1)
    expect(await beat({ focused: true, input: true, speaking: true })).toBe(1)
    await wait(MINUTE_MS)
    // Speech alone is a sign of life, even with the window out of focus.
    expect(await beat({ focused: false, input: false, speaking: true })).toBe(2)
  })

  test('routine rules stop at the cap of the day, and held rewards are not to be spent yet', async () => {
    const ece = await signIn('ece')
    const before = await wallet(ece)
    const paid: (number | undefined)[] = []
    for (const rule of ['streak_7', 'message_appreciated', 'message_appreciated', 'message_appreciated'] as const) {
      paid.push((await controls.reward('ece', rule)).reward?.amount)
    }
    // 50 + 5 + 5 = 60 reaches the cap of the day. The third message_appreciated is within its own
    // limit of three and is stopped by the cap alone.
    expect(paid).toEqual([50, 5, 5, undefined])
    // This rule is not marked as routine, so the full cap does not stop it.
    expect((await controls.reward('ece', 'invite_activated')).reward).toEqual({ amount: 100, held: true })
    const after = await wallet(ece)
    expect(after).toMatchObject({ balance: before.balance + 60, pending: 100, caps: { daily: { used: 60, cap: 60 } } })
    await wait(8 * DAY_MS)
    const later = await signIn('ece')
    expect(await wallet(later)).toMatchObject({ balance: before.balance + 160, pending: 0 })
    const { entries } = (await later.call<{ entries: LedgerEntry[] }>('GET', '/users/@me/wallet/history?limit=1')).body
    // The release moves 100 from pending to the balance as an entry of its own type; capsOf counts
    // EARN entries, so it is not counted as earned again.
    expect(entries).toMatchObject([{ type: 'RELEASE_HOLD', amount: 100, pendingAmount: -100 }])
  })
})

test('ZEL that expires is announced once, then removed, and both are in the ledger', async () => {
  const deniz = await signIn('deniz')
  const { balance, expiring } = await wallet(deniz)
  const end = Date.parse(expiring!.at)
  // Eight days before is too early for the reminder of seven days, six brings it, and five must
  // not repeat it.
  for (const daysBefore of [8, 6, 5]) await controls.setClock(new Date(end - daysBefore * DAY_MS))
  await deniz.settle()
  const reminders = deniz.events('NOTIFICATION_CREATE').filter(({ type }) => type === 'ZEL_EXPIRING')
  expect(reminders).toMatchObject([{ extra: { amount: expiring?.amount, expiresAt: expiring?.at } }])
  // Other changes may have come while the days passed, so the latest announced balance is the one
  // to compare with.
  const before = deniz.events('WALLET_UPDATE').at(-1)?.balance ?? balance
  await controls.setClock(new Date(end))
  await deniz.settle()
  expect(deniz.events('WALLET_UPDATE').at(-1)?.balance).toBe(before - (expiring?.amount ?? 0))
})

test('what somebody puts on shows on their profile until they take it off', async () => {
  const [deniz, ece] = await Promise.all([signIn('deniz'), signIn('ece')])
  const look = async () =>
    (await ece.call(`GET`, `/users/${names.users.deniz}/profile`)).body.cosmetics as { nameColor?: unknown } | null
  const wear = (sku: string, equipped: boolean) =>
    deniz.call('POST', `/users/@me/inventory/${names.items[sku]}/equip`, { equipped })
  // Deniz does not own this colour, so it cannot be put on.
  expect((await wear('name_mint', true)).status).toBe(409)
  await wear('name_violet', true)
  expect(await look()).toMatchObject({ nameColor: { variant: 'violet' } })
  await wear('name_violet', false)
  expect(await look()).toBeNull()
})
