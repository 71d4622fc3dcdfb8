/** Requests for what people wrote. Each adds an entry to the audit log, so only a person's own action sends one. */

import type { Snowflake } from '@kelva/contract/records'
import type {
  ContentAccessGrant,
  ContentContext,
  ContentMessage,
  ContentSearchPage,
  GrantNotice,
  PrivateConversation,
} from '@kelva/contract/staff/content'
import type { StaffPage } from '@kelva/contract/staff/governance'
import { useQuery } from '@tanstack/react-query'
import { ApiError, api, path } from '../../../core/server/api'
import { useStaffPages } from '../kit'
import type { GrantRequestBody } from './grantRequest'
import { type ContentSearch, searchQuery } from './search'

/**
 * The list of grants is read again every minute, so an access that was ended elsewhere shows up
 * without a click.
 */
const GRANTS_REFRESH_MS = 60_000

/**
 * Query keys match by prefix, so invalidating "all" reaches every other key here. The list of
 * grants and a single grant differ in their third part, so refreshing the list does not read an
 * open conversation again.
 */
export const staffContentKeys = {
  all: ['staff', 'content'] as const,
  // The whole search belongs to the key, with its run number. The same words sent as run 4 and
  // then as run 5 make two keys, and so two requests.
  search: (search: ContentSearch) => ['staff', 'content', 'search', search] as const,
  grants: ['staff', 'content', 'grants'] as const,
  context: (messageId: Snowflake) => ['staff', 'content', 'context', messageId] as const,
  grant: (grantId: Snowflake) => ['staff', 'content', 'grant', grantId] as const,
}

/**
 * Keeps a request from being repeated by itself: data never becomes stale through age, so focus or
 * a new mount does not fetch it again, and a failure is not retried. An explicit invalidation or
 * refetch still sends one.
 */
const ONCE = { staleTime: Number.POSITIVE_INFINITY, retry: false } as const

export const useContentSearch = (search: ContentSearch) =>
  useStaffPages<ContentSearchPage>({
    ...ONCE,
    queryKey: staffContentKeys.search(search),
    path: '/staff/content/search',
    query: searchQuery(search),
  })

/**
 * A part of a conversation, which is forgotten when its dialog closes. When the server refuses it, earlier data is
 * removed too: the channel may have been closed, or the access ended in another window.
 */
function useConversation<Data>(queryKey: readonly unknown[], address: string) {
  const { data, error, refetch } = useQuery({
    ...ONCE,
    gcTime: 0,
    queryKey,
    queryFn: () => api.get<Data>(address),
  })
  // After a failed refetch the query still holds its last data, so a 403 has to hide it here.
  // Other errors, such as a lost connection, leave the earlier messages visible beside the error.
  const isRefused = error instanceof ApiError && error.status === 403
  return { data: isRefused ? undefined : data, error, refetch }
}

export const useMessageContext = (messageId: Snowflake) =>
  useConversation<ContentContext>(staffContentKeys.context(messageId), path`/staff/content/messages/${messageId}`)

// ── Private conversations ───────────────────────────────────────────────────────────────────────────────────────────

export const useAccessGrants = () =>
  useStaffPages<StaffPage<ContentAccessGrant>>({
    queryKey: staffContentKeys.grants,
    path: '/staff/content/grants',
    refetchInterval: GRANTS_REFRESH_MS,
  })

export const useGrantMessages = (grantId: Snowflake) =>
  useConversation<{ messages: ContentMessage[] }>(
    staffContentKeys.grant(grantId),
    path`/staff/content/grants/${grantId}/messages`,
  )

/**
 * Not a hook: the request starts with the call itself and not when a component mounts.
 */
export const findConversations = (user: string) =>
  api.get<{ items: PrivateConversation[] }>('/staff/content/conversations', { query: { user } })

export const requestAccess = (body: GrantRequestBody) => api.post('/staff/content/grants', body)

/**
 * With an empty note the request has no body at all.
 */
export const closeAccess = (grantId: Snowflake, note: string) =>
  api.post(path`/staff/content/grants/${grantId}/close`, note ? { note } : undefined)

/**
 * An empty note leaves out its field, while the notice is sent in either case.
 */
export const recordNotice = (grantId: Snowflake, notice: GrantNotice, note: string) =>
  api.post(path`/staff/content/grants/${grantId}/notice`, { notice, ...(note && { note }) })
