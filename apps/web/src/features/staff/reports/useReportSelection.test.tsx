import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { applyReportUpdate, moderationKeys, parseReportFilters } from '../../moderation'
import { report, reportPage } from '../../moderation/fixtures'
import { useReportSelection } from './useReportSelection'

const filters = parseReportFilters(new URLSearchParams())
const platformReport = (id: string, status: 'REVIEWING' | 'ACTIONED' | 'OPEN') =>
  report(id, { communityId: null, status })

function queueOf(count: number) {
  const ids = Array.from({ length: count }, (_, index) => String(1000 - index))
  const cache = new QueryClient({ defaultOptions: { queries: { staleTime: Number.POSITIVE_INFINITY } } })
  cache.setQueryData(moderationKeys.staffReports('platform', filters), {
    pages: [reportPage(ids)],
    pageParams: [undefined],
  })
  const { result } = renderHook(() => useReportSelection({ kind: 'staff', scope: 'platform' }, filters), {
    wrapper: ({ children }) => <QueryClientProvider client={cache}>{children}</QueryClientProvider>,
  })
  const change = (ids: string[], on: boolean) => act(() => result.current.change(ids, on))
  return { ids, cache, change, selected: () => [...result.current.selected] }
}

test('a report that somebody closes leaves the selection for good; one in review stays', async () => {
  const { cache, change, selected } = queueOf(4)
  change(['1000', '999', '998'], true)
  const told = (id: string, status: 'REVIEWING' | 'ACTIONED' | 'OPEN') =>
    act(async () => {
      applyReportUpdate(cache, platformReport(id, status))
      // The cache notifies its subscribers a moment later.
      await new Promise((resolve) => setTimeout(resolve))
    })
  await told('999', 'REVIEWING')
  await told('998', 'ACTIONED')
  expect(selected()).toEqual(['1000', '999'])
  await told('998', 'OPEN')
  expect(selected()).toEqual(['1000', '999'])
})

test('the selection is limited to what can be changed at once, beginning with the first reports of the list', () => {
  const { ids, change, selected } = queueOf(60)
  change(ids, true)
  expect(selected()).toEqual(ids.slice(0, 50))
  change([ids[55]!], true)
  expect(selected()).not.toContain(ids[55])
  change([ids[0]!], false)
  change([ids[55]!], true)
  expect(selected()).toEqual([...ids.slice(1, 50), ids[55]])
})
