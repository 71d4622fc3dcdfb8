import type { SalonView } from '@kelva/contract/cinema'
import { act, cleanup, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useContext } from 'react'
import { beforeAll, expect, test, vi } from 'vitest'
import { handleDispatch } from '../../../core/gateway/gateway'
import { partialEvent, readyOf, userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import type { ChatViewProps } from '../../chat'
import { MediaStampContext } from '../../chat/view/chatActions'
import { cinemaApi } from '../api'
import { playback, salonView } from '../fixtures'
import { salonOf, useSalonStore } from '../salonStore'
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
  // From this width on, the chat is beside the film.
  window.innerWidth = 1440
  await ensureNamespaces(['cinema'])
})

/** The room as the given person sees it. */
async function openRoom(me: string, fields: Partial<SalonView> = {}) {
  const conversation = { id: '9', type: 'DM', recipients: [userOf('11')] }
  const view = salonView({ serverNow: Date.now(), playback: playback({ refServerTs: Date.now() }), ...fields })
  vi.spyOn(cinemaApi, 'get').mockResolvedValue(view)
  vi.spyOn(cinemaApi, 'ready').mockResolvedValue(undefined)
  vi.spyOn(cinemaApi, 'notes').mockResolvedValue({ notes: [] })
  const ready = readyOf({ user: userOf(me), privateChannels: [conversation] as never })
  act(() => {
    useGatewayStore.getState().apply('READY', ready)
    useSalonStore.getState().load(view, me)
  })
  await openApp(<SalonRoom salonId="1" onView={() => {}} onLeave={() => {}} />)
  return view
}

test('the film goes on without rendering the chat and the seats again, also while a message is to carry its time', async () => {
  await openRoom('10')
  await userEvent.click(await screen.findByRole('button', { name: 'Mesaja filmin bu anını ekle' }))
  const notice = await screen.findByText(/anına not olur/)
  const nextSecond = () => {
    const text = notice.textContent
    return vi.waitFor(() => expect(notice.textContent).not.toBe(text), { timeout: 3000 })
  }
  // During the first second the page may still be changing.
  await nextSecond()
  const before = { ...drawn }
  await nextSecond()
  expect(drawn).toEqual(before)
})

test('a break that a notice offers says why it cannot begin', async () => {
  await openRoom('10')
  vi.spyOn(cinemaApi, 'intermission').mockRejectedValue(new ApiError(409, 'CONFLICT', 'Film başlamadı.'))
  const notice = { type: 'CINEMA', extra: { salonId: '1', kind: 'intermission_suggest' } }
  act(() => handleDispatch(...partialEvent('NOTIFICATION_CREATE', notice)))
  const toast = (await screen.findByText('Ara verelim mi?')).closest<HTMLElement>('[role="status"]')!
  await userEvent.click(within(toast).getByRole('button', { name: 'Ara ver' }))
  expect(await screen.findByText('Film başlamadı.')).toBeTruthy()
})

test('the notice of a command that did not arrive disappears with the next one that does', async () => {
  const view = await openRoom('10')
  act(() => useSalonStore.getState().refuse('unanswered'))
  const notice = await screen.findByText(/^Komutun ulaşmadı/)
  act(() => handleDispatch('CINEMA_STATE', { ...view.playback, seq: view.playback.seq + 1 }))
  await vi.waitFor(() => expect(notice.isConnected).toBe(false))
})

test('the owner learns who lacks the film and may share the screen instead; the others learn that this happened', async () => {
  const view = await openRoom('10', { sourceType: 'local_file' })
  const notice = {
    type: 'CINEMA',
    actor: userOf('11', { displayName: 'Murat' }),
    extra: { salonId: '1', kind: 'no_copy' },
  }
  act(() => handleDispatch(...partialEvent('NOTIFICATION_CREATE', notice)))
  const toast = await screen.findByText("Murat'ta bu dosya yok")
  await userEvent.click(within(toast.closest('[role="status"]')!).getByRole('button', { name: /ekran/i }))
  await screen.findByRole('dialog', { name: 'Ekran yayınına geçilsin mi?' })
  expect(useSalonStore.getState().noCopy).toEqual(['11'])
  cleanup()

  await openRoom('11', { sourceType: 'local_file' })
  for (let times = 0; times < 2; times++) {
    act(() => handleDispatch('CINEMA_SALON', { salon: { ...salonOf(view), sourceType: 'screen' } }))
  }
  expect(await screen.findAllByText('Kişi 10 ekran yayınına geçti')).toHaveLength(1)
})
