/** The public directory of communities. */

import type {
  DiscoveryHome,
  DiscoveryPreview,
  DiscoveryRequirements,
  DiscoverySearchPage,
  ListedCommunity,
} from '@kelva/contract/discovery'
import type { Community, Snowflake } from '@kelva/contract/records'
import { useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { useGatewayStore } from '../realtime/store'
import { stillHere } from '../routes/stillHere'
import { api, path } from '../server/api'
import { queryClient } from '../server/queryClient'
import { summaryToCommunityView } from './communities'

const HOME_FRESH_MS = 300_000
const SEARCH_FRESH_MS = 60_000
const SEARCH_PAGE_SIZE = 24

export const discoveryKeys = {
  all: ['discovery'] as const,
  home: ['discovery', 'home'] as const,
  search: (q: string, category: string, locale: string) => ['discovery', 'search', q, category, locale] as const,
  preview: (id: string) => ['discovery', 'preview', id] as const,
  requirements: (id: Snowflake) => ['discovery', 'requirements', id] as const,
}

const CARD_TAGS = 2

/** The fields that a community's card uses of a listed community. */
export const discoveryCardProps = (community: ListedCommunity) => ({
  community: summaryToCommunityView(community),
  description: community.description,
  tags: community.tags.slice(0, CARD_TAGS),
})

export function useDiscoveryHome() {
  return useQuery({
    queryKey: discoveryKeys.home,
    queryFn: ({ signal }) => api.get<DiscoveryHome>('/discovery', { signal }),
    staleTime: HOME_FRESH_MS,
  })
}

/** Empty texts mean any text, category or language. */
export function useDiscoverySearch(q: string, category: string, locale: string, enabled = true) {
  return useInfiniteQuery({
    queryKey: discoveryKeys.search(q, category, locale),
    queryFn: ({ signal, pageParam: cursor }) =>
      api.get<DiscoverySearchPage>('/discovery/search', {
        signal,
        query: {
          q: q || undefined,
          category: category || undefined,
          locale: locale || undefined,
          cursor,
          limit: SEARCH_PAGE_SIZE,
        },
      }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: (page) => page.nextCursor || undefined,
    staleTime: SEARCH_FRESH_MS,
    enabled,
  })
}

/** `id` is a community's identifier or its public address. */
export function useDiscoveryPreview(id: string) {
  return useQuery({
    queryKey: discoveryKeys.preview(id),
    queryFn: ({ signal }) => api.get<DiscoveryPreview>(path`/discovery/communities/${id}`, { signal }),
    retry: false,
  })
}

export function useDiscoveryRequirements(id: Snowflake) {
  return useQuery({
    queryKey: discoveryKeys.requirements(id),
    queryFn: ({ signal }) =>
      api.get<DiscoveryRequirements>(path`/communities/${id}/discovery-requirements`, { signal }),
    // Somebody who comes back from meeting a requirement wants to see that it is met.
    refetchOnMount: 'always',
  })
}

/**
 * Joins a public community and opens it, unless the person has gone elsewhere meanwhile. It is in the realtime store
 * before its page opens, so the page need not wait for it.
 */
export async function joinDiscoveredCommunity(id: string, navigate?: (path: string) => unknown): Promise<Community> {
  const isHere = stillHere()
  const community = await api.post<Community>(path`/discovery/communities/${id}/join`)
  useGatewayStore.getState().apply('COMMUNITY_CREATE', community)
  void queryClient.invalidateQueries({ queryKey: discoveryKeys.preview(id) })
  void queryClient.invalidateQueries({ queryKey: ['home'] })
  if (isHere()) navigate?.(`/c/${community.id}`)
  return community
}
