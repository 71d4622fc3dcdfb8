/** Teams and their rooms: a conversation with voice that opens by itself, and closes some time after the match. */

import type { ArenaMode, ArenaSession } from '@kelva/contract/arena'
import { HOUR_MS, MINUTE_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { Platform } from '../platform'
import { conflict, forbidden, unknown } from '../refusals'
import type { Account, ConversationState } from '../state'
import { conversationView, userView } from '../views'
import type { Arena } from './arena'
import { eligibilityOf } from './eligibility'
import { isOpen, pairKey, type Team, type TeamMember } from './state'
import { GATHER_MS } from './times'
import { sessionView } from './views'

/**
 * Takes a team from its forming to the closing of its room. `form` creates the conversation and
 * the team and hands the players to `add`; from then on `keepTime` moves the status from FORMING
 * to ACTIVE, ENDED and CLOSED, while members can end the match sooner with `finish`. Presence in
 * the voice room decides who has arrived, who has gone and who has talked with whom, and the
 * ratings later build on that. Members who leave stay in the list with a `leftAt`, and changes
 * reach the members through `tell`.
 */
const TEAM_NAMES = [
  'Gece Nöbeti',
  'Kuzey Rüzgârı',
  'Sessiz Adımlar',
  'Kızıl Şafak',
  'Son Tur',
  'Demir Çember',
  'Mavi Alev',
  'Kırık Pusula',
  'Yıldız Avcıları',
  'Fırtına Ekibi',
  'Gölge Takımı',
  'Altın Vuruş',
] as const
/** Sample people come into the room one after the other. */
const NEXT_ARRIVAL_MS = 1200

/**
 * What `form` has to be told. `add` takes the same shape of `players` and sets the times of
 * joining itself.
 */
interface NewTeam {
  source: ArenaSession['source']
  gameId: Snowflake
  mode: ArenaMode
  players: readonly { userId: Snowflake; roleId: Snowflake | null }[]
}

/**
 * Keeps no teams of its own; they live in the world's arena state. Presence is only sampled in
 * `keepTime`, so talking time and absences are as fine as the steps in which it is called.
 */
export class Teams {
  constructor(
    private readonly platform: Platform,
    private readonly arena: Arena,
  ) {}

  private get state() {
    return this.platform.world.arena
  }

  /** The team; refuses anybody who does not belong to it. */
  require(id: Snowflake, userId: Snowflake): { team: Team; member: TeamMember } {
    const team = this.state.teams.get(id)
    const member = team?.members.find((one) => one.userId === userId)
    // A missing team and somebody else's team give the same refusal. Members who have left still
    // pass, so callers that care must look at `leftAt`.
    if (!team || !member) throw unknown('TEAM')
    return { team, member }
  }

  tell(team: Team) {
    // Guests and those who have left are told as well, since nobody is taken off the list.
    const userIds = team.members.map(({ userId }) => userId)
    this.platform.gateway.send(userIds, 'ARENA_SESSION_UPDATE', { session: sessionView(this.platform.world, team) })
  }

  // ── Coming together ─────────────────────────────────────────────────────────────────────────────────────────────

  form({ source, gameId, mode, players }: NewTeam): Team {
    const { world } = this.platform
    const now = this.platform.now()
    // With twelve names this looks at the last eleven teams, whatever their status, so at least
    // one name is always free. The fallback below only satisfies the type.
    const taken = [...this.state.teams.values()].slice(1 - TEAM_NAMES.length).map((team) => team.name)
    const name = TEAM_NAMES.find((one) => !taken.includes(one)) ?? TEAM_NAMES[0]
    const room: ConversationState = {
      id: world.newId(),
      type: 'GROUP_DM',
      arena: 'TEAM',
      memberIds: [],
      name,
      iconUrl: null,
      ownerId: null,
      lastMessageId: null,
    }
    // The room must be stored before `add` runs, which looks it up by the team's `channelId` and
    // does nothing without it.
    world.conversations.set(room.id, room)
    const team: Team = {
      id: world.newId(),
      name,
      status: 'FORMING',
      source,
      gameId,
      mode,
      channelId: room.id,
      members: [],
      partyCode: null,
      formedAt: now,
      startedAt: null,
      endedAt: null,
      closesAt: null,
      emptySince: now,
      together: new Map(),
      squadWishes: new Map(),
      isSquadDecided: false,
    }
    this.state.teams.set(team.id, team)
    this.add(team, players)
    return team
  }

  /** Brings people into the team and its conversation. */
  add(team: Team, players: NewTeam['players'], guest = false) {
    const { world } = this.platform
    const now = this.platform.now()
    const room = world.conversations.get(team.channelId)
    if (!room) return
    // Copied before the loop pushes to the same list, so that only those who were there already
    // get the update; newcomers get the whole conversation instead.
    const before = [...room.memberIds]
    for (const { userId, roleId } of players) {
      const member = { userId, guest, roleId, joinedAt: now, arrivedAt: null, awaySince: now, leftAt: null }
      // A player who has left may come back, and a guest may join the game.
      const known = team.members.find((one) => one.userId === userId)
      // Overwrites the old entry, so each person has just one. Somebody who returns has a new
      // `joinedAt`, no arrival and no `leftAt`, and is waited for like a newcomer.
      if (known) Object.assign(known, member)
      else team.members.push(member)
      if (!room.memberIds.includes(userId)) room.memberIds.push(userId)
    }
    // Sent after the loop, so that each newcomer's view already includes the others who came
    // along.
    for (const { userId } of players)
      this.platform.toUser(userId, 'CHANNEL_CREATE', conversationView(world, room, userId))
    this.platform.gateway.send(before, 'CHANNEL_UPDATE', (userId: Snowflake) => conversationView(world, room, userId))
    this.tell(team)
    if (!guest) for (const { userId } of players) this.arena.entered(userId)
  }

  inviteGuest(account: Account, teamId: Snowflake, guestId: Snowflake): Team {
    const { world } = this.platform
    const { team, member } = this.require(teamId, account.user.id)
    if (member.guest || member.leftAt) throw forbidden('Yalnızca takımdakiler misafir çağırabilir.')
    if (!isOpen(team)) throw conflict('Maç bitti, artık misafir çağrılamaz.', 'ended')
    // Comes before the checks on friendship and number, so a repeated invitation succeeds without
    // a second notice.
    if (team.members.some(({ userId }) => userId === guestId)) return team
    if (!world.friends(account.user.id, guestId)) {
      throw forbidden('Yalnızca arkadaşlarını çağırabilirsin.', 'NOT_FRIENDS')
    }
    // Counts the entries of all guests, including those who have left, so a departure does not
    // make room for another.
    if (team.members.filter(({ guest }) => guest).length >= world.staff.setting('arena').guestsMax) {
      throw conflict('Bu odaya daha fazla misafir çağrılamaz.', 'guests')
    }
    // The guest must be allowed in the arena and be in the inviter's pool, so that a guest cannot
    // bring the two age groups together.
    const { ok, pool } = eligibilityOf(world, this.platform.account(guestId))
    if (!ok || pool !== eligibilityOf(world, account).pool)
      throw conflict('Bu arkadaşın aynı yaş havuzunda değil.', 'pool')
    this.add(team, [{ userId: guestId, roleId: null }], true)
    const about = { sessionId: team.id, channelId: team.channelId, team: team.name }
    this.arena.notify(guestId, 'guest_invite', { ...about, actor: userView(world, account.user.id) })
    return team
  }

  setPartyCode(userId: Snowflake, teamId: Snowflake, code: string | null): Team {
    const { team } = this.require(teamId, userId)
    // The code can still change after the match, until the room closes; null removes it.
    if (team.status === 'CLOSED') throw conflict('Oda kapandı.', 'ended')
    team.partyCode = code
    this.tell(team)
    return team
  }

  // ── Going apart ─────────────────────────────────────────────────────────────────────────────────────────────────

  /** A member says that the match is over; twice is once. */
  finish(userId: Snowflake, teamId: Snowflake): Team {
    const { team, member } = this.require(teamId, userId)
    if (member.guest) throw forbidden('Misafirler maçı bitiremez.')
    // A second call leaves `endedAt` and `closesAt` alone, so it cannot keep the room open longer.
    if (isOpen(team)) this.end(team)
    return team
  }

  private end(team: Team) {
    const now = this.platform.now()
    const { sessionEndedOpenMinutes } = this.platform.world.staff.setting('arena')
    // The room outlives the match: with a setting of 10 minutes, a match that ends at 20:00 leaves
    // it open until `keepTime` finds 20:10 reached.
    Object.assign(team, { status: 'ENDED', endedAt: now, closesAt: now + sessionEndedOpenMinutes * MINUTE_MS })
    this.tell(team)
    this.arena.listings.settled(team)
    // Those who left earlier were asked by `leave` at that moment, so they are not asked again.
    this.arena.ratings.ask(
      team,
      team.members.filter(({ leftAt }) => !leftAt),
    )
  }

  private close(team: Team) {
    team.status = 'CLOSED'
    this.platform.calls.end(team.channelId)
    const room = this.platform.world.conversations.get(team.channelId)
    // The conversation is marked and not deleted, so it can still be looked up.
    if (room) room.isClosed = true
    this.tell(team)
  }

  /** Somebody has not come back for too long, or has left the conversation. */
  leave(team: Team, member: TeamMember) {
    // Keeps the first time of leaving, and asks for ratings only once.
    if (member.leftAt) return
    member.leftAt = this.platform.now()
    this.tell(team)
    this.arena.listings.left(team, member.userId)
    this.arena.ratings.ask(team, [member])
  }

  conversationLeft(channelId: Snowflake, userId: Snowflake) {
    const team = [...this.state.teams.values()].find((one) => one.channelId === channelId)
    const member = team?.members.find((one) => one.userId === userId)
    // Leaving the conversation after the match is no early departure. A `leftAt` set then would
    // lower the member's completion in the trust score.
    if (team && member && isOpen(team)) this.leave(team, member)
  }

  // ── By the clock ────────────────────────────────────────────────────────────────────────────────────────────────

  keepTime(passedMs: number) {
    const now = this.platform.now()
    for (const team of this.state.teams.values()) {
      if (team.status !== 'CLOSED') this.seatSamplePeople(team, now)
      // A team that ends in this step is closed in a later one at the earliest, because only one
      // of the two branches runs.
      if (isOpen(team)) this.keepOpen(team, now, passedMs)
      else if (team.status === 'ENDED' && now >= (team.closesAt ?? 0)) this.close(team)
    }
  }

  private keepOpen(team: Team, now: number, passedMs: number) {
    const { leftEarlyMinutes, sessionEmptyEndMinutes, sessionMaxHours } = this.platform.world.staff.setting('arena')
    const present = new Set(this.platform.voice.statesIn(team.channelId).map(({ userId }) => userId))
    for (const a of present) {
      for (const b of present) {
        // The comparison picks each pair once and skips a person with themselves. With three
        // people present and 1000 ms passed, three pairs gain 1000 ms each.
        if (a < b) team.together.set(pairKey(a, b), (team.together.get(pairKey(a, b)) ?? 0) + passedMs)
      }
    }
    if (present.size) team.emptySince = now
    for (const member of team.members) {
      if (!present.has(member.userId)) continue
      // The first arrival stays for judging punctuality, while `awaySince` moves along for as long
      // as the member is present.
      member.arrivedAt ??= now
      member.awaySince = now
    }
    const players = team.members.filter(({ guest, leftAt }) => !guest && !leftAt)
    const latest = Math.max(...players.map(({ joinedAt }) => joinedAt))
    // Everybody has come, or two minutes have passed since the last player joined. If players join
    // at 0:00 and 0:30, the match begins at 2:30 at the latest.
    const isComplete = players.every(({ arrivedAt }) => arrivedAt) || now - latest >= GATHER_MS
    if (team.status === 'FORMING' && isComplete && !this.arena.listings.isFilling(team)) {
      Object.assign(team, { status: 'ACTIVE', startedAt: now })
      // Absence while gathering does not count. Without this, somebody who never came could be
      // dropped by the check just below in the same step.
      for (const member of players) member.awaySince = now
      this.tell(team)
      this.arena.listings.settled(team)
    }
    if (team.status === 'ACTIVE') {
      for (const member of players) if (now - member.awaySince >= leftEarlyMinutes * MINUTE_MS) this.leave(team, member)
    }
    const isDeserted = now - team.emptySince >= sessionEmptyEndMinutes * MINUTE_MS
    // The longest duration counts from the forming, so it also ends a team that never became
    // active.
    if (isDeserted || now - team.formedAt >= sessionMaxHours * HOUR_MS) this.end(team)
  }

  /** Sample people come once somebody real talks in the room, and go when nobody real is left. */
  private seatSamplePeople(team: Team, now: number) {
    const { voice, world } = this.platform
    // Sample people never start a call; they only join one that is already going on.
    if (!world.calls.has(team.channelId)) return
    const isSample = (userId: Snowflake) => world.accounts.get(userId)?.resident ?? false
    const hasListener = voice.statesIn(team.channelId).some(({ userId }) => !isSample(userId))
    const samples = team.members.filter(({ userId, leftAt }) => isSample(userId) && !leftAt)
    for (const [index, { userId, joinedAt }] of samples.entries()) {
      const isHere = voice.stateOf(userId)?.channelId === team.channelId
      if (isHere && !hasListener) voice.end(userId)
      // Those already seated keep their place in the count. If three joined together, they come
      // after 1.2, 2.4 and 3.6 seconds.
      if (!isHere && hasListener && isOpen(team) && now >= joinedAt + NEXT_ARRIVAL_MS * (index + 1)) {
        voice.seatPlayer(userId, team.channelId, {})
      }
    }
  }
}
