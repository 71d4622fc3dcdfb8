import type { FetchQueryOptions, QueryClient, QueryFilters, QueryKey } from '@tanstack/react-query'

/**
 * Changes server data wherever it is cached. Unlike a plain write, it renders nothing when the change returns the same
 * data, and does not make old data count as freshly fetched. A change may run twice: an answer under way was read
 * before it, and a list adds its next page to the pages as they were then, so both get the change once more.
 */
export function updateCachedData<Data>(
  queryClient: QueryClient,
  filters: QueryFilters,
  change: (data: Data) => Data,
): void {
  for (const query of queryClient.getQueryCache().findAll(filters)) {
    const apply = () => {
      const { data, isInvalidated, dataUpdatedAt } = query.state
      if (data === undefined) return
      const next = change(data as Data)
      if (next === data) return
      queryClient.setQueryData(query.queryKey, next, { updatedAt: isInvalidated ? 0 : dataUpdatedAt })
    }
    apply()
    query.promise?.then(apply, () => {})
  }
}

/**
 * Reads cached server data anew for somebody who waits for it, as in a dialog that must know the newest state. Without a
 * network it fails at once; reads in the background wait for one.
 */
export async function readNewest<Data, Key extends QueryKey>(
  queryClient: QueryClient,
  query: FetchQueryOptions<Data, Error, Data, Key>,
): Promise<Data> {
  // A read under way may have begun too early, or be one of those that wait for a network.
  await queryClient.cancelQueries({ queryKey: query.queryKey, exact: true })
  return queryClient.fetchQuery({ ...query, staleTime: 0, retry: false, networkMode: 'always' })
}
