/*
 * Checks the two entrances to a salon, the strip and the header button, for different viewers and
 * as salons start and end. The API answer is mocked, and later changes arrive through
 * handleDispatch as they would from the gateway.
 */
import type { ChannelSalon } from '@kelva/contract/cinema'
import { act, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { handleDispatch } from '../../../core/gateway/gateway'
import { userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ensureNamespaces, i18nReady } from '../../../core/texts/i18n'
import { cinemaApi } from '../api'
import { salonView } from '../fixtures'
import { CinemaHeaderButton, CinemaStrip } from '.'

/**
 * Ten people are counted although only two ids are listed: the strip takes fullness from
 * memberCount and membership from memberIds.
 */
const running = (fields: Partial<ChannelSalon> = {}): ChannelSalon => ({
  ...salonView({ memberCount: 10 }),
  memberIds: ['10', '11'],
  ...fields,
})

beforeEach(async () => {
  await i18nReady
  await ensureNamespaces(['cinema'])
  useGatewayStore.setState({ me: userOf('11') })
})

// The viewer is user 11. The last row leaves one seat free, 10 of 11, so that somebody who is not
// a member can join.
test.each<[string, ChannelSalon, string, boolean]>([
  ['a member of a full salon goes back in', running(), 'Salona dön', true],
  ['for anybody else it is full', running({ memberIds: ['10'] }), 'Salon dolu', false],
  ['one with a free seat can be joined', running({ memberIds: [], maxMembers: 11 }), 'Katıl', true],
])('%s', async (_, salon, label, isOpen) => {
  vi.spyOn(cinemaApi, 'channel').mockResolvedValue({ salon })
  render(<CinemaStrip channelId="9" />, { wrapper: MemoryRouter })
  expect((await screen.findByRole<HTMLButtonElement>('button', { name: label })).disabled).toBe(!isOpen)
})

test('people who may open no salon have a button only while one runs', async () => {
  vi.spyOn(cinemaApi, 'channel').mockResolvedValue({ salon: null })
  const target = { channelId: '9', channelType: 'VOICE', place: 'Kuzey', recipients: [] } as const
  render(<CinemaHeaderButton target={target} canOpen={false} />, { wrapper: MemoryRouter })
  const update = (salon: ChannelSalon | null, channelId = '9') =>
    act(async () => handleDispatch('CINEMA_CHANNEL_UPDATE', { channelId, salon }))
  // Lets the mocked answer arrive first, so that the missing button reflects a known empty channel
  // and not a pending request.
  await act(async () => {})
  expect(screen.queryByRole('button')).toBeNull()
  await update(running())
  // The end of a salon in channel 8 must leave the button for channel 9 in place.
  await update(null, '8')
  expect(screen.getByRole('button', { name: 'Sinema salonuna git', pressed: true })).toBeTruthy()
  await update(null)
  expect(screen.queryByRole('button')).toBeNull()
})
