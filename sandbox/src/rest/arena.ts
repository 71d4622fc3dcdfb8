/** Finding teammates for games: the queue, parties, listings, team rooms, and what is left of them afterwards. */
import {
  ArenaAnswer,
  CreateListingRequest,
  CreatePartyRequest,
  GameProfileRequest,
  GuestRequest,
  JoinListingRequest,
  JoinQueueRequest,
  ListingChange,
  ListingsQuery,
  PartyAnswer,
  PartyCodeRequest,
  PartyInviteRequest,
  RatingsRequest,
  SquadPartyRequest,
  WaitEstimateQuery,
} from '@kelva/contract/arenaRequests'
import { arenaZelThisWeek } from '../arena/rewards'
import { trustSummary } from '../arena/trust'
import { catalogView, queueView, sessionView } from '../arena/views'
import { body, type Family, me, param, query } from '../http'
import { invalid } from '../refusals'

export const arena: Family = (app, platform) => {
  // Taken once, when the routes are added: the handlers keep these objects, so putting another
  // queue into platform.arena later would not reach them.
  const { queue, parties, teams, listings, ratings, squads } = platform.arena

  app.get('/arena/games', (c) => c.json(catalogView(platform.world, me(c))))

  // Replaces the whole profile for one game and leaves the other games alone. Every check comes
  // before the write, so a refused request changes nothing.
  app.put('/arena/profile/:gameId', async (c) => {
    const { id: userId } = me(c).user
    const game = platform.arena.requireGame(param(c, 'gameId'))
    const { rankId, roleIds, region } = await body(c, GameProfileRequest)
    // A missing rank is accepted as it is; only a given one must exist in this game.
    if (rankId && !game.ranks.some((rank) => rank.id === rankId))
      throw invalid('Bu oyunda böyle bir rank yok.', 'rankId')
    // An empty list of roles passes, since there is nothing in it that could be wrong.
    if (!roleIds.every((id) => game.roles.some((role) => role.id === id))) {
      throw invalid('Bu oyunda böyle bir rol yok.', 'roleIds')
    }
    if (!game.regions.includes(region)) throw invalid('Bu oyun bu bölgede oynanmıyor.', 'region')
    const { profiles } = platform.world.arena
    const own = profiles.get(userId) ?? new Map()
    // Map.set returns the map itself, so one line stores the profile in it and the map under the
    // user, also when it was just made. Doubled roles are dropped: a, b, a is kept as a, b.
    profiles.set(userId, own.set(game.id, { gameId: game.id, rankId, roleIds: [...new Set(roleIds)], region }))
    return c.body(null, 204)
  })

  // ── The queue ───────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/arena/queue', (c) => c.json(queueView(platform.world, me(c).user.id)))

  app.post('/arena/queue', async (c) => {
    const account = me(c)
    // The idempotency key lets the queue recognize a repeated request; without the header it gets
    // null. The response is read from the world afterwards, not from what join returns.
    queue.join(account, await body(c, JoinQueueRequest), c.req.header('idempotency-key') ?? null)
    return c.json(queueView(platform.world, account.user.id))
  })

  app.delete('/arena/queue', (c) => {
    const { id: userId } = me(c).user
    // Must come before queueView, so that the answer shows the state after leaving. Widening below
    // follows the same order.
    queue.leave(userId)
    return c.json(queueView(platform.world, userId))
  })

  app.post('/arena/queue/widen', (c) => {
    const { id: userId } = me(c).user
    queue.widen(userId)
    return c.json(queueView(platform.world, userId))
  })

  app.get('/arena/queue/estimate', (c) => {
    // The result is not used, because the estimate depends only on the query and not on who asks.
    me(c)
    return c.json({ seconds: queue.estimate(query(c, WaitEstimateQuery)) })
  })

  app.post('/arena/proposals/:id/respond', async (c) => {
    const { id: userId } = me(c).user
    const { accept } = await body(c, ArenaAnswer)
    // The answer carries no queue state; a client that wants it has to ask for the queue.
    queue.respond(userId, param(c, 'id'), accept)
    return c.body(null, 204)
  })

  // ── Parties ─────────────────────────────────────────────────────────────────────────────────────────────────────

  app.post('/arena/parties', async (c) => {
    const account = me(c)
    const { gameId, userIds } = await body(c, CreatePartyRequest)
    // Someone named twice in the request is invited once.
    parties.invite(account, gameId, [...new Set(userIds)])
    return c.body(null, 204)
  })

  app.post('/arena/parties/invite', async (c) => {
    const account = me(c)
    const { gameId, userId } = await body(c, PartyInviteRequest)
    // The same call as for a new party, with a list of one person, so both routes follow the same
    // rules for invitations.
    parties.invite(account, gameId, [userId])
    return c.body(null, 204)
  })

  app.post('/arena/parties/:id/respond', async (c) => {
    const account = me(c)
    const { accept, hasMic } = await body(c, PartyAnswer)
    // The id in the path goes to the party service together with the whole account, not just the
    // user id, and hasMic is passed along with either answer.
    parties.respond(account, param(c, 'id'), accept, hasMic)
    return c.body(null, 204)
  })

  // ── Team rooms ──────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/arena/sessions/:id', (c) =>
    c.json(sessionView(platform.world, teams.require(param(c, 'id'), me(c).user.id).team)),
  )

  app.put('/arena/sessions/:id/party-code', async (c) => {
    const { id: userId } = me(c).user
    const { code } = await body(c, PartyCodeRequest)
    // An empty code is handed on as null, so clearing the input and having no code are the same
    // thing. The answer is the session as it stands after the change.
    return c.json(sessionView(platform.world, teams.setPartyCode(userId, param(c, 'id'), code || null)))
  })

  app.post('/arena/sessions/:id/end', (c) =>
    c.json(sessionView(platform.world, teams.finish(me(c).user.id, param(c, 'id')))),
  )

  app.post('/arena/sessions/:id/guests', async (c) => {
    const account = me(c)
    const { userId } = await body(c, GuestRequest)
    // The account is the one who invites, and the userId from the body is the guest.
    return c.json(sessionView(platform.world, teams.inviteGuest(account, param(c, 'id'), userId)))
  })

  // ── Listings ────────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/arena/listings', (c) => c.json({ listings: listings.list(me(c), query(c, ListingsQuery)) }))

  app.post('/arena/listings', async (c) => {
    const account = me(c)
    listings.open(account, await body(c, CreateListingRequest))
    return c.body(null, 204)
  })

  app.patch('/arena/listings/:id', async (c) => {
    const { id: userId } = me(c).user
    const { action } = await body(c, ListingChange)
    // The action from the request is the name of the method that runs. Each value the contract
    // allows therefore needs a method on listings that takes the user and then the listing; a new
    // action cannot be added on one side alone.
    listings[action](userId, param(c, 'id'))
    return c.body(null, 204)
  })

  app.post('/arena/listings/:id/join', async (c) => {
    const account = me(c)
    const { hasMic } = await body(c, JoinListingRequest)
    // Unlike the other changes to listings here, joining answers with what the service returns, so
    // its return value is part of the API.
    return c.json(listings.join(account, param(c, 'id'), hasMic))
  })

  app.delete('/arena/listings/:id/join', (c) => {
    // Takes back the caller's own request: the user comes from the sign-in, and the path names
    // only the listing.
    listings.withdraw(me(c).user.id, param(c, 'id'))
    return c.body(null, 204)
  })

  app.get('/arena/listings/:id/requests', (c) => c.json({ requests: listings.requests(me(c).user.id, param(c, 'id')) }))

  // Two people are involved: userId in the code is the one who decides, while the userId in the
  // path is the one who asked to join. Swapping them would compile, as both are strings.
  app.post('/arena/listings/:id/requests/:userId', async (c) => {
    const { id: userId } = me(c).user
    const { accept } = await body(c, ArenaAnswer)
    listings.decide(userId, param(c, 'id'), param(c, 'userId'), accept)
    return c.body(null, 204)
  })

  // ── Afterwards ──────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/arena/sessions/:id/rating-form', (c) => c.json(ratings.form(param(c, 'id'), me(c).user.id)))

  app.post('/arena/sessions/:id/ratings', async (c) => {
    const { id: userId } = me(c).user
    // The body is parsed before rate is called, so ratings that do not fit the schema never reach
    // the service.
    ratings.rate(userId, param(c, 'id'), await body(c, RatingsRequest))
    return c.body(null, 204)
  })

  app.get('/arena/ratings/pending', (c) => c.json({ sessions: ratings.pending(me(c).user.id) }))

  app.get('/arena/trust/me', (c) => {
    const { id } = me(c).user
    // The weekly sum is added beside the trust fields and would win over a field of the same name,
    // because it comes after the spread.
    return c.json({ ...trustSummary(platform.world, id), zelThisWeek: arenaZelThisWeek(platform.world, id) })
  })

  app.get('/arena/squads', (c) => c.json(squads.view(me(c).user.id)))

  app.post('/arena/squad-invites/:id/respond', async (c) => {
    const { id: userId } = me(c).user
    const { accept } = await body(c, ArenaAnswer)
    // Runs before the view is built, so that the returned squads already reflect the answer,
    // whether it was yes or no.
    squads.respond(userId, param(c, 'id'), accept)
    return c.json(squads.view(userId))
  })

  app.post('/arena/squads/:id/party', async (c) => {
    const account = me(c)
    const { gameId } = await body(c, SquadPartyRequest)
    // The squad is named in the path and the game in the body. The work is left to the squads
    // service, and the caller gets no body back.
    squads.inviteToParty(account, param(c, 'id'), gameId)
    return c.body(null, 204)
  })

  // The list is wrapped in an object, as with pending ratings and listings, so that fields can be
  // added later without breaking clients.
  app.get('/arena/recent-teammates', (c) => c.json({ teammates: squads.recentTeammates(me(c).user.id) }))
}
