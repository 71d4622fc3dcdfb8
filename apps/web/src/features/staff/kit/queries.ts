/** The cache keys of the console, and how it reads lists. The sections' own requests are in their `api.ts`. */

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

/** A key also covers all that begin with it: for example, `economy` covers the rules, risks and wallets. */
export const staffQueryKeys = {
  all: ['staff'] as const,
  /** The answer to the last confirmation with a code. */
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

/** Nearly every change adds to the audit log, may need a second person, and affects a number of the overview. */
const ALWAYS_CHANGED = [staffQueryKeys.overview, ['staff', 'approvals'], ['staff', 'audit']]

/** Marks the data that a change affects as old, without waiting for the new requests. */
export function invalidateStaffQueries(queryClient: QueryClient, ...further: readonly (readonly unknown[])[]): void {
  for (const queryKey of [...ALWAYS_CHANGED, ...further]) void queryClient.invalidateQueries({ queryKey })
}

export interface PagedRead {
  queryKey: readonly unknown[]
  path: string
  /** Null and undefined values are not sent. */
  query?: Readonly<Record<string, string | null | undefined>>
  /** The name of the field with the entries. */
  list?: string
  /** The parameter with the start of a page. */
  cursor?: 'before' | 'cursor'
  refetchInterval?: number
  staleTime?: number
  retry?: boolean
}

/** Reads one page of a list without the cache; null stands for the first. */
export async function readStaffPage<Page extends StaffPage<unknown>>(
  { path, query, list = 'items', cursor = 'before' }: Omit<PagedRead, 'queryKey'>,
  from: string | null,
  signal?: AbortSignal,
): Promise<Page> {
  const answer = await api.get<Page & Record<string, unknown>>(path, { signal, query: { ...query, [cursor]: from } })
  return { ...answer, items: answer[list] } as Page
}

/** A list with pages. */
export function useStaffPages<Page extends StaffPage<unknown>>(read: PagedRead) {
  const { queryKey, path, query, list, cursor, ...options } = read
  return useInfiniteQuery({
    // Periodic requests pause while the window is hidden, so its return reads the data again.
    refetchOnWindowFocus: Boolean(options.refetchInterval),
    ...options,
    queryKey,
    queryFn: ({ signal, pageParam }) => readStaffPage<Page>({ path, query, list, cursor }, pageParam, signal),
    initialPageParam: null as string | null,
    getNextPageParam: (page) => page.next,
  })
}
