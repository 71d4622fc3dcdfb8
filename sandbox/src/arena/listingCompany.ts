/** What sample people do about listings: they keep some open, let others in, and ask to join where players are missing. */
import type { Snowflake } from '@kelva/contract/records'
import type { Platform } from '../platform'
import { type Listings, openListing } from './listings'
import { isFree } from './players'
import type { ListingState } from './state'

/** Between one step of theirs and the next. */
const STEP_MS = 4000

export class ListingCompany {
  constructor(
    private readonly platform: Platform,
    private readonly listings: Listings,
  ) {}

  private get state() {
    return this.platform.world.arena
  }

  keepTime() {
    if (!this.state.hasCompany) return
    for (const listing of this.state.listings.values()) {
      if (listing.isClosed || listing.userIds.length >= listing.slotsTotal) continue
      if (this.hasSampleOwner(listing)) this.answer(listing)
      this.ask(listing)
    }
    this.reopen()
  }

  private hasSampleOwner({ userIds }: ListingState): boolean {
    return this.platform.account(userIds[0]!).resident
  }

  private answer(listing: ListingState) {
    const now = this.platform.now()
    const [askerId] =
      [...listing.requests].find(([, { status, at }]) => status === 'PENDING' && now >= at + STEP_MS) ?? []
    if (askerId && isFree(this.platform.world, askerId)) this.listings.accept(listing, askerId)
  }

  /** Sample people ask one after the other, some time after the latest change to the team. */
  private ask(listing: ListingState) {
    const requests = [...listing.requests.values()]
    const team = this.state.teams.get(listing.teamId ?? '')
    if (requests.some(({ status }) => status === 'PENDING') || (this.hasSampleOwner(listing) && !team)) return
    const joined = team?.members.map(({ joinedAt }) => joinedAt) ?? []
    const latest = Math.max(listing.createdAt, ...requests.map(({ at }) => at), ...joined)
    if (this.platform.now() < latest + STEP_MS) return
    const next = [...this.state.samplePlayers.values()].find(({ userId, hasMic }) => {
      if (!isFree(this.platform.world, userId) || !this.listings.maySee(userId, listing)) return false
      this.takeRank(userId, listing)
      return this.listings.refusalOf(listing, this.platform.account(userId), hasMic) === null
    })
    if (next) this.listings.join(this.platform.account(next.userId), listing.id, next.hasMic)
  }

  /** Sample people are as good at a game as its listings ask for. */
  private takeRank(userId: Snowflake, { gameId, region, rankMin, rankMax, neededRoleIds }: ListingState) {
    const ranks = this.state.games.get(gameId)?.ranks ?? []
    const middle = Math.ceil(((rankMin ?? 1) + (rankMax ?? ranks.length)) / 2)
    const rankId = ranks.find(({ rankIndex }) => rankIndex === middle)?.id ?? null
    const own = this.state.profiles.get(userId) ?? new Map()
    this.state.profiles.set(userId, own.set(gameId, { gameId, rankId, roleIds: neededRoleIds.slice(0, 1), region }))
  }

  /** Opens a sample listing again once its time is over. */
  private reopen() {
    for (const plan of this.state.sampleListings) {
      const isThere = [...this.state.listings.values()].some(
        ({ isClosed, description }) => !isClosed && description === plan.description,
      )
      if (isThere || !plan.userIds.every((userId) => isFree(this.platform.world, userId))) continue
      this.listings.tell(openListing(this.platform.world, plan))
    }
  }
}
