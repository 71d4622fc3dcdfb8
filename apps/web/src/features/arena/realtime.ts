/** How gateway events change the cached records of the arena. */

import type { ArenaQueueState, MatchProposal } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import type { QueryClient, QueryKey } from '@tanstack/react-query'
import type { EventListeners } from '../../core/gateway/gateway'
import { updateCachedData } from '../../core/server/cachedData'
import { arenaKeys } from './api'
import { keepSession } from './room/api'
import { mergeQueueProposal } from './rules'

/** Updates the cached records by the events. */
export function cacheHandlers(queryClient: QueryClient): EventListeners {
  const readAgain = (...keys: QueryKey[]) => {
    for (const queryKey of keys) void queryClient.invalidateQueries({ queryKey })
  }
  const changeQueue = (change: (queue: ArenaQueueState) => ArenaQueueState) =>
    updateCachedData(queryClient, { queryKey: arenaKeys.queue }, change)
  const changeProposal = (id: Snowflake, change: (proposal: MatchProposal) => MatchProposal | null) =>
    changeQueue((queue) => (queue.proposal?.id === id ? { ...queue, proposal: change(queue.proposal) } : queue))

  // Listings say whether the user may join them, which depends on their search and their team.
  return {
    ARENA_QUEUE_UPDATE: ({ queue }) => {
      writeQueue(queryClient, (cached) => mergeQueueProposal(cached, queue))
      readAgain(arenaKeys.listingsAll)
    },
    ARENA_MATCH_PROPOSED: ({ proposal }) => {
      changeQueue((queue) => ({ ...queue, proposal }))
      readAgain(arenaKeys.queue)
    },
    ARENA_MATCH_UPDATE: ({ proposalId, accepted, total }) => {
      changeProposal(proposalId, (proposal) => ({ ...proposal, accepted, total }))
      // The counted answer may be the user's own, from another tab or device.
      readAgain(arenaKeys.queue)
    },
    ARENA_MATCH_CONFIRMED: () => {
      changeQueue((queue) => ({ ...queue, proposal: null, ticket: null }))
      readAgain(arenaKeys.catalog)
    },
    ARENA_MATCH_CANCELLED: ({ proposalId }) => {
      changeProposal(proposalId, () => null)
      readAgain(arenaKeys.queue, arenaKeys.listingsAll)
    },
    // A form that was read before the match ended still says that it is too early.
    ARENA_RATING_PENDING: ({ sessionId }) => readAgain(arenaKeys.pending, arenaKeys.form(sessionId)),
    ARENA_PARTY_UPDATE: () => readAgain(arenaKeys.queue),
    ARENA_SQUAD_UPDATE: () => readAgain(arenaKeys.squads),
    ARENA_SESSION_UPDATE: ({ session }) => {
      keepSession(queryClient, session)
      readAgain(arenaKeys.catalog, arenaKeys.listingsAll)
    },
    ARENA_LISTING_UPDATE: ({ listingId }) =>
      readAgain(arenaKeys.listingsAll, arenaKeys.requests(listingId), arenaKeys.catalog),
  }
}

/** Stores a complete state of the queue. An older answer that is still coming cannot undo it. */
export function writeQueue(
  queryClient: QueryClient,
  newest: (cached: ArenaQueueState | undefined) => ArenaQueueState,
): void {
  updateCachedData<ArenaQueueState>(queryClient, { queryKey: arenaKeys.queue }, newest)
  if (!queryClient.getQueryData(arenaKeys.queue)) queryClient.setQueryData(arenaKeys.queue, newest(undefined))
}
