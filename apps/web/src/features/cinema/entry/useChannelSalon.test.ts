/*
 * Plays API answers and gateway events against useChannelSalon in awkward orders, and checks that
 * outdated information never replaces newer. Requests stay open until the test resolves them.
 */
import type { ChannelSalon } from '@kelva/contract/cinema'
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { handleDispatch } from '../../../core/gateway/gateway'
import { readyOf } from '../../../core/realtime/fixtures'
import { cinemaApi } from '../api'
import { salonView } from '../fixtures'
import { useChannelSalon } from './useChannelSalon'

const salon = (id: string): ChannelSalon => ({ ...salonView({ id }), memberIds: [] })
const update = (channelId: string, running: ChannelSalon | null) =>
  act(() => handleDispatch('CINEMA_CHANNEL_UPDATE', { channelId, salon: running }))

test('the newest information about a channel counts, in whatever order answers and events arrive', async () => {
  // One resolver for each request, in the order they were made: first render, READY, channel 7,
  // then channel 9 again.
  const answers: ((running: ChannelSalon | null) => Promise<void>)[] = []
  vi.spyOn(cinemaApi, 'channel').mockImplementation(
    () =>
      new Promise((resolve) => {
        answers.push((running) => act(async () => resolve({ salon: running })))
      }),
  )
  const { result, rerender } = renderHook(useChannelSalon, { initialProps: '9' })
  const shown = () => result.current?.id ?? null

  update('9', null)
  // The event came after the request, so this answer is outdated and is dropped.
  await answers[0]!(salon('1'))
  expect(shown(), 'the salon ended while its record was on its way').toBeNull()
  update('8', salon('2'))
  expect(shown(), 'another channel').toBeNull()
  update('9', salon('3'))
  expect(shown()).toBe('3')

  // READY makes the hook ask again, and this time nothing newer overtakes the answer.
  act(() => handleDispatch('READY', readyOf()))
  await answers[1]!(salon('4'))
  expect(shown(), 'a new session may have missed events').toBe('4')

  rerender('7')
  expect(shown(), 'what ran in the channel before').toBeNull()
  rerender('9')
  // The answers arrive in reverse: the late one for channel 7 must not disturb channel 9.
  await answers[3]!(null)
  await answers[2]!(salon('5'))
  expect(shown(), 'an answer for the channel that was left').toBeNull()
})
