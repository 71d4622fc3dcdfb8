/** The requests of the staff for the arena. Every key begins with that of the whole section. */

import type { Snowflake } from '@kelva/contract/records'
import type {
  ArenaOverviewStats,
  ArenaReviewFlag,
  ArenaUserTrust,
  FlagRater,
  StaffArenaGame,
} from '@kelva/contract/staff/arena'
import type { ReviewFlagFilter, ReviewFlagRestriction, StaffRangeDays } from '@kelva/contract/staff/choices'
import type { StaffPage } from '@kelva/contract/staff/governance'
import { useQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { type SaveRecord, saveRecord, useStaffPages } from '../kit'

const REFRESH_MS = 60_000

export const staffArenaKeys = {
  all: ['staff', 'arena'] as const,
  overview: (days: StaffRangeDays) => ['staff', 'arena', 'overview', days] as const,
  allFlags: ['staff', 'arena', 'flags'] as const,
  flags: (status: ReviewFlagFilter) => ['staff', 'arena', 'flags', status] as const,
  trust: (userId: Snowflake) => ['staff', 'arena', 'trust', userId] as const,
  games: ['staff', 'arena', 'games'] as const,
}

export const useArenaOverview = (days: StaffRangeDays) =>
  useQuery({
    queryKey: staffArenaKeys.overview(days),
    queryFn: ({ signal }) => api.get<ArenaOverviewStats>('/staff/arena/overview', { signal, query: { days } }),
    refetchInterval: REFRESH_MS,
  })

export const useReviewFlags = (status: ReviewFlagFilter) =>
  useStaffPages<StaffPage<ArenaReviewFlag>>({
    queryKey: staffArenaKeys.flags(status),
    path: '/staff/arena/review-flags',
    query: { status },
    list: 'flags',
  })

export const useArenaUserTrust = (userId: Snowflake) =>
  useQuery({
    queryKey: staffArenaKeys.trust(userId),
    queryFn: ({ signal }) => api.get<ArenaUserTrust>(path`/staff/arena/users/${userId}/trust`, { signal }),
  })

export const useStaffArenaGames = () =>
  useQuery({
    queryKey: staffArenaKeys.games,
    queryFn: ({ signal }) => api.get<{ games: StaffArenaGame[] }>('/staff/arena/games', { signal }),
  })

export const resolveFlag = (flagId: Snowflake, restrict: ReviewFlagRestriction, reason: string) =>
  api.post(path`/staff/arena/review-flags/${flagId}/resolve`, { restrict, reason })

/** The names of complainants need a reason, and are never cached. */
export const revealRaters = (flagId: Snowflake, reason: string) =>
  api.post<{ raters: FlagRater[] }>(path`/staff/arena/review-flags/${flagId}/raters`, { reason })

export const liftRestriction = (userId: Snowflake, reason: string) =>
  api.delete(path`/staff/arena/users/${userId}/restriction`, { reason })

export const saveGame: SaveRecord<StaffArenaGame> = (game, bodyOf) =>
  saveRecord({ address: '/staff/arena/games', list: 'games' }, game, bodyOf)
