import type { QueryClient, QueryFilters } from '@tanstack/react-query'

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
