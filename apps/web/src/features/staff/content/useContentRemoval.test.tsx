/*
 * Checks when a failed removal makes the content on the screen load again. A small component
 * exposes the function of the hook and keeps one query mounted, whose calls are counted. A clear
 * refusal must not cause another search, but a lost answer must, since the removal may have
 * happened.
 */
import { useQuery } from '@tanstack/react-query'
import { act, waitFor } from '@testing-library/react'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { SudoProvider } from '../kit'
import { staffContentKeys } from './api'
import { useContentRemoval } from './useContentRemoval'

const search = vi.fn(async () => [])
/**
 * Set whenever Results renders, so that the test can call the function from outside a component.
 */
let remove: ReturnType<typeof useContentRemoval>

function Results() {
  remove = useContentRemoval()
  // The query sits under the common key of all content, so an invalidation of that key runs it
  // again.
  useQuery({ queryKey: staffContentKeys.all, queryFn: search })
  return null
}

beforeAll(() => ensureNamespaces(['staff']))
beforeEach(() => queryClient.clear())

// The last column counts the search at mount too: 1 means that none followed, and 2 means one
// more.
test.each([
  ['a refusal', new ApiError(403, 'MISSING_PERMISSIONS', ''), 1],
  ['one because a colleague was faster', new ApiError(404, 'NOT_FOUND', ''), 1],
  ['a lost answer', new ApiError(0, 'NETWORK', ''), 2],
])('people are searched again only where something may have changed: after %s', async (_, reason, looks) => {
  search.mockClear()
  vi.spyOn(api, 'post').mockRejectedValue(reason)
  await openApp(
    <SudoProvider>
      <Results />
    </SudoProvider>,
  )
  await act(() => expect(remove('/staff/content/messages/1/remove', { reason: 'Hakaret' })).rejects.toBe(reason))
  // Waits for a search that may still be running, so that the count is final.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0))
  expect(search).toHaveBeenCalledTimes(looks)
})
