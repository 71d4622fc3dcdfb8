import type { FeedbackStatus } from '@kelva/contract/feedback'
import type { Snowflake } from '@kelva/contract/records'
import type { StaffPage } from '@kelva/contract/staff/governance'
import type { FeedbackItem } from '@kelva/contract/staff/inboxes'
import { type InfiniteData, useQueryClient } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { updateCachedData } from '../../../core/server/cachedData'
import { requireUnchanged } from '../inbox/requireUnchanged'
import { invalidateStaffQueries, type PagedRead, useStaffPages } from '../kit'

const REFRESH_MS = 60_000
const PAGE_SIZE = 30

export type FeedbackFilter = FeedbackStatus | 'ALL'
type FeedbackPage = StaffPage<FeedbackItem>

const ALL_LISTS = ['staff', 'feedback']

const listOf = (filter: FeedbackFilter): PagedRead => ({
  queryKey: [...ALL_LISTS, filter],
  path: '/staff/feedback',
  query: { limit: String(PAGE_SIZE), status: filter === 'ALL' ? null : filter },
  refetchInterval: REFRESH_MS,
})

export const useFeedback = (filter: FeedbackFilter) => useStaffPages<FeedbackPage>(listOf(filter))

/** Changes the state of an entry. It stays in the filtered list until that is read again. */
export function useFeedbackStatus(filter: FeedbackFilter) {
  const cache = useQueryClient()
  return async (id: Snowflake, status: FeedbackStatus, known: FeedbackStatus) => {
    await requireUnchanged(cache, listOf(filter), { id, status: known })
    const changed = await api.patch<FeedbackItem>(path`/staff/feedback/${id}`, { status }).catch((error) => {
      // The change may have succeeded, and only its answer was lost.
      invalidateStaffQueries(cache, ALL_LISTS)
      throw error
    })
    const shown = { queryKey: [...ALL_LISTS, filter], exact: true }
    updateCachedData<InfiniteData<FeedbackPage>>(cache, shown, (list) => replaceItem(list, changed))
    void cache.invalidateQueries({ queryKey: ALL_LISTS, refetchType: 'inactive' })
    invalidateStaffQueries(cache)
  }
}

function replaceItem(list: InfiniteData<FeedbackPage>, changed: FeedbackItem): InfiniteData<FeedbackPage> {
  const isOld = (item: FeedbackItem) => item.id === changed.id && item !== changed
  if (!list.pages.some(({ items }) => items.some(isOld))) return list
  const pages = list.pages.map((page) => ({
    ...page,
    items: page.items.map((item) => (isOld(item) ? changed : item)),
  }))
  return { ...list, pages }
}
