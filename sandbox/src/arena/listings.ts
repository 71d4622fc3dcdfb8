/** Listings: open teams that others ask to join. */

import type { ArenaListing, ArenaListingRequest, ListingRefusal } from '@kelva/contract/arena'
import { ARENA_LIMITS } from '@kelva/contract/arena'
import type { CreateListingRequest, ListingsQuery } from '@kelva/contract/arenaRequests'
import { MINUTE_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { z } from 'zod'
import type { Platform } from '../platform'
import { conflict, forbidden, invalid, unknown } from '../refusals'
import type { Account, World } from '../state'
import { userView } from '../views'
import type { Arena } from './arena'
import { eligibilityOf, requirePool } from './eligibility'
import { hasLowTrust, meetsTrust } from './matching'
import { isFree, rankIndexOf, speaksTurkish, trustOf } from './players'
import type { ListingPlan, ListingState, Team } from './state'

/** How long a listing stays, at first and by each extension. */
const lifetimeMs = ({ staff }: World) => staff.setting('arena').listingMinutes * MINUTE_MS

const REFUSALS: Record<ListingRefusal, string> = {
  own: 'Bu senin ilanın.',
  closed: 'İlan kapandı.',
  full: 'İlan doldu.',
  pool: 'Bu ilan senin yaş havuzunda değil.',
  community: 'Bu ilan yalnızca topluluk üyelerine açık.',
  profile: 'Önce bu oyun için rankını gir.',
  rank: 'Rankın aralıkta değil.',
  mic: 'Bu takım için mikrofon gerekiyor.',
  language: 'Bu ilan Türkçe konuşanlar için.',
  trust: 'Güven eşiğinin altındasın.',
  busy: 'Şu an başka bir takımdasın.',
  rejected: 'İsteğin reddedildi.',
}

export function openListing(world: World, plan: ListingPlan): ListingState {
  const now = world.now()
  const listing: ListingState = {
    ...plan,
    id: world.newId(),
    teamId: null,
    requests: new Map(),
    createdAt: now,
    expiresAt: now + lifetimeMs(world),
    extensionsLeft: ARENA_LIMITS.listingExtensionsMax,
    isClosed: false,
  }
  world.arena.listings.set(listing.id, listing)
  return listing
}

export class Listings {
  constructor(
    private readonly platform: Platform,
    private readonly arena: Arena,
  ) {}

  private get state() {
    return this.platform.world.arena
  }

  // ── What people see ─────────────────────────────────────────────────────────────────────────────────────────────

  list(account: Account, { game, tab }: z.infer<typeof ListingsQuery>): ArenaListing[] {
    const { world } = this.platform
    const userId = account.user.id
    requirePool(world, account)
    const isShown = (listing: ListingState) => {
      if (listing.isClosed || (game && listing.gameId !== game)) return false
      if (!this.state.games.get(listing.gameId)?.enabled) return false
      if (listing.userIds.includes(userId)) return true
      if (!this.maySee(userId, listing)) return false
      if (tab === 'friends') return listing.userIds.some((memberId) => world.friends(userId, memberId))
      return tab !== 'community' || world.communities.get(listing.communityId ?? '')?.members.has(userId) === true
    }
    const views = [...this.state.listings.values()]
      .toReversed()
      .filter(isShown)
      .map((one) => this.view(one, account))
    const place = ({ mine }: ArenaListing) => (mine.owner || mine.request ? 0 : mine.refusal ? 2 : 1)
    return views.sort((a, b) => place(a) - place(b)).slice(0, ARENA_LIMITS.listingsPage)
  }

  /** Players whom few trust see each other's listings only, and nobody sees people whom they avoid. */
  maySee(userId: Snowflake, { userIds }: ListingState): boolean {
    const { world } = this.platform
    const isDoubtful = (id: Snowflake) => hasLowTrust(world.staff.setting('arena'), { trust: trustOf(world, id) })
    return (
      isDoubtful(userId) === isDoubtful(userIds[0]!) &&
      !userIds.some((memberId) => this.arena.areKeptApart(userId, memberId))
    )
  }

  view(listing: ListingState, account: Account): ArenaListing {
    const { world } = this.platform
    const userId = account.user.id
    const { id, gameId, mode, description, userIds, requests, teamId, communityId } = listing
    const isOwner = userIds[0] === userId
    const isMember = userIds.includes(userId)
    const scores = userIds.flatMap((memberId) => trustOf(world, memberId) ?? [])
    const isAsking = requests.get(userId)?.status === 'PENDING'
    const community = world.communities.get(communityId ?? '')
    const { slotsTotal, rankMin, rankMax, neededRoleIds, micRequired, language } = listing
    return {
      ...{ id, gameId, mode, description, slotsTotal, rankMin, rankMax, neededRoleIds, micRequired, language },
      status: listing.isClosed ? 'CLOSED' : userIds.length >= slotsTotal ? 'FULL' : 'OPEN',
      slotsFilled: userIds.length,
      community: community ? { name: community.name } : null,
      expiresAt: world.iso(listing.expiresAt),
      avgTrust: scores.length ? Math.round(scores.reduce((sum, score) => sum + score, 0) / scores.length) : null,
      members: userIds.map((memberId) => userView(world, memberId)),
      sessionId: isMember ? teamId : null,
      mine: {
        owner: isOwner,
        request: isMember && !isOwner ? 'ACCEPTED' : isAsking ? 'PENDING' : null,
        refusal: (isMember && !isOwner) || isAsking ? null : this.refusalOf(listing, account),
        pendingRequests: isOwner ? this.pendingOf(listing).length : 0,
        extensionsLeft: isOwner ? listing.extensionsLeft : 0,
      },
    }
  }

  private pendingOf({ requests }: ListingState): Snowflake[] {
    return [...requests].flatMap(([userId, { status }]) => (status === 'PENDING' ? [userId] : []))
  }

  /** Why somebody cannot join; whether they have a microphone shows only when they ask. */
  refusalOf(listing: ListingState, account: Account, hasMic = true): ListingRefusal | null {
    const { world } = this.platform
    const userId = account.user.id
    const rank = rankIndexOf(world, userId, listing.gameId)
    const { rankMin, rankMax, communityId, minTrust } = listing
    const hasRankRange = rankMin !== null || rankMax !== null
    const reasons: [ListingRefusal, boolean][] = [
      ['own', listing.userIds[0] === userId],
      ['closed', listing.isClosed || listing.expiresAt <= this.platform.now()],
      ['full', listing.userIds.length >= listing.slotsTotal],
      ['pool', eligibilityOf(world, account).pool !== listing.pool],
      ['community', communityId !== null && !world.communities.get(communityId)?.members.has(userId)],
      ['profile', hasRankRange && rank === null],
      ['rank', rank !== null && (rank < (rankMin ?? 0) || rank > (rankMax ?? Number.POSITIVE_INFINITY))],
      ['mic', listing.micRequired && !hasMic],
      ['language', listing.language === 'tr' && !speaksTurkish(account)],
      ['trust', minTrust !== null && !meetsTrust(world.staff.setting('arena'), trustOf(world, userId), minTrust)],
      ['busy', !isFree(world, userId)],
      ['rejected', listing.requests.get(userId)?.status === 'REJECTED'],
    ]
    return reasons.find(([, holds]) => holds)?.[0] ?? null
  }

  /** Informs one person about the result of a request, and everybody else about the changed list. */
  tell(listing: ListingState, personal: Record<Snowflake, { request: string; sessionId: Snowflake | null }> = {}) {
    const { world, gateway } = this.platform
    gateway.send(world.accounts.keys(), 'ARENA_LISTING_UPDATE', (userId: Snowflake) => {
      const isMember = listing.userIds.includes(userId)
      const shown = { listingId: listing.id, request: null, sessionId: isMember ? listing.teamId : null }
      return isMember || personal[userId] || this.maySee(userId, listing)
        ? { ...shown, ...personal[userId] }
        : undefined
    })
  }

  // ── Owners ──────────────────────────────────────────────────────────────────────────────────────────────────────

  open(account: Account, wanted: z.infer<typeof CreateListingRequest>) {
    const { world } = this.platform
    const userId = account.user.id
    const pool = requirePool(world, account)
    const game = this.arena.requireGame(wanted.gameId)
    if (!game.modes.some(({ code, enabled }) => enabled && code === wanted.mode))
      throw invalid('Bu oyunda böyle bir mod yok.', 'mode')
    if (!game.regions.includes(wanted.region)) throw invalid('Bu oyun bu bölgede oynanmıyor.', 'region')
    if (!game.teamSizes.includes(wanted.slotsTotal)) throw invalid('Bu oyunda böyle bir takım yok.', 'slotsTotal')
    if (!wanted.neededRoleIds.every((id) => game.roles.some((role) => role.id === id))) {
      throw invalid('Bu oyunda böyle bir rol yok.', 'neededRoleIds')
    }
    if (wanted.communityId && !world.communities.get(wanted.communityId)?.members.has(userId)) {
      throw unknown('COMMUNITY')
    }
    if (this.state.listingOf(userId)) throw conflict('Zaten açık bir ilanın var.', 'listing')
    if (!isFree(world, userId)) throw conflict('Şu an başka bir takımdasın.', 'busy')
    const { hasMic: _, ...wishes } = wanted
    this.tell(openListing(world, { ...wishes, pool, userIds: [userId] }))
  }

  private requireOwn(userId: Snowflake, id: Snowflake): ListingState {
    const listing = this.state.listings.get(id)
    if (!listing) throw unknown('LISTING')
    if (listing.userIds[0] !== userId) throw forbidden('Bu ilan senin değil.')
    if (listing.isClosed) throw conflict(REFUSALS.closed, 'closed')
    return listing
  }

  extend(userId: Snowflake, id: Snowflake) {
    const listing = this.requireOwn(userId, id)
    if (!listing.extensionsLeft) throw conflict('Bu ilanın süresi artık uzatılamaz.', 'extensions')
    listing.extensionsLeft -= 1
    listing.expiresAt += lifetimeMs(this.platform.world)
    this.tell(listing)
  }

  close(userId: Snowflake, id: Snowflake) {
    this.shut(this.requireOwn(userId, id))
  }

  /** The team stays together, only nobody else comes. */
  private shut(listing: ListingState) {
    listing.isClosed = true
    this.tell(listing)
    listing.requests.clear()
  }

  requests(userId: Snowflake, id: Snowflake): ArenaListingRequest[] {
    const { world } = this.platform
    const listing = this.requireOwn(userId, id)
    const game = this.state.games.get(listing.gameId)
    return this.pendingOf(listing).map((askerId) => {
      const profile = this.state.profileOf(askerId, listing.gameId)
      return {
        user: userView(world, askerId),
        rankName: game?.ranks.find((rank) => rank.id === profile?.rankId)?.name ?? null,
        roleNames: game?.roles.filter((role) => profile?.roleIds.includes(role.id)).map(({ name }) => name) ?? [],
        hasMic: listing.requests.get(askerId)?.hasMic ?? false,
      }
    })
  }

  decide(userId: Snowflake, id: Snowflake, askerId: Snowflake, accept: boolean) {
    const listing = this.requireOwn(userId, id)
    const request = listing.requests.get(askerId)
    if (request?.status !== 'PENDING') throw conflict('Bu istek geri çekilmiş.', 'withdrawn')
    if (accept) this.accept(listing, askerId)
    else {
      request.status = 'REJECTED'
      this.tell(listing, { [askerId]: { request: 'REJECTED', sessionId: null } })
    }
    if (!this.pendingOf(listing).length) this.arena.answered(userId, 'listing_request')
  }

  // ── Those who want to join ──────────────────────────────────────────────────────────────────────────────────────

  join(account: Account, id: Snowflake, hasMic: boolean): ArenaListing {
    const { world } = this.platform
    const userId = account.user.id
    requirePool(world, account)
    const listing = this.state.listings.get(id)
    if (!listing || !(listing.userIds.includes(userId) || this.maySee(userId, listing))) throw unknown('LISTING')
    if (listing.userIds.indexOf(userId) > 0 || listing.requests.get(userId)?.status === 'PENDING') {
      return this.view(listing, account)
    }
    const refusal = this.refusalOf(listing, account, hasMic)
    if (refusal) throw conflict(REFUSALS[refusal], refusal)
    listing.requests.set(userId, { status: 'PENDING', hasMic, at: this.platform.now() })
    if (listing.autoAccept) this.accept(listing, userId)
    else {
      const gameName = this.state.games.get(listing.gameId)?.name
      this.arena.notify(listing.userIds[0]!, 'listing_request', { gameName, actor: userView(world, userId) })
      this.tell(listing)
    }
    return this.view(listing, account)
  }

  withdraw(userId: Snowflake, id: Snowflake) {
    const listing = this.state.listings.get(id)
    if (listing?.requests.get(userId)?.status !== 'PENDING') return
    listing.requests.delete(userId)
    this.tell(listing)
  }

  accept(listing: ListingState, userId: Snowflake) {
    const { world } = this.platform
    if (listing.userIds.length >= listing.slotsTotal) throw conflict(REFUSALS.full, 'full')
    if (!isFree(world, userId)) throw conflict('Bu oyuncu bu arada başka bir takıma girdi.', 'member')
    const game = this.state.games.get(listing.gameId)
    listing.requests.delete(userId)
    listing.userIds = [...listing.userIds, userId]
    const withRole = (memberId: Snowflake) => {
      const own = this.state.profileOf(memberId, listing.gameId)?.roleIds ?? []
      return { userId: memberId, roleId: own.find((id) => listing.neededRoleIds.includes(id)) ?? own[0] ?? null }
    }
    const { gameId, mode } = listing
    const current = this.state.teams.get(listing.teamId ?? '')
    if (current) this.arena.teams.add(current, [withRole(userId)])
    else {
      const players = listing.userIds.map(withRole)
      listing.teamId = this.arena.teams.form({ source: 'LISTING', gameId, mode, players }).id
    }
    const sessionId = listing.teamId
    this.tell(listing, { [userId]: { request: 'ACCEPTED', sessionId } })
    this.arena.notify(userId, 'listing_accepted', { sessionId, gameName: game?.name })
  }

  /** Somebody has found a team: elsewhere nobody waits for them. */
  withdrawAll(userId: Snowflake) {
    for (const listing of this.state.listings.values()) this.withdraw(userId, listing.id)
  }

  // ── With the team and the clock ─────────────────────────────────────────────────────────────────────────────────

  /** Whether the team still waits for others. */
  isFilling(team: Team): boolean {
    return [...this.state.listings.values()].some(
      ({ teamId, isClosed, userIds, slotsTotal }) => teamId === team.id && !isClosed && userIds.length < slotsTotal,
    )
  }

  /** The match has begun or is over: nobody else comes. */
  settled(team: Team) {
    for (const listing of this.state.listings.values()) {
      if (listing.teamId === team.id && !listing.isClosed) this.shut(listing)
    }
  }

  /** A member has left: their place is free again. Without its owner a listing is over. */
  left(team: Team, userId: Snowflake) {
    const listing = [...this.state.listings.values()].find(({ teamId, isClosed }) => teamId === team.id && !isClosed)
    if (!listing) return
    if (listing.userIds[0] === userId) return this.shut(listing)
    listing.userIds = listing.userIds.filter((memberId) => memberId !== userId)
    this.tell(listing)
  }

  private mayLead({ userIds: [ownerId] }: ListingState): boolean {
    return eligibilityOf(this.platform.world, this.platform.account(ownerId!)).ok
  }

  keepTime() {
    const now = this.platform.now()
    for (const listing of this.state.listings.values()) {
      if (listing.isClosed) this.state.listings.delete(listing.id)
      else if (now >= listing.expiresAt || !this.mayLead(listing)) this.shut(listing)
    }
  }
}
