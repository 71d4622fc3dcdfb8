/** Looking for a team: searches, the proposed teams, everybody's answers, and the cost of refusing too often. */

import type { JoinQueueRequest, WaitEstimateQuery } from '@kelva/contract/arenaRequests'
import { MINUTE_MS, SECOND_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { z } from 'zod'
import type { Platform } from '../platform'
import { conflict, invalid, unknown } from '../refusals'
import type { Account } from '../state'
import type { Arena } from './arena'
import { eligibilityOf, requirePool } from './eligibility'
import { dealRoles, findTeam, rangeOf, type Search } from './matching'
import { quantile } from './overview'
import { companyFor, isFree, playerOf } from './players'
import type { Proposal, Ticket } from './state'
import { DECLINE_MEMORY_MS } from './times'
import { proposalView, queueView } from './views'

/** Real people get this long to find each other before sample people join. */
const COMPANY_AFTER_MS = 6000
/** When the first sample person accepts; the others follow one by one. */
const FIRST_WORD_MS = 1500
/**
 * The delay counts sample people only: the first accepts 1500 ms after the proposal, the second
 * after 2400, the third after 3300. An answer is given by the first clock tick at or after that
 * moment.
 */
const NEXT_WORD_MS = 900
const WAITS_COUNTED = 20
/** After a lost session the client soon starts a new one; people without one for longer have left. */
const GONE_AFTER_MS = 10 * SECOND_MS

/**
 * A ticket is one search, for one person or a whole party, and stays in the state from `join`
 * until it is left, refused, expired or turned into a team. While its `proposalId` is set it takes
 * no part in matching. Whoever removes a proposal must therefore also delete its tickets or set
 * that field back to null, or those searches would hang forever.
 */
export class Queue {
  constructor(
    private readonly platform: Platform,
    private readonly arena: Arena,
  ) {}

  private get state() {
    return this.platform.world.arena
  }

  private get settings() {
    return this.platform.world.staff.setting('arena')
  }

  /** Informs people about the state of their search. */
  tell(userIds: Iterable<Snowflake>) {
    // The view is built for each recipient from the current state, so callers change or delete the
    // ticket first and tell afterwards.
    this.platform.gateway.send(userIds, 'ARENA_QUEUE_UPDATE', (userId: Snowflake) => ({
      queue: queueView(this.platform.world, userId),
    }))
  }

  // ── Searching ───────────────────────────────────────────────────────────────────────────────────────────────────

  join(account: Account, wanted: z.infer<typeof JoinQueueRequest>, key: string | null) {
    const { world } = this.platform
    const userId = account.user.id
    const now = this.platform.now()
    requirePool(world, account)
    const current = this.state.ticketOf(userId)
    if (current) {
      // A repeated request with the same key is a retry and succeeds without a second ticket. A
      // different key, or none, is refused while a search is running.
      if (key && current.key === key) return
      throw conflict('Zaten takım arıyorsun.', 'searching')
    }
    const game = this.arena.requireGame(wanted.gameId)
    const mode = game.modes.find(({ code, enabled }) => enabled && code === wanted.mode)
    if (!mode) throw invalid('Bu oyunda böyle bir mod yok.', 'mode')
    if (!game.teamSizes.includes(wanted.teamSize)) throw invalid('Bu oyunda böyle bir takım yok.', 'teamSize')
    if (!game.regions.includes(wanted.region)) throw invalid('Bu oyun bu bölgede oynanmıyor.', 'region')
    const userIds = wanted.partyId ? this.arena.parties.readyFor(userId, wanted.partyId, wanted.gameId) : [userId]
    // At least one place must be left to fill: a party of two is refused for teams of two, but may
    // look for a team of three.
    if (userIds.length >= wanted.teamSize) throw conflict('Parti bu takım boyutu için büyük.', 'party_size')
    // Every member is checked before anything is stored, so a refusal leaves no trace of the
    // search.
    for (const memberId of userIds) this.requireFree(memberId, userId, now)
    if (mode.rankRequired && userIds.some((memberId) => !this.state.profileOf(memberId, game.id)?.rankId)) {
      throw userIds.length > 1
        ? conflict('Partide rankını girmeyen biri var.', 'member_profile')
        : conflict('Bu mod için önce rankını seç.', 'profile')
    }
    // The request speaks only for the microphone of the person who sends it; those of the party
    // come from the party itself.
    const mics = new Set(wanted.hasMic ? [userId] : [])
    if (wanted.partyId) for (const memberId of this.arena.parties.micsOf(wanted.partyId)) mics.add(memberId)
    // What remains after taking out these two fields is copied onto the ticket as it is.
    const { partyId: _, hasMic: __, ...wishes } = wanted
    const id = world.newId()
    const fresh = { since: now, seenAt: now, isWidened: false, isPrompted: false, proposalId: null }
    const ticket = { id, userIds, key, mics, ...wishes, ...fresh, shownRange: 0 }
    // The range is worked out from the finished ticket, hence the 0 before it. `keepTicket`
    // compares later ranges with this value to decide whether people need an update.
    ticket.shownRange = rangeOf(this.settings, ticket, now)
    this.state.tickets.set(id, ticket)
    // Matching reads the stored tickets, so the new one has to be in the map already. Telling
    // comes last, so that the update already shows a team found at once.
    this.match()
    this.tell(userIds)
  }

  private requireFree(memberId: Snowflake, leaderId: Snowflake, now: number) {
    const isMe = memberId === leaderId
    const member = this.platform.account(memberId)
    const name = member.user.displayName
    if (!eligibilityOf(this.platform.world, member).ok) throw conflict(`${name} şu an Arena’da oynayamıyor.`, 'member')
    // No entry counts as 0, and a cooldown that ends exactly now is over.
    if ((this.state.cooldowns.get(memberId) ?? 0) > now) {
      throw isMe
        ? conflict('Ret cezan bitmeden kuyruğa giremezsin.', 'cooldown')
        : conflict(`${name} ret cezasını bekliyor.`, 'member')
    }
    // An open listing also makes a person not free, so this check has to come before the general
    // one to give the more precise answer. Somebody who is in a team as well gets the general one.
    if (isMe && this.state.listingOf(memberId) && !this.state.teamOf(memberId)) {
      throw conflict('Önce açık ilanını kapat.', 'listing')
    }
    if (!isFree(this.platform.world, memberId)) {
      throw isMe
        ? conflict('Şu an başka bir takımdasın.', 'busy')
        : conflict(`${name} şu an başka bir takımda.`, 'member')
    }
  }

  leave(userId: Snowflake) {
    const ticket = this.state.ticketOf(userId)
    if (!ticket) return
    // A proposal refers to its tickets by id, so a proposed search can end only through an answer
    // or the clock.
    if (ticket.proposalId) throw conflict('Takımın hazır. Önce kabul et ya da reddet.', 'proposed')
    this.state.tickets.delete(ticket.id)
    this.tell(ticket.userIds)
  }

  widen(userId: Snowflake) {
    const ticket = this.state.ticketOf(userId)
    if (!ticket) throw conflict('Şu an takım aramıyorsun.', 'not_searching')
    // The flag is set first because `match` builds its searches afresh from the tickets.
    ticket.isWidened = true
    this.match()
    this.tell(ticket.userIds)
  }

  /** The median time that the latest searches for this game took. */
  estimate({ gameId }: z.infer<typeof WaitEstimateQuery>): number | null {
    // Filtering comes before cutting, so busy games do not push out the waits of quiet ones. New
    // waits are appended, which makes the last 20 the latest.
    const waits = this.state.waits.filter((wait) => wait.gameId === gameId).slice(-WAITS_COUNTED)
    return quantile(
      waits.map(({ seconds }) => seconds),
      0.5,
    )
  }

  // ── Finding teams ───────────────────────────────────────────────────────────────────────────────────────────────

  private searchOf(ticket: Ticket): Search {
    const { world } = this.platform
    const now = this.platform.now()
    // Players, range and waiting time are worked out anew at each call, so a changed rank or trust
    // counts from the next matching on. The pool is that of the first person on the ticket.
    return {
      ...ticket,
      ticketId: ticket.id,
      players: ticket.userIds.map((userId) => playerOf(world, userId, ticket.gameId, ticket.mics.has(userId))),
      pool: eligibilityOf(world, this.platform.account(ticket.userIds[0]!)).pool ?? 'ADULT',
      range: rangeOf(this.settings, ticket, now),
      waitedMs: now - ticket.since,
    }
  }

  /**
   * Tickets are tried in the order in which they were stored, so the oldest search gets the first
   * choice of teammates.
   */
  private match() {
    const { world } = this.platform
    // This is a function because each proposal made below takes tickets out of the search; a list
    // made once would offer them again.
    const searching = () => [...this.state.tickets.values()].filter(({ proposalId }) => !proposalId)
    for (const ticket of searching()) {
      // The loop runs over a list made at its start, and an earlier round may have put this ticket
      // into a team since.
      if (ticket.proposalId) continue
      const seed = this.searchOf(ticket)
      const others = searching().flatMap((other) => (other === ticket ? [] : [this.searchOf(other)]))
      const isPatient = seed.waitedMs >= COMPANY_AFTER_MS
      // Sample people are picked per search. Those proposed in an earlier round are no longer
      // free, so `companyFor` leaves them out.
      const company = this.state.hasCompany && isPatient ? companyFor(world, seed) : []
      const team = findTeam(this.settings, seed, [...others, ...company], (a, b) => this.arena.areKeptApart(a, b))
      if (team) this.propose(team)
    }
  }

  private propose(team: Search[]) {
    const { world } = this.platform
    const now = this.platform.now()
    const { gameId, mode } = team[0]!
    const players = team.flatMap((search) => search.players)
    const roles = dealRoles(players, this.state.games.get(gameId)?.roles.map(({ id }) => id) ?? [])
    // Counts only sample people, so real players between them cause no gaps in the delays.
    let sampleWords = 0
    // Sample people have no ticket and drop out of `ticketIds`. A real player's `acceptsAt` is
    // null, as only they can answer for themselves. For the trust trait an unknown trust counts as
    // 0, and exactly 80 is not enough.
    const proposal: Proposal = {
      id: world.newId(),
      gameId,
      mode,
      ticketIds: team.flatMap(({ ticketId }) => ticketId ?? []),
      players: players.map(({ userId, rankIndex, trust }) => ({
        ...{ userId, rankIndex, trust, roleId: roles.get(userId) ?? null, answer: 'PENDING' },
        acceptsAt: this.platform.account(userId).resident ? now + FIRST_WORD_MS + NEXT_WORD_MS * sampleWords++ : null,
      })),
      traits: {
        mic: players.every(({ hasMic }) => hasMic),
        turkish: players.every((player) => player.speaksTurkish),
        trust80: players.every(({ trust }) => (trust ?? 0) > 80),
      },
      createdAt: now,
      expiresAt: now + this.settings.readyCheckSeconds * SECOND_MS,
    }
    this.state.proposals.set(proposal.id, proposal)
    // From here on these tickets are skipped by `match`.
    for (const ticket of this.ticketsOf(proposal)) ticket.proposalId = proposal.id
    const gameName = this.state.games.get(gameId)?.name
    for (const { userId } of players) {
      const shown = proposalView(world, proposal, userId)
      this.platform.toUser(userId, 'ARENA_MATCH_PROPOSED', { proposal: shown })
      this.arena.notify(userId, 'match_found', { gameName })
    }
  }

  private ticketsOf({ ticketIds }: Proposal): Ticket[] {
    return ticketIds.flatMap((id) => this.state.tickets.get(id) ?? [])
  }

  // ── Everybody's answer ──────────────────────────────────────────────────────────────────────────────────────────

  respond(userId: Snowflake, proposalId: Snowflake, accept: boolean) {
    const proposal = this.state.proposals.get(proposalId)
    const player = proposal?.players.find((one) => one.userId === userId)
    // An unknown proposal and one that belongs to other people get the same answer.
    if (!proposal || !player) throw unknown('PROPOSAL')
    const answer = accept ? 'ACCEPTED' : 'DECLINED'
    // Repeating an answer changes nothing, so it is not counted twice in `readyAnswers`; changing
    // it is refused below.
    if (player.answer === answer) return
    if (player.answer !== 'PENDING') throw conflict('Bu eşleşmeyi zaten yanıtladın.', 'answered')
    player.answer = answer
    this.state.readyAnswers.push({ at: this.platform.now(), accepted: accept })
    if (accept) this.accepted(proposal)
    else this.cancel(proposal, [userId])
  }

  /**
   * Runs after each acceptance, by a person or by the clock. Until the last one it only reports
   * the count, such as 2 of 3; the last one turns the proposal into a team.
   */
  private accepted(proposal: Proposal) {
    const { id: proposalId, players } = proposal
    const accepted = players.filter(({ answer }) => answer === 'ACCEPTED').length
    const userIds = players.map(({ userId }) => userId)
    if (accepted < players.length) {
      const count = { proposalId, accepted, total: players.length }
      return this.platform.gateway.send(userIds, 'ARENA_MATCH_UPDATE', count)
    }
    const tickets = this.ticketsOf(proposal)
    this.close(proposal)
    for (const ticket of tickets) {
      this.state.tickets.delete(ticket.id)
      // The wait ends when the team was proposed, so the time spent on answering is left out: a
      // search begun 42.4 seconds before the proposal counts as 42.
      const seconds = Math.round((proposal.createdAt - ticket.since) / 1000)
      const { gameId, mode } = proposal
      this.state.waits.push({ at: this.platform.now(), gameId, mode, seconds })
    }
    const { gameId, mode } = proposal
    // The proposal and its tickets are gone by now, so nobody is searching and in a team at the
    // same time.
    const team = this.arena.teams.form({ source: 'QUEUE', gameId, mode, players })
    this.platform.gateway.send(userIds, 'ARENA_MATCH_CONFIRMED', { sessionId: team.id })
  }

  /**
   * Leaves the tickets alone; each caller decides what becomes of them.
   */
  private close({ id, players }: Proposal) {
    this.state.proposals.delete(id)
    for (const { userId } of players) this.arena.answered(userId, 'match_found')
  }

  /** Somebody said no, or nothing. Their search is over; the others keep their places. */
  private cancel(proposal: Proposal, refusers: readonly Snowflake[]) {
    this.close(proposal)
    for (const userId of refusers) this.punish(userId)
    for (const ticket of this.ticketsOf(proposal)) {
      // A party stands or falls together: one refusal ends the search for all on that ticket,
      // though only the refuser is punished. Other tickets keep their `since`, and with it the
      // time already waited.
      const requeued = !ticket.userIds.some((userId) => refusers.includes(userId))
      ticket.proposalId = null
      if (!requeued) this.state.tickets.delete(ticket.id)
      this.platform.gateway.send(ticket.userIds, 'ARENA_MATCH_CANCELLED', { proposalId: proposal.id, requeued })
      this.tell(ticket.userIds)
    }
  }

  private punish(userId: Snowflake) {
    const now = this.platform.now()
    const { declinePenaltyMinutes } = this.settings
    const declines = [...(this.state.declines.get(userId) ?? []), now].filter((at) => at > now - DECLINE_MEMORY_MS)
    this.state.declines.set(userId, declines)
    // The penalty grows with the refusals still remembered, this one included, and stays at the
    // last step. With steps of 0, 5 and 15 minutes the first refusal is free, the second costs 5
    // minutes, and the third and all later ones 15.
    const minutes = declinePenaltyMinutes[Math.min(declines.length, declinePenaltyMinutes.length) - 1] ?? 0
    if (minutes) this.state.cooldowns.set(userId, now + minutes * MINUTE_MS)
  }

  // ── By the clock ────────────────────────────────────────────────────────────────────────────────────────────────

  keepTime() {
    if (!this.platform.world.staff.setting('features').arena) return this.endAll()
    const now = this.platform.now()
    // Proposals come first, so searches released by a failed one are checked and matched again in
    // the same tick. The loops run over copies because entries are deleted on the way.
    for (const proposal of [...this.state.proposals.values()]) this.keepProposal(proposal, now)
    for (const ticket of [...this.state.tickets.values()]) if (!ticket.proposalId) this.keepTicket(ticket, now)
    this.match()
  }

  /** Nobody can answer while the arena is switched off, so nobody is punished for it either. */
  private endAll() {
    for (const proposal of [...this.state.proposals.values()]) this.close(proposal)
    for (const ticket of [...this.state.tickets.values()]) {
      this.state.tickets.delete(ticket.id)
      this.tell(ticket.userIds)
    }
  }

  private keepProposal(proposal: Proposal, now: number) {
    const silent = proposal.players.filter(({ answer }) => answer === 'PENDING')
    for (const player of silent) {
      if (player.acceptsAt === null || player.acceptsAt > now) continue
      player.answer = 'ACCEPTED'
      this.accepted(proposal)
    }
    // The last acceptance above may have closed the proposal already; without this check a formed
    // team would be cancelled as well.
    if (!this.state.proposals.has(proposal.id) || now < proposal.expiresAt) return
    // Asked again, because some of the silent ones may just have accepted. Silence until the
    // deadline counts and costs as much as a refusal.
    const missing = proposal.players.filter(({ answer }) => answer === 'PENDING').map(({ userId }) => userId)
    for (const _ of missing) this.state.readyAnswers.push({ at: now, accepted: false })
    this.cancel(proposal, missing)
  }

  private keepTicket(ticket: Ticket, now: number) {
    const waitedMs = now - ticket.since
    const isShutOut = ticket.userIds.some(
      (userId) => !eligibilityOf(this.platform.world, this.platform.account(userId)).ok,
    )
    // Sample people need no session. In a party one absent member is enough to stop `seenAt` from
    // moving on.
    const areThere = ticket.userIds.every(
      (userId) => this.platform.account(userId).resident || this.platform.gateway.sessionsOf(userId).length > 0,
    )
    if (areThere) ticket.seenAt = now
    const isOver = waitedMs >= this.settings.ticketExpireMinutes * MINUTE_MS || now - ticket.seenAt > GONE_AFTER_MS
    if (isOver || isShutOut) {
      this.state.tickets.delete(ticket.id)
      return this.tell(ticket.userIds)
    }
    const range = rangeOf(this.settings, ticket, now)
    const isPrompted = waitedMs >= this.settings.ticketWidenPromptMinutes * MINUTE_MS
    // Most ticks change nothing that people see, so nothing is sent then.
    if (range === ticket.shownRange && isPrompted === ticket.isPrompted) return
    // Only the change from false to true notifies, so people are prompted once per search.
    if (isPrompted && !ticket.isPrompted) {
      const gameName = this.state.games.get(ticket.gameId)?.name
      for (const userId of ticket.userIds) this.arena.notify(userId, 'widen', { gameName })
    }
    Object.assign(ticket, { shownRange: range, isPrompted })
    this.tell(ticket.userIds)
  }
}
