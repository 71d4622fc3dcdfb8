import type { Recording } from '@kelva/contract/recordings'
import type { LiveRecording, User } from '@kelva/contract/records'
import { ToastProvider } from '@kelva/ui'
import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { handleDispatch } from '../../../core/gateway/gateway'
import { partialEvent, readyOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { acknowledgeRecording, patchVoiceSession, resetVoiceSession } from '../../../core/voice/session'
import { formatRecordingDate, formatRecordingDateTime, formatRecordingDuration, formatRecordingSize } from './format'
import { RecordingsModal } from './RecordingsModal'
import { RecordingToasts } from './RecordingToasts'

beforeAll(() => ensureNamespaces(['recordings']))
beforeEach(() => {
  queryClient.clear()
  act(() => {
    resetVoiceSession()
    useGatewayStore.setState({ me: { id: '1' } as User, recordings: {} })
  })
})

test.each([
  [null, '0:00'],
  [59_400, '0:59'],
  [59_500, '1:00'],
  [3_599_000, '59:59'],
  [3_600_000, '1:00:00'],
])('%s ms are shown as %s', (ms, text) => expect(formatRecordingDuration(ms)).toBe(text))

test.each([
  [999, 'en', '999 B'],
  [1500, 'en', '2 KB'],
  [1_200_000, 'en', '1.2 MB'],
  [1_200_000, 'tr', '1,2 MB'],
  [5e12, 'en', '5,000 GB'],
] as const)('%s bytes read in %s as %s', (bytes, locale, text) => expect(formatRecordingSize(bytes, locale)).toBe(text))

test('a day is written out, a moment is short and with 24 hours', () => {
  const evening = '2027-01-05T18:05:00Z'
  expect(formatRecordingDate(evening, 'en')).toBe('January 5, 2027')
  expect(formatRecordingDateTime(evening, 'en')).toBe('Jan 5, 2027, 21:05')
})

test('people in a room are told about a recording, except those who have just accepted it', () => {
  const record = (channelId: string, recording: Partial<LiveRecording> | null) =>
    act(() => handleDispatch(...partialEvent('VOICE_RECORDING_UPDATE', { communityId: '10', channelId, recording })))
  const enter = (channelId: string) => act(() => patchVoiceSession({ channelId, status: 'connected' }))
  const said = () => screen.queryAllByRole('status').map(({ textContent }) => textContent)
  render(
    <ToastProvider>
      <RecordingToasts />
    </ToastProvider>,
  )
  acknowledgeRecording('70')
  record('5', { id: '70', startedBy: { id: '2', name: 'Ece' } })
  record('6', { id: '71', startedBy: null })
  enter('5')
  expect(said()).toEqual([])
  record('5', null)
  expect(said()).toEqual(['Kayıt durdu'])
  record('5', { id: '72', startedBy: { id: '2', name: 'Ece' } })
  expect(said()).toEqual([expect.stringMatching(/^Kayıt başladıEce bu odayı kaydediyor.*Odadan ayrıl$/)])
  // A moderator moved the user, who could not be asked.
  enter('6')
  expect(said()).toEqual([expect.stringContaining('Bilinmeyen kullanıcı bu odayı kaydediyor')])
  record('6', { id: '73', startedBy: { id: '1', name: 'Can' } })
  expect(said()).toEqual([expect.stringContaining('Odadaki herkes kaydı görüyor.')])
  record('6', null)
  expect(said()).toEqual([expect.stringContaining('Dosya hazırlanınca bildirim alacaksın.')])
})

test('the list follows the community, survives a failed refresh and explains a refused deletion', async () => {
  const recording = (id: string, more: Partial<Recording>): Recording => ({
    id,
    channelId: '5',
    channelName: `Oda ${id}`,
    mode: 'audio',
    status: 'ready',
    startedAt: '2027-01-05T18:05:00Z',
    startedBy: null,
    durationMs: 61_000,
    size: null,
    expiresAt: null,
    stopReason: 'empty',
    canStop: false,
    canDelete: false,
    mimeType: 'audio/ogg',
    ...more,
  })
  let recordings = [recording('1', { status: 'recording', canStop: true })]
  const get = vi.spyOn(api, 'get').mockImplementation(async () => ({ recordings, next: null }) as never)
  render(
    <QueryClientProvider client={queryClient}>
      <ToastProvider>
        <RecordingsModal communityId="10" onClose={() => {}} />
      </ToastProvider>
    </QueryClientProvider>,
  )
  const first = await screen.findByRole('listitem')
  expect(first.textContent).not.toContain('1:01')

  recordings = [recording('1', { canDelete: true }), recording('2', { expiresAt: '2027-02-04T18:05:00Z' })]
  handleDispatch('VOICE_RECORDING_UPDATE', { communityId: '11', channelId: '9', recording: null })
  expect(get).toHaveBeenCalledTimes(1)
  handleDispatch(...partialEvent('NOTIFICATION_CREATE', { id: '90', type: 'RECORDING_READY', community: { id: '10' } }))
  await waitFor(() => expect(screen.getAllByRole('listitem')).toHaveLength(2))
  const [stopped, expiring] = screen.getAllByRole('listitem')
  expect(stopped?.textContent).toContain('Oda boşalınca durdu')
  expect(expiring?.textContent).toContain('4 Şubat 2027 tarihinde silinecek')

  get.mockRejectedValueOnce(new ApiError(403, 'FORBIDDEN', 'Hayır'))
  handleDispatch('READY', readyOf())
  await waitFor(() => expect(get).toHaveBeenCalledTimes(3))
  vi.spyOn(api, 'delete').mockRejectedValue(new ApiError(503, 'X', '', { reason: 'storage_unavailable' }))
  await userEvent.click(within(stopped!).getByRole('button', { name: 'Sil' }))
  await userEvent.click(await screen.findByRole('button', { name: 'Kaydı sil' }))
  expect((await screen.findByRole('alert')).textContent).toBe('Kayıt şu an silinemedi. Biraz sonra tekrar dene.')
})
