import type { SalonView } from '@kelva/contract/cinema'
import { act, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { ApiError } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { cinemaApi } from '../api'
import { useLocalFileStore } from '../files/localFileStore'
import { playback, salonMember, salonView } from '../fixtures'
import { useSalonStore } from '../salonStore'
import { OwnerFilePanel } from './OwnerFilePanel'
import { SameFilePanel } from './SameFilePanel'
import { SubtitlePicker } from './SubtitlePicker'
import { SwitchToScreenDialog } from './SwitchToScreenDialog'

const OWNER = '10'
const GUEST = '11'

beforeAll(() => ensureNamespaces(['cinema']))

const load = (fields: Partial<SalonView>, userId: string) =>
  useSalonStore.getState().load(salonView({ sourceType: 'local_file', ...fields }), userId)

test('the same file can be picked again after a failure', async () => {
  const pickFile = vi.fn(async () => {})
  useLocalFileStore.setState({ pickFile })
  load({ title: 'Son Vapur', ownerFingerprint: { durationMs: 61_000, sizeBytes: 1, sampleHash: '' } }, GUEST)
  await openApp(<SameFilePanel salonId="1" />)
  screen.getByText('Kişi 10 "Son Vapur" filmini seçti (0:01:01).')
  const input = screen.getByLabelText<HTMLInputElement>('Film dosyasını seç')
  const film = new File(['film'], 'film.mp4', { type: 'video/mp4' })
  await userEvent.upload(input, film)
  await userEvent.upload(input, film)
  expect(pickFile.mock.calls).toEqual([
    ['1', film],
    ['1', film],
  ])
  act(() =>
    useLocalFileStore.setState({ salonId: '1', file: { kind: 'error', name: 'film.mp4', error: 'unreadable' } }),
  )
  screen.getByText('Dosya okunamadı. Başka bir dosya dene.')
})

test('the owner is told once in two minutes that somebody lacks the film, whatever the server answers', async () => {
  const tell = vi.spyOn(cinemaApi, 'noCopy').mockRejectedValueOnce(new ApiError(500, 'INTERNAL', 'Sunucu yorgun.'))
  load({}, GUEST)
  await openApp(<SameFilePanel salonId="1" />)
  await userEvent.click(screen.getByRole('button', { name: 'Bu dosya bende yok' }))
  await screen.findByText('Sunucu yorgun.')
  tell.mockRejectedValueOnce(new ApiError(429, 'RATE_LIMITED', 'Yavaş.'))
  await userEvent.click(screen.getByRole('button', { name: 'Bu dosya bende yok' }))
  const told = await screen.findByRole<HTMLButtonElement>('button', { name: 'Haber verildi' })
  expect(told.disabled).toBe(true)
})

test('subtitles that were given a language keep it when others are picked', async () => {
  const report = vi.spyOn(cinemaApi, 'ready').mockResolvedValue(undefined)
  load({}, OWNER)
  await openApp(<SubtitlePicker salonId="1" showOffset />)
  const input = screen.getByLabelText('Altyazı ekle (.srt, .vtt)')
  const subtitles = (name: string) => new File(['1\n00:00:01,000 --> 00:00:02,000\nMerhaba'], name)
  await userEvent.upload(input, new File(['?'], 'boş.srt'))
  await screen.findByText('Bu altyazı dosyası okunamadı.')
  await userEvent.upload(input, subtitles('a.srt'))
  await userEvent.click(await screen.findByRole('radio', { name: 'İngilizce' }))
  await userEvent.upload(input, subtitles('b.srt'))
  await screen.findByText('b.srt')
  await vi.waitFor(() => expect(report.mock.calls.map(([, { subtitleLabel }]) => subtitleLabel)).toEqual(['tr', 'en']))

  await userEvent.click(screen.getByRole('button', { name: 'Daha geç' }))
  screen.getByText('+0,5 sn')
  await userEvent.click(screen.getByRole('button', { name: 'Sıfırla' }))
  screen.getByText('0,0 sn')
})

/** Shows the dialog as the room does. */
const Room = () => useSalonStore(({ salon }) => salon?.sourceType === 'local_file') && <SwitchToScreenDialog />

test('the screen replaces the files; the notice outlives the dialog, which its answer closes', async () => {
  load({ members: [salonMember(OWNER), salonMember(GUEST, { readyState: 'waiting' })] }, OWNER)
  act(() => useSalonStore.getState().markNoCopy(GUEST))
  await openApp(
    <>
      <OwnerFilePanel />
      <Room />
    </>,
  )
  screen.getByText('Kişi 11 bu dosyanın kendisinde olmadığını söyledi.')
  vi.spyOn(cinemaApi, 'toScreen').mockResolvedValue(
    salonView({ sourceType: 'screen', playback: playback({ seq: 2, status: 'lobby' }) }),
  )
  await userEvent.click(screen.getByRole('button', { name: 'Onun yerine ekranımı yayınla' }))
  await userEvent.click(screen.getByRole('button', { name: 'Ekran yayınına geç' }))
  await screen.findByText('Salon ekran yayınına geçti')
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(useSalonStore.getState()).toMatchObject({ noCopy: [], switchAsk: false, playback: { seq: 2 } })
})

test('an answer for a salon that has been left changes nothing in the next one', async () => {
  load({}, OWNER)
  await openApp(<SwitchToScreenDialog />)
  act(() => useSalonStore.getState().askSwitch(true))
  const next = salonView({ id: '2', playback: playback({ salonId: '2' }) })
  vi.spyOn(cinemaApi, 'toScreen').mockImplementation(async () => {
    useSalonStore.getState().load(next, OWNER)
    return salonView({ sourceType: 'screen' })
  })
  await userEvent.click(screen.getByRole('button', { name: 'Ekran yayınına geç' }))
  await screen.findByText('Salon ekran yayınına geçti')
  expect(useSalonStore.getState()).toMatchObject({
    salon: { id: '2', sourceType: 'youtube' },
    playback: { salonId: '2' },
  })
})
