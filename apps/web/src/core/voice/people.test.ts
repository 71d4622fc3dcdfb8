import type { VoiceState } from '@kelva/contract/records'
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { communityOf, memberOf, readyOf, roleOf, userOf } from '../realtime/fixtures'
import { useGatewayStore } from '../realtime/store'
import { orderVoiceStates, useVoicePeople, voicePeople } from './people'

test('people are in the order in which they came; if they came together, by identifier as text', () => {
  const came = (userId: string, joinedAt: string) => ({ userId, joinedAt }) as VoiceState
  const states = { 9: came('9', '10:00'), 10: came('10', '10:00'), 1: came('1', '11:00'), 2: came('2', '09:00') }
  expect(orderVoiceStates(states).map(({ userId }) => userId)).toEqual(['2', '10', '9', '1'])
})

test('people look as they do in the community, and plain in a call', () => {
  const ece = userOf('2', { displayName: 'Ece', avatarUrl: 'own.png', avatarArt: 'fox' })
  const community = communityOf('10', { roles: [roleOf('11', { color: 'role-mint', position: 2 })] })
  const { apply } = useGatewayStore.getState()
  apply('READY', readyOf({ users: [ece], communities: [community] }))
  const member = memberOf('10', ece, { nickname: 'Kaptan', avatarUrl: 'there.png', roleIds: ['11'] })
  apply('COMMUNITY_MEMBER_UPDATE', member)
  const state = useGatewayStore.getState()
  expect(voicePeople(state, '10', ['2', '8'])).toMatchObject({
    2: { name: 'Kaptan', avatar: { src: 'there.png', art: 'fox' }, roleColor: 'role-mint' },
    8: { id: 'unknown' },
  })
  expect(voicePeople(state, null, ['2'])[2]).toMatchObject({ name: 'Ece', avatar: { src: 'own.png' }, roleColor: null })
})

test('a list of people changes only with somebody in it', () => {
  const { apply } = useGatewayStore.getState()
  apply('READY', readyOf({ users: [userOf('2'), userOf('3')] }))
  const { result, rerender } = renderHook(({ ids }) => useVoicePeople(null, ids), { initialProps: { ids: ['2'] } })
  const before = result.current
  act(() => apply('PRESENCE_UPDATE', { userId: '3', status: 'idle', activities: [], customStatus: null }))
  expect(result.current).toBe(before)
  rerender({ ids: ['2', '3'] })
  expect(Object.keys(result.current)).toEqual(['2', '3'])
  expect(result.current[2]).toBe(before[2])
  act(() => apply('PRESENCE_UPDATE', { userId: '2', status: 'idle', activities: [], customStatus: null }))
  expect(result.current[2]).toMatchObject({ status: 'idle' })
})
