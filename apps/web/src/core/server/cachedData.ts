import type { FetchQueryOptions, QueryClient, QueryFilters, QueryKey } from '@tanstack/react-query'

/**
 * Changes server data wherever it is cached. Unlike a plain write, it renders nothing when the change returns the same
 * data, and does not mark old data as fresh. A change may run twice: a running request was sent before it, and a list
 * adds its next page to its earlier pages, so both results need the change again.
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
 * Reads cached server data again for a user who waits for it, for example in a dialog that needs the newest state.
 * Without a network it fails at once; requests in the background wait for one.
 */
export async function readNewest<Data, Key extends QueryKey>(
  queryClient: QueryClient,
  query: FetchQueryOptions<Data, Error, Data, Key>,
): Promise<Data> {
  // A running request may have begun too early, or be one of those that wait for a network.
  await queryClient.cancelQueries({ queryKey: query.queryKey, exact: true })
  return queryClient.fetchQuery({ ...query, staleTime: 0, retry: false, networkMode: 'always' })
}
