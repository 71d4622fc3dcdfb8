/** The arena: brings together people who want to play, and keeps its times by the platform's clock. */
import type { Snowflake, UserNotification } from '../../../apps/web/src/core/records'
import type { Platform } from '../platform'
import { unknown } from '../refusals'
import { Parties } from './parties'
import { Queue } from './queue'
import type { GameState } from './state'
import { Teams } from './teams'

type NewsKind = 'party_invite' | 'guest_invite' | 'widen' | 'match_found'

export class Arena {
  readonly parties: Parties
  readonly queue: Queue
  readonly teams: Teams

  constructor(private readonly platform: Platform) {
    this.parties = new Parties(platform, this)
    this.queue = new Queue(platform, this)
    this.teams = new Teams(platform, this)
    platform.watchClock(() => {
      this.teams.keepTime()
      this.parties.keepTime()
      this.queue.keepTime()
    })
  }

  requireGame(id: Snowflake): GameState {
    const game = this.platform.world.arena.games.get(id)
    if (!game) throw unknown('GAME')
    return game
  }

  /** People of whom one has blocked the other never meet. */
  areKeptApart(a: Snowflake, b: Snowflake): boolean {
    const { accounts } = this.platform.world
    const blocks = (one: Snowflake, other: Snowflake) => accounts.get(one)?.relations.get(other)?.type === 'BLOCKED'
    return blocks(a, b) || blocks(b, a)
  }

  mayInvite(userId: Snowflake, otherId: Snowflake): boolean {
    return this.platform.world.friends(userId, otherId)
  }

  notify(userId: Snowflake, kind: NewsKind, news: Record<string, unknown> & Pick<UserNotification, 'actor'>) {
    const { actor, ...extra } = news
    this.platform.notify(userId, { type: 'ARENA', tab: 'system', ...(actor && { actor }), extra: { kind, ...extra } })
  }
}
