import { QueryClient } from '@tanstack/react-query'
import { render, renderHook, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { channelIdFromPath } from './communityLinks'
import { HOME_REFETCH_DELAY_MS, type HomeRefetchTimers, scheduleHomeRefetch } from './home'
import { useGatewayStore } from './realtime/store'
import { leavesRolePreview, startRolePreview, useEndRolePreviewOnLeave } from './rolePreview'
import { lazyComponent, sharedModule } from './shellModules'
import { messagePreviewText } from './shellText'

test('a message is announced without its markup', () => {
  const names: Record<string, string> = { 1: 'Ada' }
  const text = '**Hi**  <@!1> <@2>\n<@&3> <#4> <a:party:5> ||secret||'
  expect(messagePreviewText(text, (id) => names[id])).toBe('Hi @Ada @ @rol #kanal :party: secret')
  expect(messagePreviewText('x'.repeat(500), () => '')).toHaveLength(200)
})

test('the channel of a page', () => {
  const paths = ['/c/1/22', '/c/1/22/33', '/messages/44', '/c/1/channels', '/messages', '/u/55']
  expect(paths.map(channelIdFromPath)).toEqual(['22', '22', '44', null, null, null])
})

test('a role preview lasts inside the community, except in its settings', () => {
  const paths = ['/c/1', '/c/1/5', '/c/1/channels', '/c/1/settings/roles', '/c/1/channels/5/settings', '/c/12', '/home']
  expect(paths.filter((path) => leavesRolePreview('1', path))).toEqual(paths.slice(3))

  startRolePreview('1', ['7', '7'])
  const { rerender } = renderHook(({ path }) => useEndRolePreviewOnLeave(path), {
    initialProps: { path: '/c/1/settings' },
  })
  rerender({ path: '/c/1' })
  expect(useGatewayStore.getState().rolePreview).toEqual({ communityId: '1', roleIds: ['7'] })
  rerender({ path: '/home' })
  expect(useGatewayStore.getState().rolePreview).toBeNull()
})

test('a burst of changes refetches a home page once, counted from the first', () => {
  vi.useFakeTimers()
  const cache = new QueryClient()
  const invalidate = vi.spyOn(cache, 'invalidateQueries')
  const timers: HomeRefetchTimers = new Map()
  scheduleHomeRefetch(cache, timers, '1')
  vi.advanceTimersByTime(HOME_REFETCH_DELAY_MS - 1)
  scheduleHomeRefetch(cache, timers, '1')
  vi.advanceTimersByTime(1)
  expect(invalidate.mock.calls).toEqual([[{ queryKey: ['community', '1', 'home'] }]])
  vi.advanceTimersByTime(HOME_REFETCH_DELAY_MS)
  expect([invalidate.mock.calls.length, timers.size]).toEqual([1, 0])
  vi.useRealTimers()
})

test('a dialog shows once its code is there; one that cannot load closes and is tried again', async () => {
  const load = vi.fn(async () => ({ name }: { name: string; onClose: () => void }) => <p>Hello {name}</p>)
  load.mockRejectedValueOnce(new Error('offline'))
  const Dialog = lazyComponent(load)
  const onClose = vi.fn()
  const { unmount } = render(<Dialog name="Ada" onClose={onClose} placeholder="Loading" />)
  expect(screen.getByText('Loading')).toBeTruthy()
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce())
  unmount()
  render(<Dialog name="Ada" onClose={onClose} />)
  expect(await screen.findByText('Hello Ada')).toBeTruthy()
  expect(onClose).toHaveBeenCalledOnce()
})

test('a shared module is fetched once and tried again after a failure', async () => {
  const module = { greet: vi.fn() }
  const load = vi.fn(async () => module)
  load.mockRejectedValueOnce(new Error('offline'))
  const tools = sharedModule(load)
  const { result } = renderHook(() => tools.useModule())
  await expect(tools.load()).rejects.toThrow('offline')
  expect(result.current).toBeNull()
  tools.run(({ greet }) => greet('Ada'))()
  await tools.load()
  await waitFor(() => expect(result.current).toBe(module))
  expect([load.mock.calls.length, module.greet.mock.calls]).toEqual([2, [['Ada']]])
})
