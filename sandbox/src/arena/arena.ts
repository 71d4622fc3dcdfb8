/** The arena: brings together people who want to play, and keeps its times by the platform's clock. */
import { DAY_MS } from '@kelva/contract/durations'
import type { Snowflake, UserNotification } from '@kelva/contract/records'
import type { Platform } from '../platform'
import { unknown } from '../refusals'
import { ListingCompany } from './listingCompany'
import { Listings } from './listings'
import { Parties } from './parties'
import { Queue } from './queue'
import { Ratings } from './ratings'
import { ArenaRewards } from './rewards'
import { Squads } from './squads'
import type { GameState } from './state'
import { Teams } from './teams'

type NewsKind =
  | 'listing_request'
  | 'listing_accepted'
  | 'guest_invite'
  | 'party_invite'
  | 'widen'
  | 'match_found'
  | 'rating_pending'
  | 'squad_invite'
  | 'squad_formed'

export class Arena {
  readonly parties: Parties
  readonly queue: Queue
  readonly teams: Teams
  readonly listings: Listings
  readonly ratings: Ratings
  readonly squads: Squads
  readonly rewards: ArenaRewards

  constructor(private readonly platform: Platform) {
    this.parties = new Parties(platform, this)
    this.queue = new Queue(platform, this)
    this.teams = new Teams(platform, this)
    this.listings = new Listings(platform, this)
    this.ratings = new Ratings(platform, this)
    this.squads = new Squads(platform, this)
    this.rewards = new ArenaRewards(platform)
    const company = new ListingCompany(platform, this.listings)
    let lastLook = Number.POSITIVE_INFINITY
    platform.watchClock(() => {
      const now = platform.now()
      const passedMs = Math.max(0, now - lastLook)
      lastLook = now
      this.teams.keepTime(passedMs)
      this.listings.keepTime()
      company.keepTime()
      this.ratings.keepTime()
      this.squads.keepTime(passedMs)
      this.rewards.keepTime()
      this.parties.keepTime()
      this.queue.keepTime()
    })
  }

  /** A game that is open to players. */
  requireGame(id: Snowflake): GameState {
    const game = this.platform.world.arena.games.get(id)
    if (!game?.enabled) throw unknown('GAME')
    return game
  }

  /** True if one has blocked the other, and for some time after one of them would not play with the other again. */
  areKeptApart(a: Snowflake, b: Snowflake): boolean {
    const { accounts, arena, staff } = this.platform.world
    const since = this.platform.now() - staff.setting('arena').noRematchDays * DAY_MS
    const hasRefused = arena.ratings.some(
      ({ raterId, userId, rematch, at }) =>
        !rematch && at > since && ((raterId === a && userId === b) || (raterId === b && userId === a)),
    )
    if (hasRefused) return true
    const blocks = (one: Snowflake, other: Snowflake) => accounts.get(one)?.relations.get(other)?.type === 'BLOCKED'
    return blocks(a, b) || blocks(b, a)
  }

  /** Friends, squad members and recent teammates may invite each other to a party. */
  mayInvite(userId: Snowflake, otherId: Snowflake): boolean {
    if (this.platform.world.friends(userId, otherId) || this.squads.areTogether(userId, otherId)) return true
    return this.squads.recentTeammates(userId).some(({ user }) => user.id === otherId)
  }

  /** Somebody has a team now, so they stop waiting for others. */
  entered(userId: Snowflake) {
    this.listings.withdrawAll(userId)
    this.parties.matched(userId)
  }

  notify(userId: Snowflake, kind: NewsKind, news: Record<string, unknown> & Pick<UserNotification, 'actor'>) {
    const { actor, ...extra } = news
    this.platform.notify(userId, { type: 'ARENA', tab: 'system', ...(actor && { actor }), extra: { kind, ...extra } })
  }

  /** Marks a notification as read once its question has been answered. */
  answered(userId: Snowflake, kind: NewsKind, sessionId?: Snowflake) {
    const account = this.platform.account(userId)
    const answered = account.notifications.filter(
      ({ type, readAt, extra }) =>
        type === 'ARENA' && !readAt && extra.kind === kind && (!sessionId || extra.sessionId === sessionId),
    )
    for (const notification of answered) notification.readAt = this.platform.world.iso()
    if (answered.length) this.platform.notificationsRead(account, { ids: answered.map(({ id }) => id) })
  }
}
