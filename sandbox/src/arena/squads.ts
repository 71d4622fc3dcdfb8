/** Squads: people who all want to play with each other again, with a conversation that stays. */

import type { ArenaSquads, RecentTeammate } from '@kelva/contract/arena'
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import { dayOf } from '../economy/calendar'
import type { Platform } from '../platform'
import { unknown } from '../refusals'
import type { Account, ConversationState } from '../state'
import { conversationView, userView } from '../views'
import type { Arena } from './arena'
import { isOpen, type Squad, type SquadInvite, type Team } from './state'

/**
 * Turns mutual wishes to play again into invitations, and invitations into squads with a lasting
 * conversation. consider makes an invitation from a finished team, respond records the answers,
 * the second yes founds the squad and later ones join it. A squad's members are those of its
 * conversation, with no second list to keep in step. keepTime counts talking time for the reward,
 * lets sample residents answer after the four seconds set here, and clears away invitations that
 * are done.
 */
const SAMPLE_ANSWER_MS = 4000

export class Squads {
  constructor(
    private readonly platform: Platform,
    private readonly arena: Arena,
  ) {}

  /**
   * Read through the platform on each use, so that no old arena state is held if the world is
   * replaced.
   */
  private get state() {
    return this.platform.world.arena
  }

  view(userId: Snowflake): ArenaSquads {
    const { world } = this.platform
    const gameName = (gameId: Snowflake) => this.state.games.get(gameId)?.name ?? ''
    // The talking times are taken out here and stay on the server.
    const squads = [...this.state.squads.values()].flatMap(({ talkedMs: _, ...squad }) => {
      const memberIds = this.membersOf(squad.channelId)
      if (!memberIds.includes(userId)) return []
      return { ...squad, gameName: gameName(squad.gameId), members: memberIds.map((id) => userView(world, id)) }
    })
    // Null means invited but not yet answered. Somebody who was not invited gives undefined, so
    // the comparison must be strict.
    const invites = [...this.state.squadInvites.values()].filter(({ answers }) => answers.get(userId) === null)
    return {
      squads,
      invites: invites.map(({ id, teamName, gameId, expiresAt, answers }) => ({
        id,
        sessionName: teamName,
        gameName: gameName(gameId),
        expiresAt: world.iso(expiresAt),
        others: [...answers]
          .filter(([otherId, answer]) => otherId !== userId && answer !== false)
          .map(([otherId, answer]) => ({ user: userView(world, otherId), accepted: answer === true })),
      })),
    }
  }

  private membersOf(channelId: Snowflake): Snowflake[] {
    return this.platform.world.conversations.get(channelId)?.memberIds ?? []
  }

  /** Invites those who all said yes to each other, once everybody has spoken or the time for it is over. */
  consider(team: Team) {
    if (team.isSquadDecided || isOpen(team) || team.endedAt === null) return
    const now = this.platform.now()
    const players = team.members.filter(({ guest }) => !guest).map(({ userId }) => userId)
    const { ratingWindowHours, squadMax, squadInviteHours } = this.platform.world.staff.setting('arena')
    const isOver = now >= team.endedAt + ratingWindowHours * HOUR_MS
    // Before the time is over everybody has to have an entry, and a no counts as one. Afterwards
    // those who are silent are simply left out.
    if (!isOver && !players.every((userId) => team.squadWishes.has(userId))) return
    // Set before the outcome is known, so a team is decided once even when no invitation comes of
    // it.
    team.isSquadDecided = true
    const likes = (a: Snowflake, b: Snowflake) => this.state.ratingOf(team.id, a, b)?.rematch === true
    const agreed: Snowflake[] = []
    // People are taken in the team's order, and each must fit with all those already in. If A and
    // B like each other, and A and C do, but B and C do not, the order A, B, C gives A and B; C is
    // left out.
    for (const userId of players) {
      const isWelcome = agreed.every((other) => likes(userId, other) && likes(other, userId))
      if (team.squadWishes.get(userId) && isWelcome) agreed.push(userId)
    }
    if (agreed.length < 2) return
    const invite: SquadInvite = {
      id: this.platform.world.newId(),
      gameId: team.gameId,
      teamName: team.name,
      answers: new Map(agreed.slice(0, squadMax).map((userId) => [userId, null])),
      squadId: null,
      createdAt: now,
      expiresAt: now + squadInviteHours * HOUR_MS,
    }
    this.state.squadInvites.set(invite.id, invite)
    const gameName = this.state.games.get(team.gameId)?.name
    for (const userId of invite.answers.keys()) this.arena.notify(userId, 'squad_invite', { gameName, team: team.name })
    this.tell(invite.answers.keys())
  }

  private tell(userIds: Iterable<Snowflake>) {
    this.platform.gateway.send(userIds, 'ARENA_SQUAD_UPDATE', {})
  }

  respond(userId: Snowflake, inviteId: Snowflake, accept: boolean) {
    const invite = this.state.squadInvites.get(inviteId)
    // One comparison refuses three cases: an unknown invitation, somebody who is not on it, and
    // somebody who has already answered. An answer therefore cannot be changed.
    if (invite?.answers.get(userId) !== null) throw unknown('SQUAD_INVITE')
    invite.answers.set(userId, accept)
    this.arena.answered(userId, 'squad_invite')
    const accepted = [...invite.answers].flatMap(([id, answer]) => (answer ? [id] : []))
    // With three invited, the first yes is only recorded, the second founds the squad with two
    // members, and the third joins it. A no changes nothing but the answer.
    if (accept && invite.squadId) this.join(invite.squadId, userId)
    else if (accept && accepted.length > 1) this.found(invite, accepted)
    this.tell(invite.answers.keys())
  }

  private found(invite: SquadInvite, memberIds: Snowflake[]) {
    const { world } = this.platform
    const { gameId, teamName } = invite
    const room: ConversationState = {
      id: world.newId(),
      type: 'GROUP_DM',
      memberIds,
      name: teamName,
      iconUrl: null,
      ownerId: memberIds[0] ?? null,
      lastMessageId: null,
    }
    world.conversations.set(room.id, room)
    // Once this is set, respond sends every later yes to join instead of founding another squad.
    invite.squadId = world.newId()
    this.state.squads.set(invite.squadId, {
      id: invite.squadId,
      name: teamName,
      gameId,
      channelId: room.id,
      talkedMs: new Map(),
    })
    for (const userId of memberIds) this.welcome(room, userId, gameId)
  }

  private join(squadId: Snowflake, userId: Snowflake) {
    const squad = this.state.squads.get(squadId)
    const room = this.platform.world.conversations.get(squad?.channelId ?? '')
    // Somebody already in the room is not added or welcomed twice.
    if (!squad || !room || room.memberIds.includes(userId)) return
    // The member is added before the update goes out, because the views sent are built from the
    // room as it is then.
    room.memberIds.push(userId)
    this.platform.toPlace(room.id, 'CHANNEL_UPDATE', (id: Snowflake) => conversationView(this.platform.world, room, id))
    this.welcome(room, userId, squad.gameId)
  }

  private welcome(room: ConversationState, userId: Snowflake, gameId: Snowflake) {
    this.platform.toUser(userId, 'CHANNEL_CREATE', conversationView(this.platform.world, room, userId))
    const gameName = this.state.games.get(gameId)?.name
    this.arena.notify(userId, 'squad_formed', { channelId: room.id, gameName, team: room.name })
  }

  /** Calls the whole squad into a party. */
  inviteToParty(leader: Account, squadId: Snowflake, gameId: Snowflake) {
    const squad = this.state.squads.get(squadId)
    const memberIds = this.membersOf(squad?.channelId ?? '')
    // A squad that does not exist and one the leader is not in get the same refusal, so an
    // outsider cannot tell them apart.
    if (!squad || !memberIds.includes(leader.user.id)) throw unknown('SQUAD')
    const others = memberIds.filter((userId) => userId !== leader.user.id)
    if (others.length) this.arena.parties.invite(leader, gameId, others)
  }

  areTogether(a: Snowflake, b: Snowflake): boolean {
    return [...this.state.squads.values()].some(({ channelId }) => {
      const memberIds = this.membersOf(channelId)
      return memberIds.includes(a) && memberIds.includes(b)
    })
  }

  /** The people somebody has played with lately, the latest first. */
  recentTeammates(userId: Snowflake): RecentTeammate[] {
    const { world } = this.platform
    const since = this.platform.now() - world.staff.setting('arena').recentTeammateDays * DAY_MS
    const mates = new Map<Snowflake, RecentTeammate>()
    // The newest teams come first, and the map of mates keeps the order in which people were
    // added, so the result needs no sorting.
    for (const team of [...this.state.teams.values()].toReversed()) {
      const me = team.members.find((member) => member.userId === userId && !member.guest)
      // The time at which the person left counts before the team's end. A team that is still going
      // gives null and is skipped, unless the person has already left it.
      const playedAt = me && (me.leftAt ?? team.endedAt)
      if (!playedAt || playedAt < since) continue
      for (const mate of team.members) {
        if (mate === me || mate.guest || this.arena.areKeptApart(userId, mate.userId)) continue
        const known = mates.get(mate.userId)
        // Only the count grows for somebody met before; the game and time stay those of the latest
        // match.
        if (known) known.matches += 1
        else {
          const game = { gameId: team.gameId, gameName: this.state.games.get(team.gameId)?.name ?? '' }
          const user = userView(world, mate.userId)
          mates.set(mate.userId, { user, ...game, playedAt: world.iso(playedAt), matches: 1 })
        }
      }
    }
    return [...mates.values()]
  }

  /** A squad that really meets is paid for it. */
  private watch(squad: Squad, passedMs: number) {
    // One person waiting alone in the room does not count as meeting.
    if (this.platform.voice.statesIn(squad.channelId).length < 2) return
    const { minutes = 0, days = 1, windowDays = 7 } = this.platform.world.economy.rules.arena_squad_formed.config
    const now = this.platform.now()
    // The time is added once for the squad, however many are talking: five people in the room for
    // a minute make one minute.
    squad.talkedMs.set(dayOf(now), (squad.talkedMs.get(dayOf(now)) ?? 0) + passedMs)
    // Covers today and the days before it, with 0 for days without talk. If 30 minutes on 3 days
    // were asked for, days of 40, 0, 35, 10 and 30 minutes would be enough, and they need not
    // follow each other.
    const week = Array.from({ length: windowDays }, (_, day) => squad.talkedMs.get(dayOf(now - day * DAY_MS)) ?? 0)
    if (week.filter((talkedMs) => talkedMs >= minutes * MINUTE_MS).length < days) return
    for (const userId of this.membersOf(squad.channelId)) {
      this.platform.economy.earning.reward(userId, 'arena_squad_formed', { about: squad.id })
    }
  }

  keepTime(passedMs: number) {
    const now = this.platform.now()
    for (const squad of this.state.squads.values()) this.watch(squad, passedMs)
    // Goes through a copy, since invitations are deleted on the way.
    for (const invite of [...this.state.squadInvites.values()]) {
      if (now >= invite.createdAt + SAMPLE_ANSWER_MS) {
        for (const [userId, answer] of invite.answers) {
          if (answer === null && this.platform.account(userId).resident) this.respond(userId, invite.id, true)
        }
      }
      // An invitation stays only while it has time left and somebody has yet to answer. Residents
      // have answered just above, so one that they complete is cleared in the same pass.
      if (now < invite.expiresAt && [...invite.answers.values()].includes(null)) continue
      this.state.squadInvites.delete(invite.id)
      // Sent after the deletion, so that a view fetched in response no longer shows the
      // invitation.
      this.tell(invite.answers.keys())
    }
  }
}
