/** The arena's records as one person gets them. */
import type { ArenaCatalog, ArenaGame, ArenaQueueState, ArenaSession, MatchProposal } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import type { Account, World } from '../state'
import { userView } from '../views'
import { eligibilityOf } from './eligibility'
import { rangeOf } from './matching'
import { isFree } from './players'
import type { GameState, Party, Proposal, Team, Ticket } from './state'

/**
 * The count of people searching adds two groups: everybody on a ticket for this game, and those
 * sample players of the game who are free.
 */
function gameView(world: World, game: GameState): ArenaGame {
  const { tickets, samplePlayers } = world.arena
  const isHere = ({ gameId }: { gameId: Snowflake }) => gameId === game.id
  // Counts people and not tickets: one ticket with three userIds adds three.
  const searching = [...tickets.values()].filter(isHere).flatMap(({ userIds }) => userIds)
  const company = [...samplePlayers.values()].filter((player) => isHere(player) && isFree(world, player.userId))
  const listings = [...world.arena.listings.values()].filter((one) => isHere(one) && !one.isClosed)
  const { id, slug, name, picture, regions, teamSizes, ranks, modes, roles } = game
  // Modes that are not enabled are left out, and the flag itself is not passed on. Roles are cut
  // down to id and name, so a new field of a role stays on the server until it is added here.
  return {
    ...{ id, slug, name, regions, teamSizes, ranks },
    image: picture ? { url: picture, srcSet: null } : null,
    modes: modes.flatMap(({ code, rankRequired, enabled }) => (enabled ? { code, rankRequired } : [])),
    roles: roles.map((role) => ({ id: role.id, name: role.name })),
    searching: searching.length + company.length,
    openListings: listings.length,
  }
}

export function catalogView(world: World, account: Account): ArenaCatalog {
  const { arena } = world
  const { regions, listingMinutes } = world.staff.setting('arena')
  const userId = account.user.id
  // A Map keeps the order of insertion, so this finds the room added last among those not closed.
  // Somebody who has left stays in members with leftAt set, and such a room no longer counts as
  // active.
  const room = [...arena.teams.values()].findLast(
    ({ status, members }) =>
      status !== 'CLOSED' && members.some((member) => member.userId === userId && member.leftAt === null),
  )
  // The filter yields a new array, so sorting it leaves the arena's own Map of games as it was.
  return {
    games: [...arena.games.values()]
      .filter(({ enabled }) => enabled)
      .sort((a, b) => a.position - b.position)
      .map((game) => gameView(world, game)),
    regions,
    profiles: [...(arena.profiles.get(userId)?.values() ?? [])],
    eligibility: eligibilityOf(world, account),
    limits: { listingMinutes },
    activeSessionId: room?.id ?? null,
  }
}

/**
 * Each part is null when the person has none of it, so the client gets the same shape whether
 * somebody is waiting, invited or idle.
 */
export function queueView(world: World, userId: Snowflake): ArenaQueueState {
  const { arena } = world
  const ticket = arena.ticketOf(userId)
  const party = arena.partyOf(userId)
  const proposal = arena.proposalOf(userId)
  // Without a cooldown the value is 0, which is never later than now, so it ends as null just like
  // one that has run out.
  const cooldownUntil = arena.cooldowns.get(userId) ?? 0
  // The strict comparison matters: for parties the person does not belong to the value is
  // undefined, and for those already joined it is true. Neither is an open invitation.
  const invites = [...arena.parties.values()].filter(({ members }) => members.get(userId)?.accepted === false)
  return {
    ticket: ticket ? ticketView(world, ticket) : null,
    party: party ? partyView(world, party) : null,
    partyInvites: invites.map(({ id, gameId, leaderId }) => ({ id, gameId, leader: userView(world, leaderId) })),
    proposal: proposal ? proposalView(world, proposal, userId) : null,
    cooldownUntil: cooldownUntil > world.now() ? world.iso(cooldownUntil) : null,
  }
}

/**
 * Status, range and prompt are derived anew each time. The range depends on the present moment, so
 * two views of an unchanged ticket may differ.
 */
const ticketView = (world: World, ticket: Ticket) => ({
  gameId: ticket.gameId,
  status: ticket.proposalId ? 'PROPOSED' : 'SEARCHING',
  since: world.iso(ticket.since),
  range: rangeOf(world.staff.setting('arena'), ticket, world.now()),
  prompt: ticket.isPrompted && !ticket.isWidened ? ('widen' as const) : null,
})

const partyView = (world: World, { id, gameId, leaderId, members }: Party) => ({
  id,
  gameId,
  leader: userView(world, leaderId),
  members: [...members].map(([userId, { accepted }]) => ({ user: userView(world, userId), accepted })),
})

/**
 * The same proposal looks different to each viewer: myResponse, me and foundInSeconds depend on
 * viewerId, so a view must not be shared between players.
 */
export function proposalView(world: World, proposal: Proposal, viewerId: Snowflake): MatchProposal {
  const { id, mode, players, traits, createdAt } = proposal
  const game = world.arena.games.get(proposal.gameId)
  // Players without a trust score are dropped and do not count as zero, while a score of 0 stays
  // in. Scores of 80, 91 and null give 171 / 2 = 85.5, shown as 86; with no scores the average is
  // null.
  const scores = players.flatMap(({ trust }) => trust ?? [])
  // The waiting time runs from the viewer's own ticket to the creation of the proposal: 12,600 ms
  // become 13 seconds. Without a ticket it is 0.
  const own = [...world.arena.tickets.values()].find(({ userIds }) => userIds.includes(viewerId))
  return {
    id,
    status: 'PENDING',
    expiresAt: world.iso(proposal.expiresAt),
    myResponse: players.find(({ userId }) => userId === viewerId)?.answer ?? 'PENDING',
    gameName: game?.name ?? '',
    mode,
    foundInSeconds: Math.max(0, Math.round((createdAt - (own?.since ?? createdAt)) / 1000)),
    avgTrust: scores.length ? Math.round(scores.reduce((sum, score) => sum + score, 0) / scores.length) : null,
    traits,
    members: players.map(({ userId, rankIndex, roleId, trust }) => ({
      user: userView(world, userId),
      me: userId === viewerId,
      rankName: game?.ranks.find((rank) => rank.rankIndex === rankIndex)?.name ?? null,
      roleName: game?.roles.find((role) => role.id === roleId)?.name ?? null,
      trustScore: trust,
    })),
    accepted: players.filter(({ answer }) => answer === 'ACCEPTED').length,
    total: players.length,
  }
}

/**
 * People who have left remain in the list, marked as left. Guests among them still count against
 * guestsMax: with a maximum of 3 and two guests, one of whom has left, guestsLeft is 1.
 */
export function sessionView(world: World, team: Team): ArenaSession {
  const { id, name, status, source, gameId, mode, channelId, partyCode } = team
  const isoOf = (at: number | null) => (at === null ? null : world.iso(at))
  return {
    ...{ id, name, status, source, gameId, mode, channelId, partyCode },
    gameName: world.arena.games.get(gameId)?.name ?? '',
    members: team.members.map(({ userId, guest, leftAt, roleId }) => ({
      ...{ user: userView(world, userId), guest, left: leftAt !== null, roleId },
    })),
    startedAt: isoOf(team.startedAt),
    endedAt: isoOf(team.endedAt),
    closesAt: isoOf(team.closesAt),
    guestsLeft: world.staff.setting('arena').guestsMax - team.members.filter(({ guest }) => guest).length,
  }
}
