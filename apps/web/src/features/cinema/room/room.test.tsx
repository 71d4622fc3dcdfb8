import { act, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useContext } from 'react'
import { beforeAll, expect, test, vi } from 'vitest'
import { readyOf, userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import type { ChatViewProps } from '../../chat'
import { MediaStampContext } from '../../chat/view/chatActions'
import { cinemaApi } from '../api'
import { playback, salonView } from '../fixtures'
import { useSalonStore } from '../salonStore'
import { SalonRoom } from './SalonRoom'

const drawn = { chat: 0, seats: 0 }
vi.mock('../../chat', async (original) => ({
  ...(await original<typeof import('../../chat')>()),
  ChatView: ({ channel }: ChatViewProps) => {
    const stamp = useContext(MediaStampContext)
    drawn.chat += 1
    return (
      <section aria-label={channel.name}>
        {stamp?.tool}
        {stamp?.notice}
      </section>
    )
  },
}))
vi.mock('../seats/SalonSeats', () => ({
  SalonSeats: () => {
    drawn.seats += 1
    return null
  },
}))
vi.mock('../cinemaConfig', () => ({ loadCinemaConfig: async () => ({ youtube: 'fake', playerUrl: '' }) }))

beforeAll(async () => {
  // The chat stands beside the film from this width on.
  window.innerWidth = 1440
  await ensureNamespaces(['cinema'])
})

test('the film goes on without drawing the chat and the seats again, also while a message is to carry its time', async () => {
  const conversation = { id: '9', type: 'DM', recipients: [userOf('11')] }
  const view = salonView({ serverNow: Date.now(), playback: playback({ refServerTs: Date.now() }) })
  vi.spyOn(cinemaApi, 'get').mockResolvedValue(view)
  vi.spyOn(cinemaApi, 'ready').mockResolvedValue(undefined)
  vi.spyOn(cinemaApi, 'notes').mockResolvedValue({ notes: [] })
  act(() => {
    useGatewayStore.getState().apply('READY', readyOf({ user: userOf('10'), privateChannels: [conversation] as never }))
    useSalonStore.getState().load(view, '10')
  })
  await openApp(<SalonRoom salonId="1" onView={() => {}} />)
  await userEvent.click(await screen.findByRole('button', { name: 'Mesaja filmin bu anını ekle' }))
  const notice = await screen.findByText(/anına not olur/)
  const [before, text] = [{ ...drawn }, notice.textContent]
  await vi.waitFor(() => expect(notice.textContent).not.toBe(text), { timeout: 3000 })
  expect(drawn).toEqual(before)
})
