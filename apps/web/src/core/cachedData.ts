import type { QueryClient, QueryFilters } from '@tanstack/react-query'

/**
 * Changes server data wherever it is cached. Other than a plain write, this wakes nobody when the change gives back the
 * same data, and it does not pass old data off as freshly fetched.
 */
export function updateCachedData<Data>(
  queryClient: QueryClient,
  filters: QueryFilters,
  change: (data: Data) => Data,
): void {
  for (const { queryKey, state } of queryClient.getQueryCache().findAll(filters)) {
    if (state.data === undefined) continue
    const next = change(state.data as Data)
    if (next === state.data) continue
    queryClient.setQueryData(queryKey, next, { updatedAt: state.isInvalidated ? 0 : state.dataUpdatedAt })
  }
}
