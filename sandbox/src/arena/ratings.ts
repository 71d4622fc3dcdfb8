/** After a match everybody says whom they would play with again. */

import type { PendingRating, RatingForm } from '@kelva/contract/arena'
import type { RatingsRequest } from '@kelva/contract/arenaRequests'
import { HOUR_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { z } from 'zod'
import type { Platform } from '../platform'
import { conflict, invalid, unknown } from '../refusals'
import { userView } from '../views'
import type { Arena } from './arena'
import { reviewPlayer } from './review'
import { isOpen, type Team, type TeamMember } from './state'
import { voteWeight } from './trust'

/** Sample people take a moment to think. */
const SAMPLE_RATING_MS = 3000

const isPlayer = ({ guest }: TeamMember) => !guest
/**
 * Made for `every`, which also accepts an empty list; where a code is required, that is checked
 * separately.
 */
const hasCode = (choices: readonly { code: string }[]) => (code: string) =>
  choices.some((choice) => choice.code === code)

/**
 * Both people and sample people rate through `rate`, so the same checks, rewards and squad
 * decision apply to either. Who may rate, whom, and until when is settled in `require`.
 */
export class Ratings {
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

  /** Players only: guests have not played. */
  private require(teamId: Snowflake, userId: Snowflake) {
    const { team, member } = this.arena.teams.require(teamId, userId)
    if (member.guest) throw unknown('TEAM')
    // The end of the match counts before the person's own leaving. With a window of 24 hours,
    // somebody who leaves at hour 1 may rate until hour 25; if the match then ends at hour 2, that
    // becomes hour 26. While neither has happened there is no deadline and rating is closed.
    const since = team.endedAt ?? member.leftAt
    const deadline = since === null ? null : since + this.settings.ratingWindowHours * HOUR_MS
    // Teammates who left early are still among those to be rated.
    const mates = team.members.filter((one) => isPlayer(one) && one !== member)
    return { team, mates, deadline, isOpenNow: deadline !== null && this.platform.now() < deadline }
  }

  /**
   * The form can be read outside the window too; it then says that it is closed and offers no
   * reward.
   */
  form(teamId: Snowflake, userId: Snowflake): RatingForm {
    const { world } = this.platform
    const { team, mates, deadline, isOpenNow } = this.require(teamId, userId)
    const game = this.state.games.get(team.gameId)
    return {
      open: isOpenNow,
      deadline: deadline === null ? null : world.iso(deadline),
      sessionName: team.name,
      gameName: game?.name ?? '',
      zelReward: isOpenNow ? this.arena.rewards.forRatings(team, userId) : null,
      squadsOpen: !team.isSquadDecided,
      createSquad: team.squadWishes.get(userId) ?? false,
      tags: this.settings.tags,
      reasons: this.settings.reasons,
      members: mates.map((mate) => {
        const own = this.state.ratingOf(teamId, userId, mate.userId)
        return {
          user: userView(world, mate.userId),
          roleName: game?.roles.find(({ id }) => id === mate.roleId)?.name ?? null,
          mine: own ? { rematch: own.rematch, tagCodes: own.tagCodes, reasonCodes: own.reasonCodes } : null,
        }
      }),
    }
  }

  rate(userId: Snowflake, teamId: Snowflake, { ratings, createSquad }: z.infer<typeof RatingsRequest>) {
    const { team, mates, deadline, isOpenNow } = this.require(teamId, userId)
    if (!isOpenNow) {
      // No deadline means that the match is still running for this person; otherwise the time is
      // up.
      throw conflict(deadline ? 'Bu oturumun değerlendirme süresi doldu.' : 'Maç daha bitmedi.', 'not_open')
    }
    // The whole request is checked before anything is stored, so one bad entry cannot leave half
    // of the ratings behind.
    for (const { userId: mateId, rematch, tagCodes, reasonCodes } of ratings) {
      if (!mates.some((mate) => mate.userId === mateId)) throw unknown('USER')
      if (!tagCodes.every(hasCode(this.settings.tags))) throw invalid('Böyle bir etiket yok.', 'tagCodes')
      if (!reasonCodes.every(hasCode(this.settings.reasons))) throw invalid('Böyle bir sebep yok.', 'reasonCodes')
      if (!rematch && !reasonCodes.length) throw invalid('En az bir sebep seç.', 'reasonCodes')
    }
    const weight = voteWeight(this.platform.world, userId)
    for (const { userId: mateId, rematch, tagCodes, reasonCodes } of ratings) {
      // Tags belong to a yes and reasons to a no; whatever was sent for the other side is dropped.
      // The weight is kept with the rating as it is at this moment.
      const said = { rematch, tagCodes: rematch ? tagCodes : [], reasonCodes: rematch ? [] : reasonCodes, weight }
      const earlier = this.state.ratingOf(teamId, userId, mateId)
      // Rating again replaces what was said but keeps the time of the first rating.
      if (earlier) Object.assign(earlier, said)
      else this.state.ratings.push({ teamId, raterId: userId, userId: mateId, ...said, at: this.platform.now() })
    }
    // Reviews wait until every rating of the request is stored.
    for (const rating of ratings) if (!rating.rematch) reviewPlayer(this.platform.world, rating.userId)
    this.arena.rewards.rated(team, userId)
    team.squadWishes.set(userId, createSquad)
    // A request may cover only some teammates. The reminder goes away once each of them has a
    // rating, whether from this request or an earlier one.
    if (mates.every((mate) => this.state.ratingOf(teamId, userId, mate.userId))) {
      this.arena.answered(userId, 'rating_pending', teamId)
    }
    // Comes last, because this person's wish for a squad has to be recorded first.
    this.arena.squads.consider(team)
  }

  pending(userId: Snowflake): PendingRating[] {
    const teams = [...this.state.teams.values()].filter(({ members }) =>
      members.some((member) => member.userId === userId && isPlayer(member)),
    )
    // Teams are stored in the order they formed, so reversing puts the latest match first.
    return teams.toReversed().flatMap((team) => {
      const { mates, deadline, isOpenNow } = this.require(team.id, userId)
      const unrated = mates.filter((mate) => !this.state.ratingOf(team.id, userId, mate.userId)).length
      // Left out are matches still running, those past their deadline and those with nobody left
      // to rate.
      if (!isOpenNow || deadline === null || !unrated) return []
      const gameName = this.state.games.get(team.gameId)?.name ?? ''
      const about = { sessionId: team.id, sessionName: team.name, gameName }
      return { ...about, unrated, deadline: this.platform.world.iso(deadline) }
    })
  }

  /** Asks people for their ratings; the match is over, for everybody or only for them. */
  ask(team: Team, members: readonly TeamMember[]) {
    const gameName = this.state.games.get(team.gameId)?.name
    for (const { userId } of members.filter(isPlayer)) {
      // Somebody who was the only player has nobody to rate and is not asked.
      if (team.members.filter(isPlayer).length < 2) continue
      this.platform.toUser(userId, 'ARENA_RATING_PENDING', { sessionId: team.id })
      this.arena.notify(userId, 'rating_pending', { sessionId: team.id, gameName, team: team.name })
    }
  }

  keepTime() {
    const now = this.platform.now()
    for (const team of this.state.teams.values()) {
      // Once the squad is decided a team needs no more attention here; until then it is considered
      // again at each tick.
      if (isOpen(team) || team.isSquadDecided || team.endedAt === null) continue
      if (now >= team.endedAt + SAMPLE_RATING_MS) this.rateAsSamplePeople(team)
      this.arena.squads.consider(team)
    }
  }

  /** Sample people rate every teammate as good. */
  private rateAsSamplePeople(team: Team) {
    for (const [index, { userId, guest }] of team.members.entries()) {
      // `rate` records a squad wish, so having one means that this person has rated already. That
      // keeps sample people from rating again at each tick.
      if (guest || team.squadWishes.has(userId) || !this.platform.account(userId).resident) continue
      // `rate` would throw outside the window, and that would break off the tick for the remaining
      // teams.
      if (!this.require(team.id, userId).isOpenNow) continue
      const { tags } = this.settings
      // The place in the team picks the tag, so sample people vary: with three tags, the member at
      // index 4 gives the tag at index 1.
      const { code } = tags[index % tags.length]!
      const mates = team.members.filter((mate) => isPlayer(mate) && mate.userId !== userId)
      const ratings = mates.map((mate) => ({ userId: mate.userId, rematch: true, tagCodes: [code], reasonCodes: [] }))
      this.rate(userId, team.id, { ratings, createSquad: true })
    }
  }
}
