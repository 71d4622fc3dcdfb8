import { act, fireEvent, screen, within } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../core/account/session'
import { communityEntrance } from '../core/communities/lastPlace'
import { gateway, handleDispatch } from '../core/gateway/gateway'
import {
  channelOf,
  communityOf,
  conversationOf,
  ME,
  memberOf,
  partialEvent,
  readyOf,
  userOf,
} from '../core/realtime/fixtures'
import { useGatewayStore } from '../core/realtime/store'
import { api } from '../core/server/api'
import { getPlatformConfig } from '../core/server/platformConfig'
import { AppShell } from './AppShell'
import { openApp } from './testApp'

// The frame is tested with every page that it may lead to.
vi.mock('../core/routes/pages', () => ({ hasPage: () => true }))

const friend = userOf('2', { displayName: 'Ece', username: 'Ece' })

function setWidth(width: number) {
  window.innerWidth = width
  window.dispatchEvent(new Event('resize'))
}

const openShell = (address: string) =>
  openApp([{ element: <AppShell />, children: [{ path: '*', element: <button type="button">page</button> }] }], address)

beforeEach(() => {
  vi.spyOn(gateway, 'start').mockReturnValue(undefined)
  vi.spyOn(gateway, 'stop').mockReturnValue(undefined)
  vi.spyOn(api, 'get').mockResolvedValue([])
  vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('offline'))
  setWidth(1440)
  applySession({ accessToken: 'token', user: ME })
  handleDispatch(
    'READY',
    readyOf({
      communities: [communityOf('5', { channels: [channelOf('5', '51')], member: memberOf('5', ME) })],
      privateChannels: [conversationOf('90', [friend], { lastMessageId: '900' })],
    }),
  )
})

test.each([
  ['/c/5/51', '/c/5/51'],
  ['/c/5/51/510', '/c/5/51'],
  ['/c/5/51/threads/3/30', '/c/5/51/threads/3'],
  ['/c/5/52', '/c/5'],
  ['/c/5/channels', '/c/5'],
  ['/c/5/settings/roles', '/c/5'],
  ['/c/5/channels/51/settings', '/c/5'],
])('after %s, the community is opened again at %s', async (address, place) => {
  await openShell(address)
  expect(communityEntrance('5')).toBe(place)
  act(() => handleDispatch('CHANNEL_DELETE', channelOf('5', '51')))
  expect(communityEntrance('5')).toBe('/c/5')
})

test('the settings cover the frame without disturbing what runs beside it', async () => {
  const { go } = await openShell('/messages/90')
  const message = { type: 'DEFAULT', channelId: '90', author: friend, content: 'selam' }
  const say = (id: string) => act(async () => handleDispatch(...partialEvent('MESSAGE_CREATE', { ...message, id })))
  await say('901')
  const announcer = screen.getByText('Ece yeni bir mesaj gönderdi')

  await go('/settings/account')
  expect(screen.queryByRole('navigation')).toBeNull()
  expect(announcer.isConnected).toBe(true)
  act(() => handleDispatch('PLATFORM_CONFIG_UPDATE', { features: { arena: true } }))
  expect(getPlatformConfig().features.arena).toBe(true)
  await go('/home')
  expect(announcer.isConnected).toBe(true)
})

test('a drawer takes the focus, gives it back, and keeps the page out of reach', async () => {
  setWidth(800)
  const { go } = await openShell('/messages/90')
  const column = document.getElementById('shell-nav')!
  const page = screen.getByRole('button', { name: 'page' })
  const openIt = async () => {
    page.focus()
    await act(async () => (await import('../core/frame/layoutState')).openDrawer())
  }
  expect(column.inert).toBe(true)

  await openIt()
  expect(column).toHaveProperty('inert', false)
  expect(page.closest('.shell-content')).toHaveProperty('inert', true)
  expect(document.activeElement).toBe(within(column).getByRole('link', { current: 'page' }))

  const menu = document.body.appendChild(document.createElement('div'))
  menu.setAttribute('role', 'menu')
  fireEvent.keyDown(window, { key: 'Escape' })
  expect(column.inert).toBe(false)
  menu.remove()
  fireEvent.keyDown(window, { key: 'Escape' })
  expect(column.inert).toBe(true)
  expect(document.activeElement).toBe(page)

  await openIt()
  await go('/home')
  expect(column.inert).toBe(true)
})

test('the deferred hosts wait for a quiet moment, but not for ever', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const { queryClient } = await import('../core/server/queryClient')
  const { renderHook } = await import('@testing-library/react')
  const { useSettled } = await import('./useSettled')
  const pass = (ms: number) => act(async () => vi.advanceTimersByTimeAsync(ms))

  const isFetching = vi.spyOn(queryClient, 'isFetching').mockReturnValue(0)
  const quiet = renderHook(() => useSettled(true))
  await pass(130)
  isFetching.mockReturnValue(1)
  await pass(120)
  isFetching.mockReturnValue(0)
  await pass(130)
  expect(quiet.result.current).toBe(false)
  await pass(200)
  expect(quiet.result.current).toBe(true)

  isFetching.mockReturnValue(1)
  const busy = renderHook(() => useSettled(true))
  await pass(5900)
  expect(busy.result.current).toBe(false)
  await pass(200)
  expect(busy.result.current).toBe(true)
  vi.useRealTimers()
})

test('phones count what is new in their tabs', async () => {
  setWidth(390)
  await openShell('/home')
  await act(async () =>
    useGatewayStore.setState({
      readStates: { '51': { channelId: '51', lastReadMessageId: '1', mentionCount: 150 } },
    }),
  )
  expect(screen.getByRole('link', { name: 'Topluluklar, 150 okunmamış' }).textContent).toContain('99+')
})
