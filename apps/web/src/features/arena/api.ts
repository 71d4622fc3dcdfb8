/** The requests of the arena and the cached reads over them. Callers say what a failure means. */

import type {
  ArenaCatalog,
  ArenaGameProfile,
  ArenaLanguage,
  ArenaListing,
  ArenaListingRequest,
  ArenaListingTab,
  ArenaMode,
  ArenaQueueState,
  ArenaSession,
  ArenaSquads,
  PendingRating,
  RatingForm,
  RecentTeammate,
  TrustSummary,
} from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import { type QueryClient, useQuery } from '@tanstack/react-query'
import { api, path } from '../../core/server/api'
import { madeSince } from '../../core/server/attempts'

const CATALOG_REFRESH_MS = 15_000
const LISTINGS_REFRESH_MS = 20_000
/** For data that events and answers keep current. */
const LONG_FRESH_MS = 60_000
const ESTIMATE_FRESH_MS = 30_000

/** Whatever is read of the arena is cached under one of these. */
export const arenaKeys = {
  all: ['arena'] as const,
  catalog: ['arena', 'catalog'] as const,
  listings: (gameId: Snowflake | null, tab: ArenaListingTab) => ['arena', 'listings', gameId ?? 'all', tab] as const,
  listingsAll: ['arena', 'listings'] as const,
  requests: (listingId: Snowflake) => ['arena', 'requests', listingId] as const,
  requestsAll: ['arena', 'requests'] as const,
  session: (sessionId: Snowflake) => ['arena', 'session', sessionId] as const,
  queue: ['arena', 'queue'] as const,
  estimate: ({ gameId, mode, teamSize, region }: EstimatedSearch) =>
    ['arena', 'estimate', gameId, mode, teamSize, region] as const,
  trust: ['arena', 'trust', 'me'] as const,
  pending: ['arena', 'ratings', 'pending'] as const,
  form: (sessionId: Snowflake) => ['arena', 'rating-form', sessionId] as const,
  squads: ['arena', 'squads'] as const,
  recent: ['arena', 'recent-teammates'] as const,
}

// ── What is sent ────────────────────────────────────────────────────────────────────────────────────────────────────

/** The values that the expected wait depends on. */
interface EstimatedSearch {
  gameId: Snowflake
  mode: ArenaMode
  teamSize: number
  region: string
}

export interface QueueRequest extends EstimatedSearch {
  micRequired: boolean
  minTrust: number | null
  turkishOnly: boolean
  hasMic: boolean
  partyId: Snowflake | null
}

export interface NewListing {
  gameId: Snowflake
  mode: ArenaMode
  region: string
  slotsTotal: number
  /** Values of `rankIndex`. */
  rankMin: number | null
  rankMax: number | null
  neededRoleIds: Snowflake[]
  micRequired: boolean
  language: ArenaLanguage
  description: string
  autoAccept: boolean
  communityId: Snowflake | null
  hasMic: boolean
}

// ── Reads ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export const readCatalog = (signal?: AbortSignal) => api.get<ArenaCatalog>('/arena/games', { signal })

/** A screen that needs only a part of it selects that, and is not rendered again for the rest. */
export function useArenaCatalog<Data = ArenaCatalog>(select?: (catalog: ArenaCatalog) => Data) {
  return useQuery({
    select,
    queryKey: arenaKeys.catalog,
    queryFn: ({ signal }) => readCatalog(signal),
    refetchInterval: CATALOG_REFRESH_MS,
  })
}

interface Listings {
  listings: ArenaListing[]
}

/** Whether the user waits for an answer from a listing's team, as far as this page knows. */
export const isAskingToJoin = (queryClient: QueryClient): boolean =>
  queryClient
    .getQueriesData<Listings>({ queryKey: arenaKeys.listingsAll })
    .some(([, data]) => data?.listings.some(({ mine }) => mine.request === 'PENDING'))

/** Without a game, the listings of all games. */
export function useArenaListings(gameId: Snowflake | null, tab: ArenaListingTab, enabled: boolean) {
  return useQuery({
    queryKey: arenaKeys.listings(gameId, tab),
    queryFn: ({ signal }) =>
      api.get<{ listings: ArenaListing[] }>('/arena/listings', { signal, query: { game: gameId, tab } }),
    enabled,
    refetchInterval: LISTINGS_REFRESH_MS,
  })
}

export function useListingRequests(listingId: Snowflake, enabled: boolean) {
  return useQuery({
    queryKey: arenaKeys.requests(listingId),
    queryFn: ({ signal }) =>
      api.get<{ requests: ArenaListingRequest[] }>(path`/arena/listings/${listingId}/requests`, { signal }),
    enabled,
  })
}

/** Fails at once, so that a missing team is reported without delay. */
export function useArenaSession(sessionId: Snowflake) {
  return useQuery({
    queryKey: arenaKeys.session(sessionId),
    queryFn: ({ signal }) => api.get<ArenaSession>(path`/arena/sessions/${sessionId}`, { signal }),
    retry: false,
  })
}

export function useArenaQueue(enabled: boolean) {
  return useQuery({
    queryKey: arenaKeys.queue,
    queryFn: ({ signal }) => api.get<ArenaQueueState>('/arena/queue', { signal }),
    enabled,
    staleTime: LONG_FRESH_MS,
  })
}

export function useQueueEstimate(search: EstimatedSearch) {
  return useQuery({
    queryKey: arenaKeys.estimate(search),
    queryFn: ({ signal }) =>
      api.get<{ seconds?: number | null }>('/arena/queue/estimate', { signal, query: { ...search } }),
    staleTime: ESTIMATE_FRESH_MS,
  })
}

export function useArenaTrust(enabled = true) {
  return useQuery({
    queryKey: arenaKeys.trust,
    queryFn: ({ signal }) => api.get<TrustSummary>('/arena/trust/me', { signal }),
    enabled,
    staleTime: LONG_FRESH_MS,
  })
}

export function usePendingRatings(enabled = true) {
  return useQuery({
    queryKey: arenaKeys.pending,
    queryFn: ({ signal }) => api.get<{ sessions: PendingRating[] }>('/arena/ratings/pending', { signal }),
    enabled,
  })
}

/** Fails at once, as the session does. */
export function useRatingForm(sessionId: Snowflake) {
  return useQuery({
    queryKey: arenaKeys.form(sessionId),
    queryFn: ({ signal }) => api.get<RatingForm>(path`/arena/sessions/${sessionId}/rating-form`, { signal }),
    retry: false,
  })
}

export function useArenaSquads(enabled = true) {
  return useQuery({
    queryKey: arenaKeys.squads,
    queryFn: ({ signal }) => api.get<ArenaSquads>('/arena/squads', { signal }),
    enabled,
  })
}

export function useRecentTeammates(enabled = true) {
  return useQuery({
    queryKey: arenaKeys.recent,
    queryFn: ({ signal }) => api.get<{ teammates: RecentTeammate[] }>('/arena/recent-teammates', { signal }),
    enabled,
    staleTime: LONG_FRESH_MS,
  })
}

// ── Changes ─────────────────────────────────────────────────────────────────────────────────────────────────────────

export const queueApi = {
  saveProfile: ({ gameId, ...profile }: ArenaGameProfile) => api.put(path`/arena/profile/${gameId}`, profile),
  /** `key` tells one attempt from the next, so that a repeated request joins once. */
  join: (search: QueueRequest, key: string) =>
    api.post<ArenaQueueState>('/arena/queue', search, { headers: { 'idempotency-key': key } }),
  leave: () => api.delete<ArenaQueueState>('/arena/queue'),
  widen: () => api.post<ArenaQueueState>('/arena/queue/widen'),
  answerProposal: (proposalId: Snowflake, accept: boolean) =>
    api.post(path`/arena/proposals/${proposalId}/respond`, { accept }),
}

export const partyApi = {
  create: (gameId: Snowflake, userIds: Snowflake[]) => api.post('/arena/parties', { gameId, userIds }),
  answer: (partyId: Snowflake, accept: boolean, hasMic: boolean) =>
    api.post(path`/arena/parties/${partyId}/respond`, { accept, hasMic }),
  /** Into the user's party for the game, which begins with the first invitation. */
  invite: (gameId: Snowflake, userId: Snowflake) => api.post('/arena/parties/invite', { gameId, userId }),
  fromSquad: (squadId: Snowflake, gameId: Snowflake) => api.post(path`/arena/squads/${squadId}/party`, { gameId }),
}

export const listingApi = {
  create: (listing: NewListing) => api.post('/arena/listings', listing),
  join: (listingId: Snowflake, hasMic: boolean) =>
    api.post<ArenaListing>(path`/arena/listings/${listingId}/join`, { hasMic }),
  withdraw: (listingId: Snowflake) => api.delete(path`/arena/listings/${listingId}/join`),
  change: (listingId: Snowflake, action: 'extend' | 'close') =>
    api.patch(path`/arena/listings/${listingId}`, { action }),
  answerRequest: (listingId: Snowflake, userId: Snowflake, accept: boolean) =>
    api.post(path`/arena/listings/${listingId}/requests/${userId}`, { accept }),
}

export const answerSquadInvite = (inviteId: Snowflake, accept: boolean) =>
  api.post<ArenaSquads>(path`/arena/squad-invites/${inviteId}/respond`, { accept })

/** The user's own listing of what is asked for, if it has come since now. */
export function ownListingSince(queryClient: QueryClient, asked: object) {
  const shown = queryClient.getQueriesData<Listings>({ queryKey: arenaKeys.listingsAll })
  return madeSince(
    shown.flatMap(([, data]) => data?.listings ?? []),
    async () => (await api.get<Listings>('/arena/listings', { query: { tab: 'all' } })).listings,
    { ...asked, mine: { owner: true } },
  )
}

/** Call it after every change of a listing; resolves when the screens have the new data. */
export async function invalidateArenaListings(queryClient: QueryClient): Promise<void> {
  const keys = [arenaKeys.listingsAll, arenaKeys.requestsAll, arenaKeys.catalog]
  await Promise.all(keys.map((queryKey) => queryClient.invalidateQueries({ queryKey })))
}
