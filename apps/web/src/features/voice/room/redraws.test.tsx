import type { VoiceState } from '@kelva/contract/records'
import type { VoiceTileProps } from '@kelva/ui'
import { act } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { ME, readyOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { openApp } from '../../../shell/testApp'
import { RoomGrid } from './RoomGrid'

const drawn: string[] = []
vi.mock('@kelva/ui', async (original) => ({
  ...(await original<typeof import('@kelva/ui')>()),
  VoiceTile: ({ person }: VoiceTileProps) => {
    drawn.push(person.id)
    return null
  },
}))

test('speaking, or a measured stream, renders only the tile of that person again', async () => {
  await ensureNamespaces(['voice'])
  useGatewayStore.getState().apply('READY', readyOf())
  const ids = ['1', '2', '3']
  const states = ids.map((userId) => ({ userId, channelId: '5', joinedAt: userId })) as VoiceState[]
  const people = Object.fromEntries(ids.map((id) => [id, { id, name: id }]))
  await openApp(<RoomGrid communityId="10" states={states} people={people} meId={ME.id} />)
  const redrawnBy = (change: Partial<ReturnType<typeof useVoiceSessionStore.getState>>) => {
    drawn.length = 0
    act(() => useVoiceSessionStore.setState(change))
    return drawn
  }
  expect(redrawnBy({ speaking: { '2': true } })).toEqual(['2'])
  const media = { '3': { camera: true, screen: false, screenAudio: false } }
  expect(new Set(redrawnBy({ media }))).toEqual(new Set(['3']))
  expect(redrawnBy({ media: { '3': { ...media['3'], streamFps: 29 } }, ping: 30 })).toEqual(['3'])
})
