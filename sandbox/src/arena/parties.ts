/** Parties: friends who look for a team together. */
import type { Snowflake } from '@kelva/contract/records'
import type { Platform } from '../platform'
import { conflict, forbidden, unknown } from '../refusals'
import type { Account } from '../state'
import { userView } from '../views'
import type { Arena } from './arena'
import { eligibilityOf, requirePool } from './eligibility'
import { isFree } from './players'
import type { Party } from './state'

/**
 * Keeps the parties of the arena from the first invitation until they break up. A leader invites,
 * the invited answer through respond, and readyFor hands those who accepted to a search. The
 * leader is held in leaderId and not among the members, which the size check, the messages and the
 * end of a party all rely on. People go out through leave, which also removes a party that can't
 * go on. keepTime has to be called regularly, as it gives the answers of sample people and ends
 * idle parties.
 */
const SAMPLE_ANSWER_MS = 2500
/** A party that nobody uses is over after this time. */
const IDLE_MS = 30 * 60_000

export class Parties {
  constructor(
    private readonly platform: Platform,
    private readonly arena: Arena,
  ) {}

  private get state() {
    return this.platform.world.arena
  }

  private tell(party: Party) {
    // The leader is not among the members and has to be added. Only the party's id is sent, not
    // its content.
    const userIds = [party.leaderId, ...party.members.keys()]
    this.platform.gateway.send(userIds, 'ARENA_PARTY_UPDATE', { partyId: party.id })
  }

  /** Invites people to the party of this game, which begins with the first invitation. */
  invite(leader: Account, gameId: Snowflake, userIds: readonly Snowflake[]) {
    // All checks come before the first change, so one person who can't be invited refuses the
    // whole invitation and leaves existing parties as they were.
    const { world } = this.platform
    const now = this.platform.now()
    const leaderId = leader.user.id
    requirePool(this.platform.world, leader)
    const game = this.arena.requireGame(gameId)
    if (!isFree(world, leaderId)) throw conflict('Şu an başka bir takımdasın.', 'busy')
    for (const userId of userIds) {
      if (userId === leaderId || !world.accounts.has(userId)) throw unknown('USER')
      if (!this.arena.mayInvite(leaderId, userId)) {
        throw forbidden('Partiye arkadaşlarını ve son takım arkadaşlarını çağırabilirsin.', 'NOT_FRIENDS')
      }
    }
    const current = this.state.partyOf(leaderId)
    // Only a party that this person leads for the same game is carried on. Any other is left
    // further down.
    const own = current?.leaderId === leaderId && current.gameId === gameId ? current : null
    const invited = userIds.filter((userId) => !own?.members.has(userId))
    // Members exclude the leader, hence >=. If the largest team has 5 places, 4 members fit and a
    // fifth is refused. Invitations without an answer take up a place too.
    if ((own?.members.size ?? 0) + invited.length >= Math.max(...game.teamSizes)) {
      throw conflict('Parti bu oyun için büyük.', 'party_size')
    }
    if (current && !own) this.leave(current, leaderId)
    const party: Party = own ?? { id: world.newId(), gameId, leaderId, members: new Map(), usedAt: now }
    this.state.parties.set(party.id, party)
    party.usedAt = now
    for (const userId of invited) {
      // Only residents get a time to answer; null makes keepTime pass over everybody else.
      const answersAt = this.platform.account(userId).resident ? now + SAMPLE_ANSWER_MS : null
      party.members.set(userId, { accepted: false, hasMic: false, answersAt })
      this.arena.notify(userId, 'party_invite', { gameName: game.name, actor: userView(world, leaderId) })
    }
    this.tell(party)
  }

  respond(account: Account, partyId: Snowflake, accept: boolean, hasMic: boolean) {
    const { world } = this.platform
    const userId = account.user.id
    const party = this.state.parties.get(partyId)
    const member = party?.members.get(userId)
    if (!party || !member) throw unknown('PARTY')
    this.arena.answered(userId, 'party_invite')
    // Declining skips the checks below, so it works for people who are busy or in another pool. If
    // nobody else was invited, it ends the party.
    if (!accept) return this.leave(party, userId)
    // Accepting again changes nothing, not even the microphone given the first time.
    if (member.accepted) return
    const now = this.platform.now()
    const pool = requirePool(this.platform.world, account)
    if (eligibilityOf(this.platform.world, this.platform.account(party.leaderId)).pool !== pool) {
      throw conflict('Bu parti senin yaş havuzunda değil.', 'pool')
    }
    if (!isFree(world, userId)) throw conflict('Şu an başka bir takımdasın.', 'busy')
    if (!isFree(world, party.leaderId))
      throw conflict('Parti şu an takım arıyor. Biraz sonra yeniden dene.', 'searching')
    const other = this.state.partyOf(userId)
    // Comes after the last check, so that a refused answer doesn't cost somebody their other
    // party.
    if (other) this.leave(other, userId)
    Object.assign(member, { accepted: true, hasMic, answersAt: null })
    party.usedAt = now
    this.tell(party)
  }

  /** Without its leader or without anybody else a party is over. */
  private leave(party: Party, userId: Snowflake) {
    const ticket = this.state.ticketOf(userId)
    // Only a search that includes the leader is called off. A member's search without the leader
    // goes on.
    if (ticket?.userIds.includes(party.leaderId)) this.arena.queue.leave(userId)
    // Collected before the removal, so that the person who leaves hears of it as well.
    const userIds = [party.leaderId, ...party.members.keys()]
    party.members.delete(userId)
    if (party.leaderId === userId || !party.members.size) this.state.parties.delete(party.id)
    this.platform.gateway.send(userIds, 'ARENA_PARTY_UPDATE', { partyId: party.id })
  }

  /** Who looks for a team when the leader starts the search. */
  readyFor(leaderId: Snowflake, partyId: Snowflake, gameId: Snowflake): Snowflake[] {
    const party = this.state.parties.get(partyId)
    // A party that no longer exists ends up here too, since undefined matches no leader.
    if (party?.leaderId !== leaderId || party.gameId !== gameId) throw unknown('PARTY')
    party.usedAt = this.platform.now()
    // Those who have not answered stay behind. With no acceptance yet, the leader is returned
    // alone.
    return [leaderId, ...[...party.members].flatMap(([userId, { accepted }]) => (accepted ? [userId] : []))]
  }

  micsOf(partyId: Snowflake): Snowflake[] {
    // Covers members only, not the leader. hasMic stays false until somebody accepts, so open
    // invitations drop out by themselves; an unknown party gives an empty list.
    const members = this.state.parties.get(partyId)?.members ?? []
    return [...members].flatMap(([userId, { hasMic }]) => (hasMic ? [userId] : []))
  }

  /** People who have found a team need no party any more. */
  matched(userId: Snowflake) {
    const party = this.state.partyOf(userId)
    if (party) this.leave(party, userId)
  }

  keepTime() {
    const now = this.platform.now()
    // Goes over a copy, because answers and idle time can remove parties on the way.
    for (const party of [...this.state.parties.values()]) {
      for (const [userId, { accepted, answersAt }] of party.members) {
        if (accepted || answersAt === null || answersAt > now) continue
        const account = this.platform.account(userId)
        // Sample people accept if they are eligible and free at this moment, and decline
        // otherwise.
        const comes = eligibilityOf(this.platform.world, account).ok && isFree(this.platform.world, userId)
        this.respond(account, party.id, comes, true)
      }
      // Inviting, accepting and starting a search renew usedAt. A leader who is not free keeps the
      // party past its time, and taking the leader out ends it for everybody.
      if (now - party.usedAt >= IDLE_MS && isFree(this.platform.world, party.leaderId))
        this.leave(party, party.leaderId)
    }
  }
}
