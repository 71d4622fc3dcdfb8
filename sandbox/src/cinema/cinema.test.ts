// @vitest-environment node

import {
  CINEMA_LIMITS,
  expectedPositionMs,
  type Playback,
  type SalonView,
  type WatchedEntry,
} from '@kelva/contract/cinema'
import { GatewayOp } from '@kelva/contract/protocol'
import { expect, test, vi } from 'vitest'
import { controls, names, sandbox } from '../testPlatform'
import { Visitor } from '../visitor'

const VIDEO = 'aB3_dE-6gH9'
/**
 * What a new salon is opened with unless a test says otherwise. Everybody holds the remote and no
 * breaks are suggested; single tests change this afterwards with a PATCH.
 */
const CHOICES = {
  remotePolicy: 'all',
  remoteUserIds: [],
  duckEnabled: true,
  waitForAll: true,
  intermissionEveryMin: null,
}

/**
 * Compares the number of members as well as their names, so a group in which both people sit with
 * others is not taken for their private conversation.
 */
const conversation = (...members: string[]) =>
  names.conversations.find(
    (one) => one.members.length === members.length && members.every((m) => one.members.includes(m)),
  )!.id

/**
 * A signed-in person who has joined one salon and follows its events. The private constructor
 * leaves `enter` as the way in, so a test does not start with somebody who has not joined yet.
 */
class Guest {
  private constructor(
    readonly visitor: Visitor,
    readonly salonId: string,
  ) {}

  /**
   * Joins over HTTP first, then subscribes on the socket. Subscribing is answered with the salon,
   * its film and its members, so once things have settled `film` has a value. For the person who
   * opened the salon the join changes nothing, as they are a member from the beginning.
   */
  static async enter(name: string, salonId: string) {
    const guest = new Guest(await Visitor.signIn(sandbox.url, name), salonId)
    await guest.visitor.call('POST', `/cinema/salons/${salonId}/join`)
    guest.send({ t: 'sub' })
    await guest.visitor.settle()
    return guest
  }

  send(frame: Record<string, unknown>) {
    this.visitor.socket.send(JSON.stringify({ op: GatewayOp.CINEMA, d: { salonId: this.salonId, ...frame } }))
  }

  /**
   * Hands back the whole answer, refusals included, so that tests can check the status.
   */
  call<T = Record<string, unknown>>(what: string, body?: unknown) {
    return this.visitor.call<T>('POST', `/cinema/salons/${this.salonId}/${what}`, body)
  }

  /**
   * The newest state that this person has received over the socket, not the one the server holds.
   * That is what shows whether an event really reached them.
   */
  get film(): Playback {
    return this.visitor.events('CINEMA_STATE').at(-1)
  }

  /**
   * Collects the codes since sign-in, in order of arrival. Tests compare the whole list, so an
   * unexpected extra refusal fails them as well.
   */
  get errors(): string[] {
    return this.visitor.frames.filter(({ op, d }) => op === GatewayOp.CINEMA && d.t === 'error').map(({ d }) => d.code)
  }

  /**
   * Repeats the check until it holds, because states arrive over the socket some time after the
   * call that caused them. `film` is read anew on each attempt.
   */
  async sees(status: Partial<Playback>) {
    await vi.waitFor(() => expect(this.film).toMatchObject(status))
  }
}

/** Deniz and Ece in a salon of their own. */
async function openForTwo() {
  // Deniz opens the salon and so becomes its owner; Ece is the other member. The plan is returned
  // so that a test can try to open the same salon twice.
  const channelId = conversation('deniz', 'ece')
  const deniz = await Visitor.signIn(sandbox.url, 'deniz')
  const plan = { channelId, type: 'duo', sourceType: 'youtube', sourceRef: VIDEO, ...CHOICES }
  const { body: salon } = await deniz.call<{ id: string }>('POST', '/cinema/salons', plan)
  return {
    salonId: salon.id,
    channelId,
    plan,
    guests: [await Guest.enter('deniz', salon.id), await Guest.enter('ece', salon.id)] as const,
  }
}

test('everybody gets the same film clock: start, pause, seek and play, each state newer than the last', async () => {
  const { guests, salonId } = await openForTwo()
  const [deniz, ece] = guests
  // Nobody has reported to be ready yet, so a start that does not set `readyOnly` is refused.
  // Tests that do not care about readiness pass `readyOnly: true` instead.
  expect((await deniz.call('start', { readyOnly: false })).status).toBe(409)
  for (const guest of guests) await guest.call('ready', { readyState: 'ready' })
  expect((await deniz.call('start', { readyOnly: false })).status).toBe(204)
  await ece.sees({ status: 'countdown', command: 'start', actorId: names.users.deniz, positionMs: 0 })
  // During the countdown the reference time of the film lies in the future. One second is allowed
  // for the time the test itself has used up.
  expect(ece.film.refServerTs - Date.now()).toBeGreaterThan(CINEMA_LIMITS.countdownMs - 1000)

  // `seqSeen` goes up by one with each command from here on, from 2 to 5, as a page would send it
  // after receiving each new state.
  ece.send({ t: 'command', type: 'seek', positionMs: 90_000, seqSeen: 2 })
  await deniz.sees({ status: 'countdown', positionMs: 90_000, command: 'seek' })
  // Moves the clock of the platform instead of waiting. The film then stands near 90 s + 60 s,
  // less what was left of the countdown; the check below leaves 5 s for that and asks for more
  // than 145,000 ms.
  await controls.setClock(new Date(Date.now() + 60_000))
  deniz.send({ t: 'command', type: 'pause', seqSeen: 3 })
  await ece.sees({ status: 'paused', command: 'pause' })
  expect(ece.film.positionMs).toBeGreaterThan(90_000 + 55_000)
  deniz.send({ t: 'command', type: 'play', seqSeen: 4 })
  // The argument is evaluated before the waiting starts, so it is the position at the pause:
  // playing has to continue from exactly there.
  await ece.sees({ status: 'playing', positionMs: ece.film.positionMs })
  // The limit is counted for each person, so Ece's seek does not matter: this is the third command
  // from Deniz in a row, and it is refused.
  deniz.send({ t: 'command', type: 'pause', seqSeen: 5 })
  await vi.waitFor(() => expect(deniz.errors).toEqual(['rate_limited']))

  // `toSorted` leaves the received list as it is, so the order of arrival is compared with the
  // order of the numbers.
  const seqs = ece.visitor.events('CINEMA_STATE').map(({ seq }) => seq)
  expect(seqs).toEqual(seqs.toSorted((a, b) => a - b))
  const { body: view } = await ece.visitor.call<SalonView>('GET', `/cinema/salons/${salonId}`)
  expect(view.playback).toEqual(deniz.film)
  // Uses the server's time from the same answer, since the platform's clock has been moved away
  // from the one of the test.
  expect(expectedPositionMs(view.playback, view.serverNow)).toBeGreaterThanOrEqual(view.playback.positionMs)
})

test('the film waits for a member who has to load it, but only for a while, and continues without them', async () => {
  const { guests } = await openForTwo()
  const [deniz, ece] = guests
  await deniz.call('start', { readyOnly: true })
  // Ten seconds take the film past its countdown, so that Ece interrupts a film that is playing.
  await controls.setClock(new Date(Date.now() + 10_000))
  ece.send({ t: 'member', buffering: true })
  await deniz.sees({ status: 'paused', reason: 'buffering', waitingFor: [names.users.ece!] })
  ece.send({ t: 'member', buffering: false })
  // Nobody pressed play: the film resumes because the last person it waited for has caught up,
  // hence no actor.
  await deniz.sees({ status: 'playing', command: 'resume', actorId: null, waitingFor: [] })

  await controls.setClock(new Date(Date.now() + 20_000))
  ece.send({ t: 'member', buffering: true })
  await deniz.sees({ status: 'paused', reason: 'buffering' })
  // The paused state carries its own deadline. The clock is set just past it while Ece is still
  // loading, and the film has to go on regardless.
  await controls.setClock(new Date(deniz.film.waitUntil! + 100))
  await deniz.sees({ status: 'playing', command: 'resume' })
})

test('after a break people are still ready, and the film continues where it was', async () => {
  const { guests } = await openForTwo()
  const [deniz, ece] = guests
  for (const guest of guests) await guest.call('ready', { readyState: 'ready' })
  await deniz.call('start', {})
  // 63 seconds include the countdown, so the film itself has run a little less; the check below
  // asks for more than 55.
  await controls.setClock(new Date(Date.now() + 63_000))
  await ece.call('intermission', { action: 'start', minutes: 1 })
  await deniz.sees({ status: 'intermission' })
  // Kept from before the end of the break, so that both later states can be compared with the
  // position at which the film stopped.
  const { positionMs, intermissionEndsAt } = deniz.film
  expect(positionMs).toBeGreaterThan(55_000)
  await controls.setClock(new Date(intermissionEndsAt! + 100))
  await deniz.sees({ status: 'lobby', positionMs })
  // Nobody reports readiness a second time. The start succeeds just because the break has left the
  // earlier reports in place.
  expect((await ece.call('start', {})).status).toBe(204)
  await deniz.sees({ status: 'countdown', positionMs })
})

test('a planned break begins by itself, and after an hour of watching one is suggested', async () => {
  const { guests, salonId } = await openForTwo()
  const [deniz, ece] = guests
  await deniz.call('start', { readyOnly: true })
  const at = Date.now() + 30_000
  const plan = { plannedBreakAt: at, plannedBreakMin: 1, intermissionEveryMin: 60 }
  await deniz.visitor.call('PATCH', `/cinema/salons/${salonId}`, plan)
  await controls.setClock(new Date(at + 100))
  await ece.sees({ status: 'intermission' })
  // The plan is cleared when its break begins, otherwise the same moment would still be noted as
  // coming.
  expect(ece.visitor.events('CINEMA_SALON').at(-1).salon).toMatchObject({ plannedBreakAt: null })

  await ece.call('intermission', { action: 'end' })
  await deniz.call('start', { readyOnly: true })
  // 62 minutes after the planned break, and thus past the interval of 60 that was set above. The
  // array in the check below also demands that Ece gets exactly one notification.
  await controls.setClock(new Date(at + 62 * 60_000))
  const extra = { salonId, kind: 'intermission_suggest', minutes: 60 }
  await vi.waitFor(() => expect(ece.visitor.events('NOTIFICATION_CREATE')).toMatchObject([{ type: 'CINEMA', extra }]))
})

test('a member who sends nothing any more loses their seat; a page that shows the salon keeps it', async () => {
  const { guests, salonId } = await openForTwo()
  const [deniz, ece] = guests
  ece.send({ t: 'unsub' })
  // The server has to have handled the unsubscription before the ping is sent, or the ping would
  // still keep Ece's seat.
  await ece.visitor.settle()
  await controls.setClock(new Date(Date.now() + 60_000))
  // Both send the same ping, but a ping counts just for salons that the session follows. It renews
  // the seat of Deniz and does nothing for Ece.
  for (const guest of guests) guest.send({ t: 'ping', n: 1, c: 5 })
  const pongs = () => deniz.visitor.frames.filter(({ op, d }) => op === GatewayOp.CINEMA && d.t === 'pong')
  await vi.waitFor(() => expect(pongs()).toMatchObject([{ d: { n: 1, c: 5 } }]))
  // Ece was last seen before the first jump and Deniz after it, so this moment lies beyond the
  // limit for her alone.
  await controls.setClock(new Date(Date.now() + CINEMA_LIMITS.presenceTimeoutMs + 2000))
  await vi.waitFor(() =>
    expect(deniz.visitor.events('CINEMA_MEMBERS').at(-1)).toMatchObject({ remove: [names.users.ece], memberCount: 1 }),
  )
  expect([...sandbox.platform.world.salons.get(salonId)!.members.keys()]).toEqual([names.users.deniz])
})

test('who may do what: strangers, guests without the remote, the owner', async () => {
  const { guests, salonId, plan } = await openForTwo()
  const [deniz, ece] = guests
  const baran = await Visitor.signIn(sandbox.url, 'baran')
  // A stranger gets the same answer as for a salon that does not exist, so nothing is given away
  // about it.
  expect((await baran.call('GET', `/cinema/salons/${salonId}`)).status).toBe(404)
  const again = await ece.visitor.call('POST', '/cinema/salons', plan)
  // The refusal names the salon that is already open, which lets a page lead people there.
  expect(again).toMatchObject({ status: 409, body: { details: { reason: 'salon_exists', salonId } } })

  expect((await ece.visitor.call('PATCH', `/cinema/salons/${salonId}`, { duckEnabled: false })).status).toBe(403)
  await deniz.visitor.call('PATCH', `/cinema/salons/${salonId}`, { remotePolicy: 'owner' })
  await deniz.call('start', { readyOnly: true })
  ece.send({ t: 'command', type: 'pause', seqSeen: 1 })
  // With a film from the video site, a pause without the remote is plainly refused; the polite
  // request exists for shared screens.
  await vi.waitFor(() => expect(ece.errors).toEqual(['no_remote']))
  await ece.call('leave')
  ece.send({ t: 'command', type: 'pause', seqSeen: 1 })
  // Membership is checked before the remote, so the same command now gets another code. The first
  // one is still in the list.
  await vi.waitFor(() => expect(ece.errors).toEqual(['no_remote', 'not_member']))

  await deniz.call('end')
  await vi.waitFor(() => expect(ece.visitor.events('CINEMA_CHANNEL_UPDATE').at(-1)).toMatchObject({ salon: null }))
  // An ended salon disappears from its channel but can still be read by those who may see the
  // place.
  expect((await ece.visitor.call<SalonView>('GET', `/cinema/salons/${salonId}`)).body.endedAt).toBeTruthy()
})

test('a showing opens its lobby before its event, tells the interested, and asks those with the remote for a pause', async () => {
  const { id, channels } = names.communities['Kuzey Işığı']!
  const channelId = channels['Turnuva Sahnesi']!
  const event = [...sandbox.platform.world.events.values()].find((one) => one.channelId === channelId)!
  const showing = { channelId, type: 'community', sourceType: 'youtube', sourceRef: VIDEO, eventId: event.id } as const
  const salonId = await controls.openSalon('deniz', { ...showing, name: 'Pazar', remotePolicy: 'owner' })
  // The event is still further away than the time for which its lobby opens ahead, so the salon
  // waits in the state 'scheduled'.
  expect(sandbox.platform.world.salons.get(salonId)?.playback.status).toBe('scheduled')
  // One second after the moment at which the lobby may open: the start of the event, less the
  // lead, plus 1000 ms.
  await controls.setClock(new Date(Date.parse(event.startsAt) - CINEMA_LIMITS.showingLobbyLeadMs + 1000))
  const [deniz, ece] = [await Guest.enter('deniz', salonId), await Guest.enter('ece', salonId)]
  await deniz.sees({ status: 'lobby' })
  // The owner is told together with those who are interested in the event.
  const told = sandbox.platform.account(names.users.deniz!).notifications.at(-1)
  expect(told).toMatchObject({ community: { id }, extra: { salonId, kind: 'event_lobby', salonName: 'Pazar' } })

  await deniz.call('start', { readyOnly: true })
  const answers = [await ece.call('pause-request'), await ece.call('pause-request')]
  // A second request from the same person within the window is refused, and the count stays at 1.
  // The pause that follows answers the requests, so the count returns to 0.
  expect(answers.map(({ status }) => status)).toEqual([204, 429])
  await vi.waitFor(() => expect(deniz.visitor.events('CINEMA_PAUSE_REQUESTS').at(-1)).toEqual({ salonId, count: 1 }))
  deniz.send({ t: 'command', type: 'pause', seqSeen: 4 })
  await vi.waitFor(() => expect(ece.visitor.events('CINEMA_PAUSE_REQUESTS').at(-1)).toEqual({ salonId, count: 0 }))
})

test('when a shared screen replaces the film, all must be ready again, and only its owner controls it', async () => {
  const channelId = conversation('deniz', 'ece')
  const salonId = await controls.openSalon('deniz', { channelId, type: 'duo', sourceType: 'local_file' })
  const [deniz, ece] = [await Guest.enter('deniz', salonId), await Guest.enter('ece', salonId)]
  await ece.call('ready', { readyState: 'ready' })
  expect((await ece.call('source', { sourceType: 'screen' })).status).toBe(403)
  const { body: view } = await deniz.call<SalonView>('source', { sourceType: 'screen' })
  // Both states are back at 'waiting', although Ece had reported 'ready' for the earlier source.
  expect([view.sourceType, ...view.members.map(({ readyState }) => readyState)]).toEqual([
    'screen',
    'waiting',
    'waiting',
  ])
  await deniz.call('start', { readyOnly: true })
  ece.send({ t: 'command', type: 'pause', seqSeen: 1 })
  ece.send({ t: 'command', type: 'play', seqSeen: 1 })
  // Without the remote on a shared screen, a pause turns into a request, while play is refused.
  await vi.waitFor(() => expect(ece.errors).toEqual(['pause_requested', 'no_remote']))
})

test('a member’s file must match the owner’s in length and bytes, also when the owner picks one later', async () => {
  const channelId = conversation('deniz', 'ece')
  const salonId = await controls.openSalon('deniz', { channelId, type: 'duo', sourceType: 'local_file' })
  const [deniz, ece] = [await Guest.enter('deniz', salonId), await Guest.enter('ece', salonId)]
  // All copies have the same size, so the digit decides whether two files have the same bytes and
  // `durationMs` how close their lengths are.
  const copy = (durationMs: number, digit: string) => ({
    readyState: 'ready',
    fingerprint: { durationMs, sizeBytes: 7_000_000_000, sampleHash: digit.repeat(64) },
  })
  const matchOfEce = async () => {
    const { body } = await deniz.visitor.call<SalonView>('GET', `/cinema/salons/${salonId}`)
    const { readyState, match } = body.members.find(({ user }) => user.username === 'ece')!
    return [readyState, match]
  }
  await ece.call('ready', copy(5_400_000, 'a'))
  // The owner has not picked a file yet, so there is nothing to compare and Ece's own report
  // stands.
  expect(await matchOfEce()).toEqual(['ready', null])
  await deniz.call('ready', copy(5_460_000, 'b'))
  // The lengths differ by 60,000 ms, far more than the 2000 that are tolerated. Ece did nothing,
  // yet her state changes with the owner's choice.
  expect(await matchOfEce()).toEqual(['mismatch', 'mismatch'])
  await ece.call('ready', copy(5_459_000, 'c'))
  // Now 1000 ms apart: the bytes still differ, so it is a 'match' and not the same file, which is
  // enough to be ready.
  expect(await matchOfEce()).toEqual(['ready', 'match'])
})

test('what was watched for long enough stays in the list of both, until one takes it out of theirs', async () => {
  const channelId = conversation('deniz', 'ece')
  const salonId = await controls.openSalon('deniz', { channelId, type: 'duo', sourceType: 'screen' })
  for (const name of ['deniz', 'ece']) await controls.joinSalon(name, salonId)
  const visitor = await Visitor.signIn(sandbox.url, 'deniz')
  await visitor.call('POST', `/cinema/salons/${salonId}/start`, {})
  await controls.setClock(new Date(Date.now() + 25 * 60_000))
  // Waits in real time for longer than one beat of 250 ms, since the skipped minutes are credited
  // to the watchers at the next beat.
  await new Promise((resolve) => setTimeout(resolve, 400))

  const [deniz, ece] = [await Visitor.signIn(sandbox.url, 'deniz'), await Visitor.signIn(sandbox.url, 'ece')]
  const listOf = async (who: Visitor) =>
    (await who.call<{ items: WatchedEntry[]; total: number }>('GET', `/cinema/history?channelId=${channelId}`)).body
  // Other tests may have left entries in this conversation, so the numbers are compared with the
  // one from before the end.
  const { total } = await listOf(deniz)
  // Ece leaves before the end and must still appear in the entry: the time watched is kept by the
  // salon, apart from its current members.
  await ece.call('POST', `/cinema/salons/${salonId}/leave`)
  await deniz.call('POST', `/cinema/salons/${salonId}/end`)
  const [entry] = (await listOf(ece)).items
  expect(entry?.members).toHaveLength(2)
  await ece.call('DELETE', `/cinema/history/${entry!.id}`)
  // Taking an entry out hides it from one person. Ece is back at the old number, while Deniz has
  // one more.
  expect([(await listOf(ece)).total, (await listOf(deniz)).total]).toEqual([total, total + 1])
})
