/** Under which keys the console caches what it reads, and how it reads lists. The sections' own reads are in their `api.ts`. */

import type { Snowflake } from '@kelva/contract/records'
import type {
  CommunityFilter,
  CommunitySort,
  ContactStatus,
  PrivacyFilter,
  RiskFlagFilter,
  StaffNoteTarget,
  StaffRangeDays,
  UserFilter,
} from '@kelva/contract/staff/choices'
import type { StaffPage } from '@kelva/contract/staff/governance'
import { type QueryClient, useInfiniteQuery } from '@tanstack/react-query'
import { api } from '../../../core/server/api'

/** A key covers all that begin with it: `economy`, for one, the rules, risks and wallets too. */
export const staffQueryKeys = {
  all: ['staff'] as const,
  /** What the last confirmation by a code answered. */
  me: ['staff', 'me'] as const,
  overview: ['staff', 'overview'] as const,
  users: (filters: { q: string; filter: UserFilter }) => ['staff', 'users', filters] as const,
  user: (id: Snowflake) => ['staff', 'user', id] as const,
  communities: (filters: { q: string; filter: CommunityFilter; sort: CommunitySort }) =>
    ['staff', 'communities', filters] as const,
  community: (id: Snowflake) => ['staff', 'community', id] as const,
  settings: ['staff', 'settings'] as const,
  approvals: (view: 'pending' | 'history') => ['staff', 'approvals', view] as const,
  audit: (filters: Readonly<Record<string, string>>) => ['staff', 'audit', filters] as const,
  team: ['staff', 'team'] as const,
  automod: ['staff', 'automod'] as const,
  announcements: ['staff', 'announcements'] as const,
  audience: (segment: string) => ['staff', 'audience', segment] as const,
  notes: (targetType: StaffNoteTarget, targetId: Snowflake) => ['staff', 'notes', targetType, targetId] as const,
  emails: ['staff', 'emails'] as const,
  emailPreview: (name: string, locale: string) => ['staff', 'emails', name, locale] as const,
  contact: (status: ContactStatus | 'ALL') => ['staff', 'contact', status] as const,
  helpVotes: (days: StaffRangeDays) => ['staff', 'help-votes', days] as const,
  privacy: (filter: PrivacyFilter) => ['staff', 'privacy', filter] as const,
  holds: ['staff', 'holds'] as const,
  releases: ['staff', 'releases'] as const,
  system: ['staff', 'system'] as const,
  economy: ['staff', 'economy'] as const,
  economyRules: ['staff', 'economy', 'rules'] as const,
  risk: (filter: RiskFlagFilter) => ['staff', 'economy', 'risk', filter] as const,
  wallet: (userId: Snowflake) => ['staff', 'economy', 'wallet', userId] as const,
}

/** Nearly every change adds to the audit log, may wait for a second person and moves a number of the overview. */
const ALWAYS_CHANGED = [staffQueryKeys.overview, ['staff', 'approvals'], ['staff', 'audit']]

/** Reads again what a change has touched, without waiting for it. */
export function invalidateStaffQueries(queryClient: QueryClient, ...further: readonly (readonly unknown[])[]): void {
  for (const queryKey of [...ALWAYS_CHANGED, ...further]) void queryClient.invalidateQueries({ queryKey })
}

export interface PagedRead {
  queryKey: readonly unknown[]
  path: string
  /** What is null or undefined is not asked for. */
  query?: Readonly<Record<string, string | null | undefined>>
  /** The member of the answer that holds the entries. */
  list?: string
  /** The parameter that says where a page begins. */
  cursor?: 'before' | 'cursor'
  refetchInterval?: number
  staleTime?: number
  retry?: boolean
}

/** One page of a list, past the cache; null stands for the first. */
export async function readStaffPage<Page extends StaffPage<unknown>>(
  { path, query, list = 'items', cursor = 'before' }: Omit<PagedRead, 'queryKey'>,
  from: string | null,
  signal?: AbortSignal,
): Promise<Page> {
  const answer = await api.get<Page & Record<string, unknown>>(path, { signal, query: { ...query, [cursor]: from } })
  return { ...answer, items: answer[list] } as Page
}

/** A list that comes in pages. */
export function useStaffPages<Page extends StaffPage<unknown>>(read: PagedRead) {
  const { queryKey, path, query, list, cursor, ...options } = read
  return useInfiniteQuery({
    // Nothing is asked for at intervals while the window is out of sight.
    refetchOnWindowFocus: Boolean(options.refetchInterval),
    ...options,
    queryKey,
    queryFn: ({ signal, pageParam }) => readStaffPage<Page>({ path, query, list, cursor }, pageParam, signal),
    initialPageParam: null as string | null,
    getNextPageParam: (page) => page.next,
  })
}
