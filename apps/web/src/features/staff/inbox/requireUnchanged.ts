import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type { StaffPage } from '@kelva/contract/staff/governance'
import type { InfiniteData, QueryClient } from '@tanstack/react-query'
import { ChangedMeanwhileError, type PagedRead, readStaffPage } from '../kit'

interface Entry {
  id: Snowflake
  status: string
}

/**
 * Rejects, and reads the inbox again, unless the entry still has the status that the user saw. Lists may be a minute
 * old, and nobody must undo a colleague's decision unknowingly, or write a second answer. `query` limits the list to
 * similar entries, where the server supports that.
 */
export async function requireUnchanged(
  cache: QueryClient,
  list: PagedRead,
  { id, status }: Entry,
  query: PagedRead['query'] = { ...list.query, status },
): Promise<void> {
  const shown = cache.getQueryData<InfiniteData<StaffPage<Entry>, string | null>>(list.queryKey)
  const index = shown?.pages.findIndex(({ items }) => items.some((entry) => entry.id === id)) ?? -1
  const page = shown?.pageParams[index] ?? null
  const { items, next } = await readStaffPage<StaffPage<Entry>>({ ...list, query }, page)
  const entry = items.find((one) => one.id === id)
  if (entry?.status === status) return
  const oldest = items.at(-1)
  // Newer entries have pushed it off this page.
  if (!entry && next && oldest && compareIdStrings(oldest.id, id) > 0) return
  void cache.invalidateQueries({ queryKey: list.queryKey.slice(0, -1) })
  throw new ChangedMeanwhileError()
}
