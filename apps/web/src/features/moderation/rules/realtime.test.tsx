import type { RaidAlert, SafetySettings } from '@kelva/contract/moderation'
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { handleDispatch } from '../../../core/gateway/gateway'
import { partialEvent, readyOf } from '../../../core/realtime/fixtures'
import { safetyKeys } from '../safety/api'
import { automodKeys } from './api'
import { useSafetyGatewayEvents } from './realtime'

const settings = { communityId: '5', raidJoinThreshold: 10, joinsLastMinute: 0, invitesPausedUntil: null }
const alert: RaidAlert = {
  communityId: '5',
  joinsLastMinute: 12,
  threshold: 10,
  invitesPausedUntil: '2026-06-01T12:00:00Z',
  at: '2026-06-01T11:00:00Z',
}

test('the safety settings follow the events of their own community, and are read again after a lost session', () => {
  const cache = new QueryClient()
  const keys = [safetyKeys.settings('5'), automodKeys.rules('5')]
  cache.setQueryData(keys[0]!, settings)
  cache.setQueryData(keys[1]!, [])
  const shown = () => cache.getQueryData<SafetySettings>(keys[0]!)
  const old = () => keys.map((key) => cache.getQueryState(key)?.isInvalidated)
  const onRaid = vi.fn()
  const { unmount } = renderHook(() => useSafetyGatewayEvents('5', onRaid), {
    wrapper: ({ children }) => <QueryClientProvider client={cache}>{children}</QueryClientProvider>,
  })

  handleDispatch(...partialEvent('SAFETY_UPDATE', { ...settings, communityId: '6', raidJoinThreshold: 50 }))
  handleDispatch('RAID_ALERT', { ...alert, communityId: '6' })
  expect(shown()).toEqual(settings)
  handleDispatch(...partialEvent('SAFETY_UPDATE', { ...settings, raidJoinThreshold: 50 }))
  expect([shown()?.raidJoinThreshold, old()]).toEqual([50, [false, false]])
  handleDispatch('RAID_ALERT', alert)
  expect(shown()).toMatchObject({
    raidJoinThreshold: 50,
    joinsLastMinute: 12,
    invitesPausedUntil: alert.invitesPausedUntil,
  })
  expect(onRaid.mock.calls).toEqual([[alert]])
  expect(old()).toEqual([true, false])

  handleDispatch('READY', readyOf())
  expect(old()).toEqual([true, true])
  unmount()
  handleDispatch('RAID_ALERT', alert)
  expect(onRaid).toHaveBeenCalledTimes(1)
})
