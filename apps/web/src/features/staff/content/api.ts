/** Looking into what people wrote. Each of these reads is a line of the audit log, so only a person's own wish causes one. */
import { useQuery } from '@tanstack/react-query'
import type {
  ContentAccessGrant,
  ContentContext,
  ContentMessage,
  ContentSearchPage,
  GrantNotice,
  PrivateConversation,
} from '../../../core/domain/staff/content'
import type { StaffPage } from '../../../core/domain/staff/governance'
import type { Snowflake } from '../../../core/records'
import { api, path } from '../../../core/server/api'
import { useStaffPages } from '../kit'
import type { GrantRequestBody } from './grantRequest'
import { type ContentSearch, searchQuery } from './search'

const GRANTS_REFRESH_MS = 60_000

export const staffContentKeys = {
  all: ['staff', 'content'] as const,
  search: (search: ContentSearch) => ['staff', 'content', 'search', search] as const,
  grants: ['staff', 'content', 'grants'] as const,
  context: (messageId: Snowflake) => ['staff', 'content', 'context', messageId] as const,
  grant: (grantId: Snowflake) => ['staff', 'content', 'grant', grantId] as const,
}

const ONCE = { staleTime: Number.POSITIVE_INFINITY, retry: false } as const

export const useContentSearch = (search: ContentSearch) =>
  useStaffPages<ContentSearchPage>({
    ...ONCE,
    queryKey: staffContentKeys.search(search),
    path: '/staff/content/search',
    query: searchQuery(search),
  })

/** Forgotten with the dialog that shows it. */
export const useMessageContext = (messageId: Snowflake) =>
  useQuery({
    ...ONCE,
    gcTime: 0,
    queryKey: staffContentKeys.context(messageId),
    queryFn: () => api.get<ContentContext>(path`/staff/content/messages/${messageId}`),
  })

// ── Private conversations ───────────────────────────────────────────────────────────────────────────────────────────

export const useAccessGrants = () =>
  useStaffPages<StaffPage<ContentAccessGrant>>({
    queryKey: staffContentKeys.grants,
    path: '/staff/content/grants',
    refetchInterval: GRANTS_REFRESH_MS,
  })

/** Forgotten with the dialog that shows them. */
export const useGrantMessages = (grantId: Snowflake) =>
  useQuery({
    ...ONCE,
    gcTime: 0,
    queryKey: staffContentKeys.grant(grantId),
    queryFn: () => api.get<{ messages: ContentMessage[] }>(path`/staff/content/grants/${grantId}/messages`),
  })

export const findConversations = (user: string) =>
  api.get<{ items: PrivateConversation[] }>('/staff/content/conversations', { query: { user } })

export const requestAccess = (body: GrantRequestBody) => api.post('/staff/content/grants', body)

export const closeAccess = (grantId: Snowflake, note: string) =>
  api.post(path`/staff/content/grants/${grantId}/close`, note ? { note } : undefined)

export const recordNotice = (grantId: Snowflake, notice: GrantNotice, note: string) =>
  api.post(path`/staff/content/grants/${grantId}/notice`, { notice, ...(note && { note }) })
