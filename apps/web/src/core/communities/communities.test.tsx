import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { renderHook, waitFor } from '@testing-library/react'
import type { PropsWithChildren } from 'react'
import { expect, test, vi } from 'vitest'
import { useGatewayStore } from '../realtime/store'
import { api } from '../server/api'
import { summaryToCommunityView, useCommunityMembers, useMemberIdsAmong } from './communities'
import { joinDiscoveredCommunity } from './discovery'

const wrapper = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={new QueryClient()}>{children}</QueryClientProvider>
)

test('a long list of people is asked about in batches, one after the other', async () => {
  const userIds = Array.from({ length: 250 }, (_, index) => String(index + 1))
  const get = vi.spyOn(api, 'get').mockImplementation(async (_path, options) => {
    const [first] = String(options?.query?.userIds).split(',')
    return { members: [{ user: { id: first } }] }
  })
  const { result } = renderHook(() => useMemberIdsAmong('5', userIds), { wrapper })
  await waitFor(() => expect(result.current.data).toEqual(['1', '101', '201']))
  expect(get.mock.calls.map(([, options]) => String(options?.query?.userIds).split(',').length)).toEqual([100, 100, 50])
})

test('pages of members follow the cursor and end with it', async () => {
  const get = vi
    .spyOn(api, 'get')
    .mockResolvedValueOnce({ members: [], next: '77' })
    .mockResolvedValueOnce({ members: [], next: null })
  const { result } = renderHook(() => useCommunityMembers('5'), { wrapper })
  await waitFor(() => expect(result.current.hasNextPage).toBe(true))
  await result.current.fetchNextPage()
  await waitFor(() => expect(result.current.hasNextPage).toBe(false))
  const sent = get.mock.calls.map(([, options]) => JSON.parse(JSON.stringify(options?.query)))
  expect(sent).toEqual([{ limit: 100 }, { after: '77', limit: 100 }])
})

test('a community that was joined is known before its page opens', async () => {
  const community = { id: '5', name: 'A', roles: [], channels: [], voiceStates: [], member: { user: { id: '7' } } }
  vi.spyOn(api, 'post').mockResolvedValue(community)
  const known: unknown[] = []
  await joinDiscoveredCommunity('a-b', (path) => known.push(path, useGatewayStore.getState().communities['5']?.name))
  expect(known).toEqual(['/c/5', 'A'])
})

test('an address cannot lead a join to another endpoint', async () => {
  const post = vi.spyOn(api, 'post')
  await expect(joinDiscoveredCommunity('..')).rejects.toMatchObject({ status: 404 })
  expect(post).not.toHaveBeenCalled()
})

test('a community without banner fields has no banner, one with an empty banner has', () => {
  const summary = { id: '5', name: 'A', iconUrl: null, iconArt: 'fox', verified: true }
  expect(summaryToCommunityView(summary)).toMatchObject({ banner: null, memberCount: null })
  expect(summaryToCommunityView({ ...summary, bannerUrl: null }).banner).toEqual({ src: null, art: null })
})
