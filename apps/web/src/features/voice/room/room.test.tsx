import { type PermissionName, permissionMask } from '@kelva/contract/permissions'
import type { Channel, VoiceState } from '@kelva/contract/records'
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { useModalStore } from '../../../core/frame/shellStores'
import { channelOf, communityOf, memberOf, readyOf, roleOf, userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { type ParticipantMedia, resetVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { openApp } from '../../../shell/testApp'
import * as runtime from '../runtime'
import { VoiceRoomView } from './VoiceRoomView'

const ROOM = '50'
const names = { '1': 'Ada', '2': 'Ece', '3': 'Can', '4': 'Efe' }
const sharing: ParticipantMedia = { camera: false, screen: true, screenAudio: false }

const voiceState = (userId: string, fields: Partial<VoiceState> = {}): VoiceState => ({
  userId,
  channelId: ROOM,
  communityId: '10',
  selfMute: false,
  serverMute: false,
  selfDeaf: false,
  serverDeaf: false,
  selfVideo: false,
  selfStream: false,
  joinedAt: `2027-01-01T10:0${userId}:00Z`,
  ...fields,
})

interface World {
  channel?: Partial<Channel>
  rights?: PermissionName[]
  /** The people in the room. */
  inside?: VoiceState[]
  address?: string
}

const Room = () => <VoiceRoomView channel={useGatewayStore((state) => state.channels[ROOM])!} communityId="10" />

/** The page of a room, as Ada sees it. */
async function openRoom({ channel, rights = ['CONNECT'], inside = [], address }: World) {
  const room = channelOf('10', ROOM, { type: 'VOICE', name: 'Lobi', ...channel })
  const users = Object.entries(names).map(([id, displayName]) => userOf(id, { displayName }))
  const community = communityOf('10', {
    roles: [roleOf('10', { isEveryone: true, permissions: String(permissionMask('VIEW_CHANNEL', ...rights)) })],
    channels: [room],
    member: memberOf('10', users[0]!),
    voiceStates: inside,
  })
  act(() => useGatewayStore.getState().apply('READY', readyOf({ users, communities: [community] })))
  return openApp(<Room />, address)
}

const change = (session: Partial<ReturnType<typeof useVoiceSessionStore.getState>>) =>
  act(() => useVoiceSessionStore.setState(session))
const enter = () => change({ status: 'connected', channelId: ROOM, communityId: '10' })

function watchRuntime() {
  const controller = { attachVideo: () => () => {}, setStreamMuted: () => {}, setStreamPrefs: () => {} }
  vi.spyOn(runtime, 'voiceControllerIfLoaded').mockReturnValue(controller as never)
  return vi
    .spyOn(runtime, 'watchStream')
    .mockImplementation((watching) => useVoiceSessionStore.setState({ watching, leftStreams: {} }))
}

beforeAll(() => ensureNamespaces(['voice', 'recordings', 'social', 'community']))
beforeEach(() => act(resetVoiceSession))

// ── Before joining ──────────────────────────────────────────────────────────────────────────────────────────────────

const three = ['2', '3', '4'].map((id) => voiceState(id))

test.each<[string, World, string, boolean]>([
  ['an open room', {}, 'Odada kimse yok. İlk katılan sen ol.', true],
  ['a full room', { channel: { userLimit: 3 }, inside: three }, 'Oda dolu (3 kişilik).', false],
  [
    'whoever moves members finds a place',
    { channel: { userLimit: 3 }, inside: three, rights: ['CONNECT', 'MOVE_MEMBERS'] },
    'Odada 3 kişi var.',
    true,
  ],
  ['a room for others', { rights: [] }, 'Bu kanala bağlanma iznin yok.', false],
])('%s', async (_, world, text, canJoin) => {
  await openRoom(world)
  screen.getByText(text)
  expect((screen.getByRole('button', { name: 'Sese katıl' }) as HTMLButtonElement).disabled).toBe(!canJoin)
})

test('a room whose voice server was unreachable is tried again, whatever was tried before', async () => {
  const join = vi.spyOn(runtime, 'joinVoice').mockResolvedValue()
  await openRoom({})
  change({ available: false, unreachable: '51' })
  await userEvent.click(screen.getByRole('button', { name: 'Tekrar dene' }))
  expect(join.mock.calls).toEqual([[ROOM]])
})

test('a notification of a recording opens it, but only once', async () => {
  const app = await openRoom({ address: '/c/10/50?recording=77' })
  expect(useModalStore.getState().modal).toMatchObject({ kind: 'recordings', channelId: ROOM, recordingId: '77' })
  expect(app.address()).toBe('/c/10/50')
})

// ── Streams and tiles ───────────────────────────────────────────────────────────────────────────────────────────────

test('a stream is watched automatically until it is stopped; its silent bar can then start it again', async () => {
  const watch = watchRuntime()
  await openRoom({ inside: [voiceState('1'), voiceState('2'), voiceState('3')] })
  change({ media: { '1': sharing, '2': sharing } })
  enter()
  expect(watch.mock.calls).toEqual([['2']])
  change({ watching: null, leftStreams: { '2': 'stopped' } })
  const volume = screen.getByRole('slider', { name: 'Yayın sesi' }) as HTMLInputElement
  expect([volume.value, watch.mock.calls.length]).toEqual(['0', 1])
  fireEvent.change(volume, { target: { value: '40' } })
  expect(watch.mock.calls).toEqual([['2'], ['2']])

  change({ watching: null, leftStreams: { '2': 'stopped' } })
  change({ media: { '1': sharing, '2': sharing, '3': sharing } })
  expect(watch).toHaveBeenLastCalledWith('3')
})

test('the user’s own tile shows the real state of the microphone, whatever the server knows', async () => {
  await openRoom({ inside: [voiceState('1', { selfMute: true })] })
  enter()
  change({ connectionId: 'c1' })
  screen.getByRole('group', { name: 'Ada (sen)' })
  act(() => useVoiceSelfStore.getState().setMicOff(true))
  screen.getByRole('group', { name: 'Ada (sen), Mikrofon kapalı' })
  act(() => useVoiceSelfStore.getState().setMicOff(false))
})

test('a focused tile is closed when its person leaves', async () => {
  watchRuntime()
  await openRoom({ inside: [voiceState('1'), voiceState('2')] })
  enter()
  const tile = screen.getByRole('group', { name: 'Ece' })
  tile.focus()
  await userEvent.keyboard('{Enter}')
  screen.getByRole('heading', { name: 'Diğer katılımcılar' })
  act(() => useGatewayStore.getState().apply('VOICE_STATE_UPDATE', { ...voiceState('2'), channelId: null }))
  expect(screen.queryByRole('heading', { name: 'Diğer katılımcılar' })).toBeNull()
  expect(screen.getAllByRole('group').map((group) => group.getAttribute('aria-label'))).toEqual(['Ada (sen)'])
})

test('only on a stage can moderators move people between speakers and listeners, and failures are reported', async () => {
  const inside = [voiceState('1'), voiceState('2')]
  const entries = async () => {
    await userEvent.click(
      within(screen.getByRole('group', { name: 'Ece' })).getByRole('button', { name: 'Daha fazla' }),
    )
    return (await screen.findAllByRole('menuitem')).map(({ textContent }) => textContent)
  }
  const rights: PermissionName[] = ['CONNECT', 'MANAGE_CHANNELS']
  await openRoom({ inside, rights })
  enter()
  expect(await entries()).not.toContain('Dinleyicilere taşı')
  await userEvent.keyboard('{Escape}')
  act(() => useGatewayStore.getState().apply('CHANNEL_UPDATE', channelOf('10', ROOM, { type: 'STAGE' })))
  expect(await entries()).toContain('Dinleyicilere taşı')
  vi.spyOn(api, 'delete').mockRejectedValue(new ApiError(403, 'FORBIDDEN', 'Olmaz.'))
  await userEvent.click(screen.getByRole('menuitem', { name: 'Dinleyicilere taşı' }))
  expect(await screen.findByText('Olmaz.')).toBeTruthy()
})

// ── Stages ──────────────────────────────────────────────────────────────────────────────────────────────────────────

test('listeners ask to speak where they may; people with raised hands come first in the list', async () => {
  const post = vi.spyOn(api, 'post').mockRejectedValue(new ApiError(403, 'FORBIDDEN', 'Olmaz.'))
  const listener = (id: string, hand?: string) => voiceState(id, { suppress: true, requestToSpeakAt: hand ?? null })
  const inside = [
    listener('1'),
    listener('2'),
    listener('3', '2027-01-01T11:00:00Z'),
    listener('4', '2027-01-01T10:59:00Z'),
  ]
  await openRoom({ channel: { type: 'STAGE' }, inside })
  change({ status: 'connecting', channelId: ROOM })
  expect(screen.queryByRole('button', { name: 'Konuşmak için el kaldır' })).toBeNull()
  enter()
  const people = within(screen.getByRole('region', { name: 'Dinleyiciler — 4' })).getAllByRole('listitem')
  // Each text begins with the initial in the avatar.
  expect(people.map((person) => person.textContent?.slice(1))).toEqual(['Efe✋', 'Can✋', 'Ada (sen)', 'Ece'])

  const raise = () => userEvent.click(screen.getByRole('button', { name: 'Konuşmak için el kaldır' }))
  await raise()
  expect(post).not.toHaveBeenCalled()
  const role = roleOf('10', {
    isEveryone: true,
    permissions: String(permissionMask('VIEW_CHANNEL', 'REQUEST_TO_SPEAK')),
  })
  act(() => useGatewayStore.getState().apply('COMMUNITY_ROLE_UPDATE', { communityId: '10', role }))
  await raise()
  expect(post).toHaveBeenCalledWith('/voice/stage/50/request')
  await screen.findByText('İşlem tamamlanamadı')
})

test('several hands are approved before the first answer arrives, each once', async () => {
  const post = vi.spyOn(api, 'post').mockReturnValue(new Promise(() => {}))
  const listener = (id: string) => voiceState(id, { suppress: true, requestToSpeakAt: `2027-01-01T11:0${id}:00Z` })
  await openRoom({ channel: { type: 'STAGE' }, inside: [listener('2'), listener('3')], rights: ['MANAGE_CHANNELS'] })
  enter()
  const [first, second] = screen.getAllByRole('button', { name: 'Onayla' })
  await userEvent.dblClick(first!)
  await userEvent.click(second!)
  expect(post.mock.calls).toEqual([['/voice/stage/50/speakers/2'], ['/voice/stage/50/speakers/3']])
})

// ── Settings ────────────────────────────────────────────────────────────────────────────────────────────────────────

test('saving a room’s settings sends only the user’s own changes, and does not undo those of others', async () => {
  const channel: Partial<Channel> = { type: 'VOICE', name: 'Lobi', bitrate: 64_000, userLimit: 0 }
  const patch = vi.spyOn(api, 'patch').mockResolvedValue(channelOf('10', ROOM, channel))
  await openRoom({ channel, rights: ['MANAGE_CHANNELS'] })
  await userEvent.click(screen.getByRole('button', { name: 'Oda ayarları' }))
  const dialog = within(await screen.findByRole('dialog', { name: 'Oda ayarları' }))
  const save = dialog.getByRole('button', { name: 'Kaydet' }) as HTMLButtonElement
  const encryption = dialog.getByRole('switch', { name: 'Uçtan uca şifreleme' })
  await userEvent.click(encryption)
  expect(save.disabled).toBe(false)
  await userEvent.click(encryption)
  expect(save.disabled).toBe(true)
  await userEvent.click(encryption)
  act(() => useGatewayStore.getState().apply('CHANNEL_UPDATE', channelOf('10', ROOM, { ...channel, userLimit: 10 })))
  dialog.getByText('Kullanıcı sınırı: 10 kişi')
  await userEvent.click(save)
  expect(patch).toHaveBeenCalledWith('/channels/50', { e2ee: true })
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})
