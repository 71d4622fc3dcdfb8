import type { Channel, DmChannel, PrivateCall, User, UserPresence } from '@kelva/contract/records'
import type { VoiceGrants } from '@kelva/contract/voice'
import { ToastProvider } from '@kelva/ui'
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { useSessionStore } from '../../../core/account/session'
import { soundCues } from '../../../core/notifications/sounds'
import { channelMapOf, settingsOf } from '../../../core/realtime/fixtures'
import { INITIAL_GATEWAY_STATE, useGatewayStore } from '../../../core/realtime/store'
import { ApiError, api } from '../../../core/server/api'
import { ensureNamespaces, setLanguage } from '../../../core/texts/i18n'
import { hearCallsHere } from '../../../core/voice/callTarget'
import { emitVoiceNotice, type VoiceNotice } from '../../../core/voice/notices'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { patchVoiceSession, resetVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { joinVoice, retryVoice } from '../runtime'
import { VoiceHost } from './VoiceHost'

vi.mock(import('../runtime'), async (original) => ({
  ...(await original()),
  installVoiceRuntime: () => () => {},
  joinVoice: vi.fn(async () => {}),
  retryVoice: vi.fn(async () => {}),
}))

const ece = { id: '2', displayName: 'Ece' } as User
const call = (more: Partial<PrivateCall> = {}): PrivateCall => ({
  id: '90',
  channelId: '20',
  startedBy: '2',
  ringing: ['1'],
  voiceStates: [],
  ...more,
})
const calls = (...ongoing: PrivateCall[]) =>
  act(() => useGatewayStore.setState({ calls: Object.fromEntries(ongoing.map((one) => [one.channelId, one])) }))

function openPage() {
  const routes = [
    { path: '/login', element: null },
    { path: '*', element: <VoiceHost /> },
  ]
  const router = createMemoryRouter(routes, { initialEntries: ['/home'] })
  render(
    <ToastProvider>
      <RouterProvider router={router} />
    </ToastProvider>,
  )
  return router
}

const card = () => screen.queryByRole('region', { name: 'Gelen arama' })
const toasts = () => [...document.querySelectorAll('.qv-toast')]

beforeAll(() => ensureNamespaces(['voice', 'common']))
beforeEach(() => {
  resetVoiceSession()
  useVoiceSelfStore.setState({ micOff: false })
  useGatewayStore.setState({
    ...INITIAL_GATEWAY_STATE,
    me: { id: '1' } as User,
    users: { 2: ece },
    channels: channelMapOf([{ id: '5', name: 'Mola' } as Channel]),
    privateChannels: { 20: { id: '20', type: 'DM', recipients: [ece] } as unknown as DmChannel },
  })
  vi.mocked(joinVoice).mockClear()
})
afterEach(async () => {
  vi.useRealTimers()
  await act(() => setLanguage('tr'))
})

test.each<[VoiceNotice, string, string]>([
  [{ kind: 'disconnected', reason: 'replaced' }, 'info', 'Başka bir cihazdan sese bağlandın; bu bağlantı kapatıldı.'],
  [{ kind: 'disconnected', reason: 'sunspots' }, 'warning', 'Ses bağlantın sona erdi.'],
  [{ kind: 'moved', channelId: '5', by: '<b>Can</b>' }, 'info', '<b>Can</b> seni Mola kanalına taşıdı.'],
  [{ kind: 'moved', channelId: '99' }, 'info', ' seni  kanalına taşıdı.'],
  [{ kind: 'no-permission', reason: 'stream' }, 'warning', 'Bu kanalda ekran paylaşma iznin yok.'],
  [
    { kind: 'join-error', channelId: '20', error: new ApiError(404, 'UNKNOWN_CALL', 'Yok') },
    'info',
    'Arama sona erdi.',
  ],
  [{ kind: 'join-error', error: new ApiError(403, 'X', 'Giremezsin') }, 'error', 'Sese katılamadınGiremezsin'],
])('%j is shown as %s', (notice, tone, text) => {
  openPage()
  act(() => emitVoiceNotice(notice))
  expect(toasts().map(({ className, textContent }) => [className, textContent])).toEqual([
    [`qv-toast qv-toast--${tone}`, text],
  ])
})

test('notices wait for the page, have its language, offer another try and disappear when voice works', async () => {
  await act(async () => {
    await setLanguage('en')
    await ensureNamespaces(['voice', 'common'])
  })
  emitVoiceNotice({ kind: 'join-error', error: new ApiError(500, 'INTERNAL', 'Sunucu hatası') })
  emitVoiceNotice({ kind: 'unreachable', channelId: '5' })
  openPage()
  expect(toasts().map(({ textContent }) => textContent)).toEqual([
    expect.stringMatching(/^Couldn't join voice(?!.*Sunucu)/),
    expect.stringContaining("Can't reach the voice server"),
  ])
  act(() => patchVoiceSession({ status: 'connected', channelId: '4', connectionId: 'c1' }))
  expect(toasts()).toEqual([])
  // A user whom another room has refused is back in the old one at once, and sees the reason until they join another.
  act(() => patchVoiceSession({ status: 'joining', channelId: '5' }))
  act(() => {
    patchVoiceSession({ status: 'connected', channelId: '4' })
    emitVoiceNotice({ kind: 'join-error', channelId: '5', error: new ApiError(403, 'ROOM_FULL', '') })
  })
  expect(toasts()).toHaveLength(1)
  act(() => patchVoiceSession({ channelId: '4', connectionId: 'c2' }))
  expect(toasts()).toEqual([])
  act(() => emitVoiceNotice({ kind: 'unreachable', channelId: '5' }))
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }))
  expect(retryVoice).toHaveBeenCalledTimes(1)
})

test('where people talk by key only, a user without one learns once why nobody hears them', () => {
  openPage()
  const grants = { canSpeak: true, voiceActivity: false } as VoiceGrants
  act(() => useVoiceSelfStore.setState({ micOff: true }))
  act(() => patchVoiceSession({ status: 'connected', channelId: '5', connectionId: 'k1', grants }))
  expect(toasts()).toEqual([])
  const openMicrophone = (micOff = false) => act(() => useVoiceSelfStore.setState({ micOff }))
  openMicrophone()
  expect(toasts().map(({ textContent }) => textContent)).toEqual([expect.stringContaining('Ayarları aç')])
  openMicrophone(true)
  openMicrophone()
  expect(toasts()).toEqual([])
  const keybinds = [{ action: 'pushToTalk', keys: ['V'], global: false }]
  act(() => useGatewayStore.setState({ settings: settingsOf({ keybinds }) }))
  act(() => patchVoiceSession({ connectionId: 'k2' }))
  expect(toasts()).toEqual([])
})

test('the sign-in page does not show that the call ended with the session', async () => {
  const router = openPage()
  act(() => emitVoiceNotice({ kind: 'disconnected', reason: 'disconnected' }))
  expect(toasts()).toHaveLength(1)
  useSessionStore.setState({ status: 'anonymous' })
  await act(() => router.navigate('/login'))
  expect(toasts()).toEqual([])
})

test.each([
  ['a room', '5', 'Mola kanalına geçersen', 'Kanala geç'],
  ['a call', '20', 'Ece ile aramaya geçersen', 'Aramaya geç'],
])('people who share their screen are asked before they change to %s', async (_, channelId, where, yes) => {
  const post = vi.spyOn(api, 'post').mockResolvedValue(undefined)
  calls(call({ ringing: [] }))
  openPage()
  act(() => patchVoiceSession({ pendingMove: { channelId } }))
  await screen.findByText(new RegExp(where))
  await userEvent.click(screen.getByRole('button', { name: yes }))
  expect(joinVoice).toHaveBeenCalledExactlyOnceWith(channelId, { force: true })
  expect(post).not.toHaveBeenCalled()
})

test('a call is shown for 50 seconds, and again when it rings again; never in its own room', () => {
  vi.useFakeTimers()
  openPage()
  vi.advanceTimersByTime(3_600_000)
  // Not every screen reader says what comes together with its alert.
  const alert = document.querySelector('p[aria-live="assertive"]')
  calls(call())
  expect(alert?.textContent).toBe('Ece seni arıyor')
  expect(card()?.textContent).toContain('Ece seni arıyor')
  act(() => vi.advanceTimersByTime(45_000))
  expect(card()).not.toBeNull()
  act(() => vi.advanceTimersByTime(10_000))
  expect(card()).toBeNull()
  calls(call({ ringing: [] }))
  calls(call({ video: true }))
  expect(card()?.textContent).toContain('Görüntülü arama')
  act(() => patchVoiceSession({ status: 'connecting', channelId: '20' }))
  expect(card()).toBeNull()
})

test('with "do not disturb" a call is shown without a sound, unless calls may disturb', async () => {
  const startRing = vi.spyOn(soundCues, 'startRing').mockReturnValue()
  const stopRing = vi.spyOn(soundCues, 'stopRing').mockReturnValue()
  const busy = { userId: '1', status: 'dnd', activities: [] } as unknown as UserPresence
  const allow = (dndAllowCalls: boolean) =>
    act(() =>
      useGatewayStore.setState({
        settings: settingsOf({ notifications: { ...settingsOf().notifications, dndAllowCalls } }),
      }),
    )
  useGatewayStore.setState({ presences: { 1: busy } })
  allow(false)
  openPage()
  calls(call())
  expect(card()).not.toBeNull()
  allow(true)
  await waitFor(() => expect(startRing).toHaveBeenCalledTimes(1))
  calls()
  expect(stopRing).toHaveBeenCalled()
})

test('accepting opens the conversation and joins the call; an ended call is only reported', async () => {
  const post = vi.spyOn(api, 'post').mockRejectedValueOnce(new ApiError(404, 'UNKNOWN_CALL', ''))
  const router = openPage()
  calls(call())
  await userEvent.click(screen.getByRole('button', { name: 'Kabul et' }))
  expect(toasts().map(({ textContent }) => textContent)).toEqual(['Arama sona erdi.'])
  expect([router.state.location.pathname, card()]).toEqual(['/home', null])

  post.mockRejectedValueOnce(new ApiError(500, 'INTERNAL', ''))
  calls(call({ id: '91' }))
  await userEvent.click(screen.getByRole('button', { name: 'Kabul et' }))
  expect(router.state.location.pathname).toBe('/messages/20')
  expect(vi.mocked(joinVoice).mock.calls).toEqual([['20']])

  // People who watch a film with the caller stay on its page.
  await act(() => router.navigate('/cinema/7'))
  onTestFinished(hearCallsHere('20'))
  post.mockResolvedValueOnce(undefined)
  calls(call({ id: '92' }))
  await userEvent.click(screen.getByRole('button', { name: 'Kabul et' }))
  expect(vi.mocked(joinVoice)).toHaveBeenCalledTimes(2)
  expect(router.state.location.pathname).toBe('/cinema/7')
})

test.each([
  ['NotAllowedError', 'denied'],
  ['NotFoundError', 'unavailable'],
])('without a microphone (%s) the user joins as a listener', async (name, micIssue) => {
  const getUserMedia = vi.fn().mockRejectedValue(new DOMException('', name))
  vi.stubGlobal('navigator', { ...navigator, mediaDevices: { getUserMedia } })
  openPage()
  act(() => patchVoiceSession({ prejoin: { channelId: '5' } }))
  await userEvent.click(await screen.findByRole('button', { name: 'Devam et' }))
  await waitFor(() => expect(joinVoice).toHaveBeenCalledWith('5', { force: true }))
  expect(useVoiceSessionStore.getState()).toMatchObject({ prejoin: null, micIssue })
  expect([useVoiceSelfStore.getState().micOff, localStorage.getItem('kelva.voice.prejoin')]).toEqual([true, 'denied'])
  vi.unstubAllGlobals()
})

test('an answer to the browser’s question is ignored when nothing waits for it any more', async () => {
  let answer = (_: unknown) => {}
  const getUserMedia = () => new Promise((resolve) => (answer = resolve))
  vi.stubGlobal('navigator', { ...navigator, mediaDevices: { getUserMedia } })
  openPage()
  act(() => patchVoiceSession({ prejoin: { channelId: '5' } }))
  await userEvent.click(await screen.findByRole('button', { name: 'Devam et' }))
  act(() => patchVoiceSession({ prejoin: null }))
  await act(async () => answer({ getTracks: () => [] }))
  expect(joinVoice).not.toHaveBeenCalled()
  vi.unstubAllGlobals()
})
