import type { DetectedGame } from '@kelva/shared/desktopBridge'
import './desktop/testHost'
import type { VoiceState } from '@kelva/contract/records'
import type { VoiceGrants } from '@kelva/contract/voice'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession, useSessionStore } from '../core/account/session'
import { loadFeatureService } from '../core/frame/featureServices'
import { gateway, handleDispatch } from '../core/gateway/gateway'
import { setAppBadge, showSystemNotification } from '../core/notifications/systemNotifications'
import {
  channelOf,
  communityOf,
  conversationOf,
  ME,
  partialEvent,
  readyOf,
  settingsOf,
  userOf,
} from '../core/realtime/fixtures'
import { useGatewayStore } from '../core/realtime/store'
import { api } from '../core/server/api'
import { useVoiceSelfStore } from '../core/voice/self'
import { useVoiceSessionStore } from '../core/voice/session'
import { shortcutBindings } from './desktop/shortcuts'
import { installDesktop } from './desktopAdapter'

const voice = vi.hoisted(() => ({ holdPushToTalk: vi.fn(), leaveVoice: vi.fn(async () => {}) }))
vi.mock('../core/frame/featureServices', async (original) => {
  const actual = await original<typeof import('../core/frame/featureServices')>()
  return {
    loadFeatureService: (name: Parameters<typeof actual.loadFeatureService>[0]) =>
      name === 'voice' ? Promise.resolve(voice) : actual.loadFeatureService(name),
  }
})

const router = {
  state: { location: { pathname: '/' }, navigation: { state: 'idle' } },
  navigate: vi.fn(),
  subscribe: () => () => {},
}
const SATRANC: DetectedGame = { name: 'Satranç', process: 'satranc.exe', startedAt: 5 }
const CONVERSATION = conversationOf('70', [userOf('2')])
const COMMUNITY = communityOf('10', {
  name: 'Kuzey',
  channels: [channelOf('10', '11', { type: 'VOICE', name: 'Oda' })],
})

/** The page's calls to one member of its host since the last call of this function. */
function told(member: string): unknown[][] {
  const { calls } = hostStandIn
  const found = calls.filter(([name]) => name === member).map(([, ...values]) => values)
  hostStandIn.calls = calls.filter(([name]) => name !== member)
  return found
}
const presences = () => vi.mocked(gateway.send).mock.calls.map(([, data]) => data)

beforeAll(async () => {
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  // Loaded on demand by the adapter, and here beforehand: a busy machine may need longer than a test waits.
  await loadFeatureService('messages')
  // One clock for all tests: what the adapter starts once continues from test to test.
  vi.useFakeTimers()
})
afterAll(() => void vi.useRealTimers())

beforeEach(async () => {
  vi.spyOn(gateway, 'send').mockReturnValue(undefined)
  installDesktop(router as never)
  applySession({ accessToken: 'token', user: ME })
  handleDispatch('READY', readyOf({ privateChannels: [CONVERSATION], communities: [COMMUNITY] }))
  useGatewayStore.setState({ connection: 'connected' })
  await vi.advanceTimersByTimeAsync(100)
  hostStandIn.calls = []
  vi.mocked(gateway.send).mockClear()
  return () => {
    hostStandIn.emit('activity.onGame', null)
    useVoiceSessionStore.setState({ status: 'idle', channelId: null, communityId: null, sharing: false })
    useSessionStore.getState().clear(false)
  }
})

test('a link that starts the application is opened after the redirects of the start', async () => {
  hostStandIn.emit('deepLinks.onOpen', '//evil.example')
  hostStandIn.emit('deepLinks.onOpen', '/invite/ab12')
  await vi.advanceTimersByTimeAsync(10)
  expect(router.navigate).not.toHaveBeenCalled()
  router.state.location.pathname = '/home'
  useSessionStore.setState({})
  await vi.advanceTimersByTimeAsync(10)
  hostStandIn.emit('deepLinks.onOpen', '/c/1')
  expect(router.navigate.mock.calls).toEqual([['/invite/ab12'], ['/c/1']])
})

test('the unread count is shown in the window title and on the taskbar', () => {
  setAppBadge(120)
  expect(document.title).toBe('(99+) KELVA')
  setAppBadge(0)
  expect([document.title, hostStandIn.calls]).toEqual([
    'KELVA',
    // There is no canvas here to paint the count on.
    [
      ['notifications.setBadge', 120, null],
      ['notifications.setBadge', 0, null],
    ],
  ])
})

test('a mute set in the tray silences this computer until its time is over', async () => {
  const notify = () => showSystemNotification({ title: 'Selam' })
  hostStandIn.emit('tray.onAction', { type: 'muteNotifications', minutes: 15 })
  notify()
  expect([told('notifications.show'), told('notifications.flash')]).toEqual([[], []])
  expect(told('tray.setState')).toMatchObject([[{ notificationsMutedUntil: Date.now() + 900_000 }]])

  await vi.advanceTimersByTimeAsync(900_000 + 30_000)
  expect(told('tray.setState')).toMatchObject([[{ notificationsMutedUntil: null }]])
  expect(localStorage.getItem('kelva.desktop.notificationsMutedUntil')).toBeNull()
  notify()
  expect([told('notifications.show').length, told('notifications.flash').length]).toEqual([1, 1])
})

test('what is typed into a notification becomes a message of its conversation, once', async () => {
  const post = vi.spyOn(api, 'post').mockReturnValue(new Promise(() => {}))
  const onClick = vi.fn()
  showSystemNotification({ title: 'Ece', tag: '70', onClick })
  showSystemNotification({ title: 'Etkinlik', tag: 'event:70' })
  const [message, reminder] = told('notifications.show').flat() as { id: string; replyTo?: string }[]
  expect([message?.replyTo, reminder?.replyTo]).toEqual(['70', undefined])

  hostStandIn.emit('notifications.onReply', { id: reminder?.id, text: 'Geliyorum' })
  hostStandIn.emit('notifications.onReply', { id: message?.id, text: 'Merhaba' })
  hostStandIn.emit('notifications.onReply', { id: message?.id, text: 'Merhaba' })
  await vi.waitFor(() => expect(post).toHaveBeenCalled())
  const draft = expect.objectContaining({ content: 'Merhaba' })
  expect(post).toHaveBeenCalledExactlyOnceWith('/channels/70/messages', draft, expect.anything())

  hostStandIn.emit('notifications.onClick', message?.id)
  expect(onClick).toHaveBeenCalledOnce()
})

test('nobody answers in the name of the next account', async () => {
  const post = vi.spyOn(api, 'post')
  showSystemNotification({ title: 'Ece', tag: '70' })
  const [message] = told('notifications.show').flat() as { id: string }[]
  useSessionStore.getState().clear(false)
  applySession({ accessToken: 'token', user: userOf('9') })
  hostStandIn.emit('notifications.onReply', { id: message?.id, text: 'Merhaba' })
  await vi.dynamicImportSettled()
  expect(post).not.toHaveBeenCalled()
})

test('others see the game that is being played, while the user allows it', () => {
  const showing = (showActivity: boolean) => {
    const settings = settingsOf()
    handleDispatch('USER_SETTINGS_UPDATE', { ...settings, privacy: { ...settings.privacy, showActivity } })
  }
  hostStandIn.emit('activity.onGame', { ...SATRANC, name: 'S'.repeat(200) })
  hostStandIn.emit('activity.onGame', SATRANC)
  hostStandIn.emit('activity.onGame', SATRANC)
  useVoiceSessionStore.setState({ sharing: true })
  showing(false)
  showing(true)
  hostStandIn.emit('activity.onIdle', true)
  handleDispatch(...partialEvent('RESUMED'))
  hostStandIn.emit('activity.onIdle', false)
  const streaming = { type: 'streaming', name: 'Satranç', startedAt: 5 }
  expect(presences()).toEqual([
    { idle: false, activities: [{ type: 'playing', name: 'S'.repeat(128), startedAt: 5 }] },
    { idle: false, activities: [{ type: 'playing', name: 'Satranç', startedAt: 5 }] },
    { idle: false, activities: [streaming] },
    { idle: false, activities: [] },
    { idle: false, activities: [streaming] },
    { idle: true, activities: [streaming] },
    // A new connection has to get it again.
    { idle: true, activities: [streaming] },
    { idle: false, activities: [streaming] },
  ])
})

test('the host holds the shortcuts of the account, and after a sign-out only its own', () => {
  const keybinds = [
    { action: 'toggleMute', keys: [], global: false },
    { action: 'toggleMute', keys: ['F9'], global: false },
    { action: 'pushToTalk', keys: ['V'], global: true },
  ]
  handleDispatch('USER_SETTINGS_UPDATE', settingsOf({ keybinds }))
  handleDispatch('USER_SETTINGS_UPDATE', settingsOf({ keybinds, hour24: false }))
  const overlay = ['Ctrl', 'Shift', 'O']
  const none = { pushToTalk: null, toggleMute: null, toggleDeafen: null, toggleOverlay: overlay }
  expect(told('shortcuts.register')).toEqual([[{ ...none, toggleMute: ['F9'] }]])
  useVoiceSessionStore.setState({ grants: { voiceActivity: false } as VoiceGrants })
  expect(told('shortcuts.register')).toEqual([[{ ...none, toggleMute: ['F9'], pushToTalk: ['V'] }]])
  useVoiceSessionStore.setState({ grants: null })
  expect(told('shortcuts.register')).toEqual([[{ ...none, toggleMute: ['F9'] }]])
  useSessionStore.getState().clear(false)
  expect(told('shortcuts.register')).toEqual([[none]])

  const voice = { ...settingsOf().voice, mode: 'push-to-talk' as const }
  expect(shortcutBindings(settingsOf({ keybinds, voice }), false)).toMatchObject({
    pushToTalk: ['V'],
    toggleOverlay: null,
  })
})

test('a key that is being typed does not open the microphone; a release always closes it', async () => {
  const keybinds = [{ action: 'pushToTalk', keys: ['V'], global: true }]
  handleDispatch('USER_SETTINGS_UPDATE', settingsOf({ keybinds }))
  useVoiceSessionStore.setState({ status: 'connected' })
  const field = document.body.appendChild(document.createElement('textarea'))
  const press = (active: boolean) => hostStandIn.emit('shortcuts.onEvent', { type: 'pushToTalk', active })
  vi.spyOn(document, 'hasFocus').mockReturnValue(true)
  field.focus()
  press(true)
  press(false)
  field.blur()
  press(true)
  field.focus()
  press(false)
  // In another application the page's field takes no keys.
  vi.mocked(document.hasFocus).mockReturnValue(false)
  press(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(voice.holdPushToTalk.mock.calls).toEqual([[true], [false], [true]])
  field.remove()
})

const voiceStateOf = (userId: string, fields: Partial<VoiceState> = {}): VoiceState => ({
  userId,
  channelId: '11',
  communityId: '10',
  selfMute: false,
  serverMute: false,
  selfDeaf: false,
  serverDeaf: false,
  selfVideo: false,
  selfStream: false,
  joinedAt: '2026-01-01T10:00:00Z',
  ...fields,
})

test('the voice panel gets one message for a burst of events, and none for what it does not show', async () => {
  useVoiceSessionStore.setState({ status: 'connected', channelId: '11', communityId: '10', isCall: false })
  useGatewayStore.setState((state) => ({
    users: { ...state.users, 2: userOf('2', { displayName: 'Ece Yıldız', avatarUrl: '/files/2.png' }) },
  }))
  for (const state of [
    voiceStateOf('2', { joinedAt: '2026-01-01T09:00:00Z' }),
    voiceStateOf('1', { selfMute: true }),
    voiceStateOf('2', { joinedAt: '2026-01-01T09:00:00Z', serverMute: true, selfStream: true }),
  ]) {
    handleDispatch('VOICE_STATE_UPDATE', state)
  }
  await vi.advanceTimersByTimeAsync(80)
  const people = [
    {
      id: '2',
      name: 'Ece Yıldız',
      initials: 'EY',
      avatar: `${location.origin}/files/2.png`,
      muted: true,
      streaming: true,
      self: false,
    },
    // The own microphone counts as it is here, not as the server last heard of it.
    { id: '1', avatar: null, muted: false, self: true },
  ]
  expect(told('overlay.setState')).toMatchObject([[{ channel: 'Oda', place: 'Kuzey', muted: false, people }]])

  useGatewayStore.setState((state) => ({ users: { ...state.users, 8: userOf('8') } }))
  await vi.advanceTimersByTimeAsync(80)
  expect(told('overlay.setState')).toEqual([])

  hostStandIn.emit('overlay.onAction', { type: 'toggleDeafen' })
  hostStandIn.emit('overlay.onAction', { type: 'leave' })
  useVoiceSessionStore.setState({ status: 'idle' })
  await vi.advanceTimersByTimeAsync(80)
  expect(told('overlay.setState')).toEqual([[null]])
  expect(voice.leaveVoice).toHaveBeenCalledOnce()
  useVoiceSelfStore.getState().toggleDeafen()
})

test.each([
  ['1e400', false],
  ['yarın', false],
  ['1', false],
  ['-1', true],
])('a stored mute of %s', async (stored, isMuted) => {
  localStorage.setItem('kelva.desktop.notificationsMutedUntil', stored)
  vi.resetModules() // Last, since modules imported from here on are new copies, apart from those of the tests above.
  expect((await import('./desktop/notificationMute')).notificationsMuted()).toBe(isMuted)
})
