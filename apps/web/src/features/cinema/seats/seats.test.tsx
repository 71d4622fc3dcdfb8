/*
 * Tests the seating order and the panels around it. Components render through `openApp` with the
 * real stores, and gateway events are fed in through `handleDispatch`. Spies replace what would go
 * to the server, so each test controls the answers. The stores are shared between tests, so each
 * component test first loads the salon and user it needs.
 */
import type { MessagePoll, MessageRecord, VoiceState } from '@kelva/contract/records'
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import { beforeAll, expect, test, vi } from 'vitest'
import { gateway, handleDispatch } from '../../../core/gateway/gateway'
import { readyOf, userOf } from '../../../core/realtime/fixtures'
import { api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { patchVoiceSession } from '../../../core/voice/session'
import { openApp } from '../../../shell/testApp'
import { cinemaApi } from '../api'
import { salonMember, salonView } from '../fixtures'
import { useSalonStore } from '../salonStore'
import { QuickReactions } from './QuickReactions'
import { ShowingPoll } from './ShowingPoll'
import { ShowingSeats } from './ShowingSeats'
import { seatRows } from './showingOrder'

const OWNER = '10'

// The tests find elements by their translated texts, so these must be loaded first.
beforeAll(() => ensureNamespaces(['cinema', 'chat']))

test('the host sits first, then the stage, then the others as far as there are seats', () => {
  const members = Array.from({ length: 40 }, (_, index) => salonMember(String(index)))
  const rows = seatRows(members, '39', { 38: {}, 37: { suppress: true }, 5: {} })
  // 24 of the 40 members get a seat.
  expect(rows.map((row) => row.length)).toEqual([8, 8, 8])
  // 39 is the host. 5 and 38 are on stage and keep the order of the member list, while 37 is
  // suppressed and counts as audience. After them the list starts from 0.
  expect(rows[0]?.slice(0, 5).map(({ user }) => user.id)).toEqual(['39', '5', '38', '0', '1'])
})

test('the audience listens, speaks while the microphones are open, and has a microphone on stage', async () => {
  act(() => handleDispatch('READY', readyOf({ user: userOf('11') })))
  useSalonStore.getState().load(salonView({ type: 'community', communityId: '5', memberCount: 40 }), '11')
  await openApp(<ShowingSeats />)
  // The total is 40 and two people are seated.
  screen.getByText('38 kişi daha')
  screen.getByRole('button', { name: 'Sahneyi dinle' })
  // Being connected to the salon's own channel is what counts as listening.
  act(() => patchVoiceSession({ channelId: '9', status: 'connected' }))
  screen.getByText('Dinliyorsun')
  act(() => useSalonStore.getState().applySalon({ ...useSalonStore.getState().salon!, openMics: true }))
  // The answer is empty: the request alone puts nobody on stage, the voice event below does.
  const post = vi.spyOn(api, 'post').mockResolvedValue(undefined)
  fireEvent.click(screen.getByRole('button', { name: 'Sahneye çık' }))
  expect(post.mock.calls[0]?.[0]).toBe('/voice/stage/9/speakers/@me')
  // Has no `suppress`, so the user counts as a speaker.
  const voice = { userId: '11', channelId: '9', communityId: '5', joinedAt: '2027-01-05T18:05:00Z' } as VoiceState
  act(() => handleDispatch('VOICE_STATE_UPDATE', voice))
  await screen.findByRole('button', { name: /Mikrofonu/ })
  // The connection is lost for good: there is no mute button, but one to join again.
  act(() => patchVoiceSession({ status: 'failed' }))
  screen.getByRole('button', { name: 'Sahneyi dinle' })
  // Leaves the shared voice session idle for the tests that follow.
  act(() => patchVoiceSession({ channelId: null, status: 'idle' }))
})

test('the most used reactions are offered, and one a second is sent', async () => {
  const send = vi.spyOn(gateway, 'send').mockReturnValue(undefined)
  useSalonStore.getState().load(salonView(), OWNER)
  await openApp(<QuickReactions />)
  const quick = () => screen.getAllByRole('button').map(({ textContent }) => textContent)
  // Before any reaction the two defaults appear without numbers. The empty text is the button that
  // opens the popover, which has just an icon.
  expect(quick()).toEqual(['❤️', '😂', ''])
  const counts = { '🔥': 2, '👏': 5, '😮': 1, '😢': 2 }
  // The id must match the loaded salon, or the store ignores the reactions.
  act(() => useSalonStore.getState().receiveReactions({ salonId: '1', counts }))
  // 🔥 and 😢 tie at 2 and keep their order, and 😮 with 1 falls outside the three places.
  expect(quick()).toEqual(['👏5', '🔥2', '😢2', ''])
  fireEvent.click(screen.getByRole('button', { name: '👏 gönder, şimdiye kadar 5' }))
  fireEvent.click(screen.getByRole('button', { name: '🔥 gönder, şimdiye kadar 2' }))
  // The second click follows at once and is dropped, though it is for another emoji.
  expect(send).toHaveBeenCalledTimes(1)
})

test('the showing’s poll follows every vote, and a vote can be taken back', async () => {
  const poll: MessagePoll = {
    question: 'Sıradaki film?',
    options: [
      { id: 1, text: 'Dram', emoji: null, votes: 1 },
      { id: 2, text: 'Komedi', emoji: null, votes: 0 },
    ],
    allowMultiselect: false,
    expiresAt: null,
    ended: false,
    totalVotes: 1,
    myVotes: [],
  }
  const ask = vi
    .spyOn(cinemaApi, 'poll')
    .mockResolvedValue({ message: { id: '7', channelId: '9', poll } as MessageRecord })
  useSalonStore.getState().load(salonView(), OWNER)
  await openApp(<ShowingPoll salonId="1" channelId="9" pollMessageId="7" />)
  await screen.findByText('Sıradaki film?')
  // Builds a vote event with the new totals of both options, in the shape that the server's
  // answers to a vote have here too.
  const voted = (userId: string, optionIds: number[], dram: number, komedi: number) => ({
    channelId: '9',
    messageId: '7',
    userId,
    optionIds,
    poll: {
      options: [
        { id: 1, votes: dram },
        { id: 2, votes: komedi },
      ],
      totalVotes: dram + komedi,
    },
  })
  // Somebody else's vote arrives through the gateway: 1 and 1 make two votes.
  act(() => handleDispatch('MESSAGE_POLL_VOTE_ADD', voted('11', [2], 1, 1)))
  await screen.findByText('2 oy')

  // The user's own vote is shown from the request's answer, with no gateway event: 2 of 3 votes is
  // 67%.
  const put = vi.spyOn(api, 'put').mockResolvedValue(voted(OWNER, [2], 1, 2))
  fireEvent.click(screen.getByText('Komedi'))
  await screen.findByText('67%')
  expect(put).toHaveBeenCalledWith('/channels/9/polls/7/answers', { optionIds: [2] })
  // Taking the vote back passes an empty list, which becomes a delete request.
  const remove = vi.spyOn(api, 'delete').mockResolvedValue(voted(OWNER, [], 1, 1))
  fireEvent.click(screen.getByRole('button', { name: 'Oyumu geri çek' }))
  await screen.findByText('2 oy')
  expect(remove).toHaveBeenCalledWith('/channels/9/polls/7/answers')

  ask.mockResolvedValue({ message: null })
  act(() => handleDispatch('MESSAGE_DELETE_BULK', { channelId: '9', ids: ['5', '6'] }))
  // The one call is the first load. Neither the votes nor the deletion of other messages asked
  // again.
  expect(ask).toHaveBeenCalledTimes(1)
  // This time the shown poll, 7, is among the deleted messages, so the query runs again and gets
  // `null`.
  act(() => handleDispatch('MESSAGE_DELETE_BULK', { channelId: '9', ids: ['6', '7'] }))
  await waitFor(() => expect(screen.queryByText('Sıradaki film?')).toBeNull())
})
