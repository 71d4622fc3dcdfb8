import type { DiscoveryCommunity, DiscoverySearchPage } from '@kelva/contract/discovery'
import { type CommunityCategory, categoriesFromTags } from '@kelva/contract/tables'
import { useQueries } from '@tanstack/react-query'
import { useEffect } from 'react'
import { USER_SETTINGS_KEY, useUserSettings } from '../../core/account/userSettings'
import { discoveryKeys, useDiscoveryHome } from '../../core/communities/discovery'
import { api } from '../../core/server/api'
import { queryClient } from '../../core/server/queryClient'

const MAX_CATEGORIES = 4
const PER_CATEGORY = 6
const MAX_SHOWN = 9
const SEARCH_FRESH_MS = 60_000

/** The first communities of all lists, each once. */
function firstOf(lists: readonly (readonly DiscoveryCommunity[])[]): DiscoveryCommunity[] {
  return [...new Map(lists.flat().map((community) => [community.id, community])).values()].slice(0, MAX_SHOWN)
}

/** Communities for the interests of the step before, or popular ones of this week when there are none. */
export function useCommunitySuggestions(filter: CommunityCategory | null) {
  const { settings, isError } = useUserSettings()
  useEffect(() => {
    // The interests have just been saved. A first read under way already brings them.
    void queryClient.invalidateQueries({ queryKey: USER_SETTINGS_KEY }, { cancelRefetch: false })
  }, [])
  const categories = categoriesFromTags(settings?.onboarding.interests ?? []).slice(0, MAX_CATEGORIES)
  const searches = useQueries({
    queries: categories.map((category) => ({
      // Not the key of the paged search, which keeps its answers in another form.
      queryKey: [...discoveryKeys.search('', category, ''), 'first'],
      queryFn: ({ signal }: { signal: AbortSignal }) =>
        api.get<DiscoverySearchPage>('/discovery/search', { signal, query: { category, limit: PER_CATEGORY } }),
      staleTime: SEARCH_FRESH_MS,
    })),
  })
  const home = useDiscoveryHome()

  const found = searches.map((search) => search.data?.communities ?? [])
  const hasResults = found.some((communities) => communities.length > 0)
  const isLoading =
    (!settings && !isError) || (categories.length > 0 ? searches.some((search) => search.isPending) : home.isPending)
  const shown = filter ? found.map((list) => list.filter(({ category }) => category === filter)) : found
  return {
    categories,
    hasResults,
    isLoading,
    communities: firstOf(hasResults ? shown : [home.data?.featured ?? [], home.data?.trending ?? []]),
    retry: () => void home.refetch(),
  }
}
