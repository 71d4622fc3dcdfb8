/** The arena from behind its counter: how it is doing, who plays foul, and which games there are. */

import { DAY_MS } from '@kelva/contract/durations'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type {
  ArenaReviewFlag,
  ArenaReviewFlagPage,
  ArenaUserTrust,
  FlagRater,
  StaffArenaGame,
} from '@kelva/contract/staff/arena'
import {
  ArenaGameRequest,
  ArenaRestrictRequest,
  RangeQuery,
  ReasonRequest,
  ReviewFlagResolve,
  ReviewFlagsQuery,
} from '@kelva/contract/staff/requests'
import type { Context } from 'hono'
import type { z } from 'zod'
import { isRestricted } from '../arena/eligibility'
import { arenaOverview } from '../arena/overview'
import type { GameState, ReviewFlag } from '../arena/state'
import { trustSummary } from '../arena/trust'
import { body, type Env, type Family, param, query } from '../http'
import { conflict, Refusal } from '../refusals'
import type { Account } from '../state'
import { userView } from '../views'
import { newPicture } from './attachments'

/**
 * Serves the arena section of the staff console: figures, review flags, restrictions on players,
 * and the list of games. Handlers name an arena permission through staff.enter or staff.change,
 * then work directly on the arena state and the accounts in platform.world. Resolving a flag and
 * restricting a user share one helper, so both leave the same kind of restriction and log entry.
 * Creating and editing a game also share one path. Requests that change something carry a reason,
 * which goes into the staff log.
 */
const FLAGS_PAGE = 50
/**
 * Null stands for a restriction without an end.
 */
const RESTRICTED_DAYS = { '7d': 7, '30d': 30, indefinite: null } as const

export const staffArena: Family = (app, platform) => {
  const { staff } = platform
  // A function and not a value, so each request reads the arena that the world holds at that
  // moment.
  const arena = () => platform.world.arena
  // Takes the id from the path and looks it up in the given map, so flags, accounts and games all
  // answer a missing entry with the same 404.
  const find = <Thing>(things: ReadonlyMap<string, Thing>, c: Context<Env>): Thing => {
    const found = things.get(param(c, 'id'))
    if (!found) throw new Refusal(404, 'NOT_FOUND', 'Bulunamadı.')
    return found
  }

  app.get('/staff/arena/overview', (c) => {
    staff.enter(c, 'arena.view')
    return c.json(arenaOverview(platform.world, query(c, RangeQuery).days))
  })

  // ── Reviews ─────────────────────────────────────────────────────────────────────────────────────────────────────

  const flagView = ({ id, userId, createdAt, complaints, isOpen }: ReviewFlag): ArenaReviewFlag => {
    const account = platform.account(userId)
    const restricted = isRestricted(account, platform.now())
    // The end is read only while the restriction holds. In the answer, restricted with a null
    // restrictedUntil therefore means that there is no end.
    const until = restricted ? account.arenaRestriction?.until : null
    // Sessions are counted by distinct teamId: complaints from teams A, A and B make 2 sessions,
    // not 3.
    return {
      id,
      user: userView(platform.world, userId),
      sessions: new Set(complaints.map(({ teamId }) => teamId)).size,
      createdAt: platform.world.iso(createdAt),
      status: isOpen ? 'OPEN' : 'RESOLVED',
      restricted,
      restrictedUntil: until ? platform.world.iso(until) : null,
    }
  }

  app.get('/staff/arena/review-flags', (c) => {
    staff.enter(c, 'arena.moderate')
    const { status, before } = query(c, ReviewFlagsQuery)
    // A map gives its entries in the order they were added, so reversing puts the latest first.
    // "before" keeps only ids lower than the last one already seen.
    const found = [...arena().reviewFlags.values()]
      .filter(({ isOpen }) => status === 'all' || isOpen === (status === 'open'))
      .filter(({ id }) => !before || compareIdStrings(id, before) < 0)
      .reverse()
    const flags = found.slice(0, FLAGS_PAGE).map(flagView)
    // A further page is announced only if something is left over. With 51 flags found, 50 are sent
    // and the id of the fiftieth is the cursor; with exactly 50 it is null. More than 50 found
    // also means that the last flag exists.
    const next = found.length > FLAGS_PAGE ? flags.at(-1)!.id : null
    return c.json({ flags, next } satisfies ArenaReviewFlagPage)
  })

  // Replaces whatever restriction the account had, so a new length counts from now and is not
  // added to the old one.
  const restrict = (actor: Account, account: Account, length: keyof typeof RESTRICTED_DAYS, reason: string) => {
    const days = RESTRICTED_DAYS[length]
    // For "indefinite" days is null, and the && passes that null on as the end. For "7d" the end
    // is now plus seven times DAY_MS.
    account.arenaRestriction = { until: days && platform.now() + days * DAY_MS }
    staff.log(actor, 'ARENA_RESTRICT', userTarget(account), { reason, restrict: length })
  }

  app.post('/staff/arena/review-flags/:id/resolve', async (c) => {
    const actor = staff.change(c, 'arena.moderate')
    const flag = find(arena().reviewFlags, c)
    const { restrict: length, reason } = await body(c, ReviewFlagResolve)
    // Checked after the body has been awaited. Nothing is awaited between here and the closing of
    // the flag, so of two requests at the same time the second meets a closed flag and gets the
    // conflict.
    if (!flag.isOpen) throw conflict('Bu kayıt zaten kapatılmış.')
    flag.isOpen = false
    const account = platform.account(flag.userId)
    const target = { type: 'ARENA_FLAG', id: flag.id, label: account.user.displayName } as const
    staff.log(actor, 'ARENA_FLAG_RESOLVE', target, { reason })
    // "none" closes the flag without consequences. Any other length adds a second log entry, for
    // the restriction, with the same reason.
    if (length !== 'none') restrict(actor, account, length, reason)
    return c.body(null, 204)
  })

  app.post('/staff/arena/review-flags/:id/raters', async (c) => {
    const actor = staff.change(c, 'arena.moderate')
    const { id, userId, complaints } = find(arena().reviewFlags, c)
    const { reason } = await body(c, ReasonRequest)
    const label = platform.account(userId).user.displayName
    // Seeing who complained needs a reason, which is why this is a POST with a body although the
    // flag stays as it is. The entry is written before the names are put together.
    staff.log(actor, 'ARENA_RATERS_VIEW', { type: 'ARENA_FLAG', id, label }, { reason })
    // The teamId of a complaint is what the answer calls sessionId.
    const raters = complaints.map(
      ({ teamId: sessionId, raterId, reasonCodes }): FlagRater => ({
        sessionId,
        user: userView(platform.world, raterId),
        reasonCodes,
      }),
    )
    return c.json({ raters })
  })

  app.get('/staff/arena/users/:id/trust', (c) => {
    staff.enter(c, 'arena.moderate')
    const account = find(platform.world.accounts, c)
    const { id: userId } = account.user
    const { score, countedRatings } = trustSummary(platform.world, userId)
    const { teams, ratings } = arena()
    // Teams in which the user was only a guest do not count as sessions played.
    const played = [...teams.values()].filter(({ members }) =>
      members.some((member) => member.userId === userId && !member.guest),
    )
    const until = account.arenaRestriction?.until
    // The restriction has three forms here: null when none is in force, an object with a null end
    // when it is open-ended, and otherwise an object with the date.
    return c.json({
      ...{ score, countedRatings, sessions: played.length },
      ratingsReceived: ratings.filter((rating) => rating.userId === userId).length,
      ratingsGiven: ratings.filter(({ raterId }) => raterId === userId).length,
      restriction: isRestricted(account, platform.now()) ? { until: until ? platform.world.iso(until) : null } : null,
    } satisfies ArenaUserTrust)
  })

  app.post('/staff/arena/users/:id/restriction', async (c) => {
    const actor = staff.change(c, 'arena.moderate')
    const account = find(platform.world.accounts, c)
    const { restrict: length, reason } = await body(c, ArenaRestrictRequest)
    restrict(actor, account, length, reason)
    return c.body(null, 204)
  })

  app.delete('/staff/arena/users/:id/restriction', async (c) => {
    const actor = staff.change(c, 'arena.moderate')
    const account = find(platform.world.accounts, c)
    const { reason } = await body(c, ReasonRequest)
    account.arenaRestriction = null
    staff.log(actor, 'ARENA_UNRESTRICT', userTarget(account), { reason })
    return c.body(null, 204)
  })

  // ── Games ───────────────────────────────────────────────────────────────────────────────────────────────────────

  const gameView = ({ picture, ranks, ...game }: GameState): StaffArenaGame => ({
    ...game,
    ...(picture && { image: { url: picture } }),
    ranks: ranks.map(({ id, name }) => ({ id, name })),
    profiles: [...arena().profiles.values()].filter((games) => games.has(game.id)).length,
  })

  app.get('/staff/arena/games', (c) => {
    staff.enter(c, 'arena.view')
    return c.json({ games: [...arena().games.values()].sort((a, b) => a.position - b.position).map(gameView) })
  })

  // Creates a game when current is null and otherwise replaces it. The new state is built from the
  // request; only the ids, and the picture through newPicture, draw on the current game.
  const saveGame = async (c: Context<Env>, current: GameState | null) => {
    const actor = staff.change(c, 'arena.manage')
    const { reason, imageAttachmentId, ranks, roles, ...plain } = await body(c, ArenaGameRequest)
    // The game being edited is left out of the comparison, or it could not be saved without
    // changing its slug.
    const isTaken = [...arena().games.values()].some((game) => game.slug === plain.slug && game !== current)
    if (isTaken) throw conflict('Bu kısa adres başka bir oyunda kullanılıyor.', undefined, 'slug')
    // An entry keeps its id only if the current game already has it in the same list. Entries
    // without an id, or with an unknown one, get a fresh id, so a request cannot choose ids
    // itself.
    const withIds = <Entry extends Named>(entries: readonly Entry[], existing: readonly { id: string }[] = []) =>
      entries.map((entry) => {
        const isKnown = existing.some(({ id }) => id === entry.id)
        return { ...entry, id: isKnown ? entry.id! : platform.world.newId() }
      })
    // The order of the ranks in the request decides their rankIndex, starting at 1: the third rank
    // sent gets 3, whatever it had before.
    const game: GameState = {
      ...plain,
      id: current?.id ?? platform.world.newId(),
      picture: newPicture(platform, actor, imageAttachmentId, current?.picture ?? null),
      ranks: withIds(ranks, current?.ranks).map((rank, index) => ({ ...rank, rankIndex: index + 1 })),
      roles: withIds(roles, current?.roles),
    }
    arena().games.set(game.id, game)
    const target = { type: 'ARENA_GAME', id: game.id, label: game.name } as const
    // The edit built a new object and left current alone, so the earlier state can still be shown
    // as old after the map has been updated.
    staff.log(actor, current ? 'ARENA_GAME_UPDATE' : 'ARENA_GAME_CREATE', target, {
      reason,
      ...(current && { old: gameView(current) }),
      new: gameView(game),
    })
    return c.body(null, 204)
  }
  app.post('/staff/arena/games', (c) => saveGame(c, null))
  app.patch('/staff/arena/games/:id', (c) => saveGame(c, find(arena().games, c)))
}

/**
 * An entry of either list, so that withIds can serve both ranks and roles.
 */
type Named = z.infer<typeof ArenaGameRequest>['ranks' | 'roles'][number]

const userTarget = ({ user }: Account) => ({ type: 'USER', id: user.id, label: user.displayName }) as const
