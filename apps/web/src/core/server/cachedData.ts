import type { FetchQueryOptions, QueryClient, QueryFilters, QueryKey } from '@tanstack/react-query'

/**
 * Changes server data wherever it is cached. Other than a plain write, this wakes nobody when the change gives back the
 * same data, and it does not pass old data off as freshly fetched. A change may run twice: an answer that is under way was
 * read before it, and a list puts its next page behind the pages as they were then, so both take the change once more.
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
  // One that is under way may have begun earlier, or be one of those that wait.
  await queryClient.cancelQueries({ queryKey: query.queryKey, exact: true })
  return queryClient.fetchQuery({ ...query, staleTime: 0, retry: false, networkMode: 'always' })
}
