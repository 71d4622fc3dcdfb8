// @vitest-environment node
import { MINUTE_MS } from '@kelva/contract/durations'
import { afterAll, expect, test } from 'vitest'
import { createAccount } from '../founding'
import { Platform } from '../platform'
import { Refusal } from '../refusals'
import type { Account } from '../state'
import { isOpen, type Ticket } from './state'

const PEOPLE = 14
const STEPS = 3000
/** Mostly moments pass between two steps, sometimes half an hour. */
const MOMENT_MS = 1500
const PAUSE_MS = 30 * MINUTE_MS

/**
 * Both runs share this platform, so each starts with a reset.
 */
const platform = new Platform()
afterAll(() => platform.close())

/** The same numbers for the same seed, from 0 up to 1. */
function numbersFrom(seed: number) {
  // Seed 1 gives 1103527590 as its first state, and so about 0.514. The remainder is always below
  // 2 ** 31, so the result never reaches 1.
  let state = seed
  return () => {
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31
    return state / 2 ** 31
  }
}

function newPeople(): Account[] {
  return Array.from({ length: PEOPLE }, (_, index) => {
    const name = `oyuncu${index}`
    const given = { username: name, displayName: name, avatarArt: null, email: `${name}@kelva.test`, passwordHash: '' }
    const account = createAccount(platform.world, given)
    account.ageCheck = { digest: name, verifiedAt: platform.world.iso() }
    // The session stays, since a search ends when its player has no session left.
    const session = { id: name, userId: account.user.id, signInId: '', seq: 0, sent: [], socket: null }
    platform.gateway.sessions.set(name, { ...session, idle: false, silent: false })
    return account
  })
}

test.each([
  ['among themselves', 1, false],
  ['with sample people', 2, true],
])(
  'whatever people do %s, nobody is in two teams, no team is half full and no search is lost',
  (_, seed, hasCompany) => {
    // The reset comes before arena, world and state are read, so that the run starts from what the
    // platform holds afterwards.
    platform.reset()
    const { arena, world } = platform
    const state = world.arena
    state.hasCompany = hasCompany
    const people = newPeople()
    // The loops visit each pair in both orders, so every friendship is recorded on both sides.
    for (const a of people) {
      for (const b of people) if (a !== b) a.relations.set(b.user.id, { type: 'FRIEND', since: world.iso() })
    }
    // Every choice the test makes draws from this one sequence. Adding, removing or reordering a
    // draw, or a habit below, changes everything that follows in the run.
    const random = numbersFrom(seed)
    // The list must not be empty, or the result is undefined despite its type.
    const pick = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)]!
    const game = [...state.games.values()].find(({ slug }) => slug === 'son-kale')!
    const counts = { QUEUE: 0, LISTING: 0 }

    const respond = (me: Account) => {
      const proposal = state.proposalOf(me.user.id)
      if (proposal) arena.queue.respond(me.user.id, proposal.id, random() < 0.9)
    }
    // Habits do not check whether their act is allowed at the moment; the loop accepts a refusal
    // as a normal outcome.
    const habits: Record<string, (me: Account) => void> = {
      search: (me) => {
        const where = { gameId: game.id, mode: 'CASUAL', region: 'TR', teamSize: pick([2, 3, 5]) } as const
        const wishes = { micRequired: false, minTrust: null, turkishOnly: false, hasMic: true }
        // Without a key, a second search by the same person is refused instead of being taken for
        // a retry.
        arena.queue.join(me, { ...where, ...wishes, partyId: state.partyOf(me.user.id)?.id ?? null }, null)
      },
      stopSearching: (me) => random() < 0.3 && arena.queue.leave(me.user.id),
      inviteToParty: (me) => random() < 0.3 && arena.parties.invite(me, game.id, [pick(people).user.id]),
      answerParty: (me) => {
        const invite = [...state.parties.values()].find(({ members }) => members.has(me.user.id))
        if (invite) arena.parties.respond(me, invite.id, random() < 0.7, true)
      },
      openListing: (me) => {
        if (random() < 0.7) return
        const where = { gameId: game.id, mode: 'CASUAL', region: 'TR', slotsTotal: pick([2, 3]), hasMic: true } as const
        const anybody = { micRequired: false, minTrust: null, language: 'any', rankMin: null, rankMax: null } as const
        const rest = { neededRoleIds: [], description: '', communityId: null, autoAccept: random() < 0.5 }
        arena.listings.open(me, { ...where, ...anybody, ...rest })
      },
      askToJoin: (me) => {
        // Everybody asks at the newest open listing, so requests gather there instead of being
        // spread thinly.
        const listing = [...state.listings.values()].findLast(({ isClosed }) => !isClosed)
        if (listing) arena.listings.join(me, listing.id, true)
      },
      lookAfterListing: (me) => {
        const own = state.listingOf(me.user.id)
        const [askerId] = [...(own?.requests.keys() ?? [])]
        // Waiting requests are dealt with first; only a listing without any may be closed.
        if (own && askerId) arena.listings.decide(me.user.id, own.id, askerId, random() < 0.8)
        else if (own && random() < 0.2) arena.listings.close(me.user.id, own.id)
      },
      endMatch: (me) => {
        const team = state.teamOf(me.user.id)
        if (team && random() < 0.4) arena.teams.finish(me.user.id, team.id)
      },
    }

    /** A search ends by its players' own doing, by a team, or by its time; never for what somebody else did. */
    const isExplained = (ticket: Ticket, actor: Account) => {
      // The ticket is a copy from before the step, so it still names its proposal even if that has
      // been cancelled since.
      const proposed = proposalsBefore.find(({ id }) => id === ticket.proposalId)
      // The proposals are not copied, so the answers seen here are those after the step. Somebody
      // on this ticket who did not accept explains its end once the deadline has passed.
      const hasFailed = proposed?.players.some(
        ({ userId, answer }) => ticket.userIds.includes(userId) && answer !== 'ACCEPTED',
      )
      // Being on the ticket together with the actor is explanation enough, as one member can end
      // the search of a whole party.
      return (
        ticket.userIds.includes(actor.user.id) ||
        ticket.userIds.every((userId) => state.teamOf(userId)) ||
        (hasFailed && platform.now() >= proposed!.expiresAt) ||
        platform.now() - ticket.since >= platform.world.staff.setting('arena').ticketExpireMinutes * MINUTE_MS
      )
    }

    let proposalsBefore = [...state.proposals.values()]
    const knownTeams = new Set(state.teams.keys())
    for (let step = 0; step < STEPS; step++) {
      // Copies are needed because the queue changes tickets in place, for example when it clears
      // `proposalId`.
      const before = [...state.tickets.values()].map((ticket) => ({ ...ticket }))
      proposalsBefore = [...state.proposals.values()]
      // Keeps the wanted team size under the first person of each ticket, since the tickets
      // themselves are gone once a team has formed.
      const sizes = new Map(before.map((ticket) => [ticket.userIds[0], ticket.teamSize]))
      const asked = people.filter(({ user }) =>
        state.proposalOf(user.id)?.players.some(({ userId, answer }) => userId === user.id && answer === 'PENDING'),
      )
      // About half of the steps go to open questions while there are any; otherwise few proposals
      // would get all their answers in time.
      const isAnswer = asked.length > 0 && random() < 0.5
      const actor = pick(isAnswer ? asked : people)
      const act = isAnswer ? respond : pick(Object.values(habits))
      try {
        act(actor)
      } catch (error) {
        // Refusals are part of the game here; any other error is a real failure and ends the test.
        if (!(error instanceof Refusal)) throw error
      }
      // Time moves in about three of ten steps, and one in twenty of those moves is the long
      // pause.
      if (random() < 0.3) platform.setClock(platform.now() + (random() < 0.05 ? PAUSE_MS : random() * MOMENT_MS))

      for (const ticket of before) {
        const isThere = state.tickets.has(ticket.id)
        if (!isThere) expect(isExplained(ticket, actor), `step ${step}: a search was lost`).toBe(true)
      }
      for (const ticket of state.tickets.values()) {
        const isProposed = ticket.proposalId !== null
        // A ticket that points to a proposal no longer there would never be matched again.
        expect(isProposed && !state.proposals.has(ticket.proposalId!), `step ${step}: a search is stuck`).toBe(false)
      }
      for (const team of state.teams.values()) {
        // Each team is measured once, right after it formed.
        if (knownTeams.has(team.id)) continue
        knownTeams.add(team.id)
        counts[team.source] += 1
        // One member with a known ticket is enough to learn the size. If none is found, the
        // expected length is 0 and the check fails.
        const size = team.members.map(({ userId }) => sizes.get(userId)).find(Boolean)
        if (team.source === 'QUEUE') expect(team.members, `step ${step}: half a team`).toHaveLength(size ?? 0)
      }
      for (const userId of [...people.map(({ user }) => user.id), ...state.samplePlayers.keys()]) {
        const teams = [...state.teams.values()].filter(
          (team) => isOpen(team) && team.members.some((member) => member.userId === userId && !member.leftAt),
        )
        const searches = [...state.tickets.values()].filter(({ userIds }) => userIds.includes(userId))
        const proposals = [...state.proposals.values()].filter(({ players }) =>
          players.some((one) => one.userId === userId),
        )
        // A proposed search appears both as ticket and as proposal but is one place, hence the
        // larger number instead of the sum. Sample people have proposals without tickets. Being in
        // a team while searching gives 1 + 1 = 2 and fails.
        const places = teams.length + Math.max(searches.length, proposals.length)
        expect(places, `step ${step}: somebody is in two places`).toBeLessThanOrEqual(1)
      }
    }
    // The checks above would also pass if hardly any team ever formed, so the run has to prove
    // that enough happened.
    expect(counts.QUEUE).toBeGreaterThan(20)
    expect(counts.LISTING).toBeGreaterThan(5)
  },
)
