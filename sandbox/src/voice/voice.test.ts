// @vitest-environment node
import { SignalResponse } from '@livekit/protocol'
import { beforeEach, describe, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import type { VoiceConnection } from '../../../apps/web/src/features/voice/engine/parts'
import { readFrames } from '../media/samples'
import { controls, names, north, signIn, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'

const rooms: WebSocket[] = []

beforeEach(async () => {
  for (const room of rooms.splice(0)) room.terminate()
})

const room = (name: string) => Object.values(names.communities).find(({ channels }) => channels[name])!.channels[name]!

const join = (visitor: Visitor, channelId: string, more: object = {}) =>
  visitor.call<VoiceConnection & { details?: Record<string, unknown> }>('POST', '/voice/join', { channelId, ...more })

/** Opens the media room's socket without sending or hearing anything; resolves with the server's first message. */
async function enter({ url, token }: VoiceConnection): Promise<string | undefined> {
  const socket = new WebSocket(`${url}/rtc?access_token=${token}`)
  rooms.push(socket)
  // After a refused connection, closing the socket reports another error.
  socket.on('error', () => {})
  return new Promise((resolve) => {
    socket.once('message', (bytes: Buffer) => resolve(SignalResponse.fromBinary(bytes).message.case))
    socket.once('unexpected-response', (_, response) => resolve(String(response.statusCode)))
  })
}

describe('places in voice rooms', () => {
  test('the newest device of a person has the place, and an older one cannot give it up', async () => {
    const [desk, phone, ece] = await signInAll('deniz', 'deniz', 'ece')
    const first = await join(desk!, room('Lobi'))
    const second = await join(phone!, room('Takım 1'), { selfMute: true })
    await desk!.call('POST', '/voice/leave', { connectionId: first.body.connectionId })
    await Promise.all([desk!.settle(), ece!.settle()])
    expect(desk!.events('VOICE_SERVER_UPDATE')).toEqual([
      { kind: 'disconnect', connectionId: first.body.connectionId, reason: 'replaced' },
    ])
    expect(ece!.events('VOICE_STATE_UPDATE').at(-1)).toMatchObject({ channelId: room('Takım 1'), selfMute: true })
    expect(await enter(second.body)).toBe('join')
    expect(await enter(first.body)).toBe('leave')
  })

  test('full rooms and closed ones refuse people, but moved people are admitted', async () => {
    const [deniz, ece] = await signInAll('deniz', 'ece')
    for (const name of ['can', 'mert']) await controls.joinVoice(name, room('Eşli Kodlama'))
    const full = await join(ece!, room('Eşli Kodlama'))
    expect([full.status, full.body.details]).toEqual([403, { reason: 'channel_full' }])
    expect((await join(ece!, north().channels.genel!)).status).toBe(404)

    await deniz!.call('PATCH', `/channels/${room('Takım 1')}`, { userLimit: 1 })
    const { body } = await join(ece!, room('Lobi'))
    const target = `/communities/${north().id}/members/${names.users.ece}/voice`
    await deniz!.call('PATCH', target, { channelId: room('Takım 1') })
    await ece!.settle()
    const { connectionId } = body
    const by = { id: names.users.deniz, name: 'Deniz Aydın' }
    expect(ece!.events('VOICE_SERVER_UPDATE')).toEqual([{ kind: 'move', connectionId, channelId: room('Takım 1'), by }])
    const followed = await join(ece!, room('Takım 1'))
    expect(followed.status).toBe(200)

    await deniz!.call('PATCH', target, { channelId: null })
    await ece!.settle()
    expect(ece!.events('VOICE_SERVER_UPDATE').at(-1)).toMatchObject({ kind: 'disconnect', reason: 'removed' })
    expect((await ece!.call('POST', '/voice/token', { channelId: room('Takım 1') })).status).toBe(409)

    await join(ece!, room('Lobi'))
    const timeoutUntil = new Date(Date.now() + 60_000).toISOString()
    await deniz!.call('PATCH', `/communities/${north().id}/members/${names.users.ece}`, { timeoutUntil })
    await ece!.settle()
    expect(ece!.events('VOICE_SERVER_UPDATE').at(-1)).toMatchObject({ kind: 'disconnect', reason: 'timeout' })
    expect((await join(ece!, room('Lobi'))).status).toBe(403)
  })

  test('a moderator’s mute and a lost right are reported at once, and a closed room ends the connection', async () => {
    const [deniz, ece] = await signInAll('deniz', 'ece')
    const { body } = await join(ece!, room('Lobi'))
    expect(body.grants).toMatchObject({ canSpeak: true, canVideo: true })
    const grants = async () =>
      (await ece!.call<VoiceConnection>('POST', '/voice/token', { channelId: room('Lobi') })).body.grants
    await deniz!.call('PATCH', `/communities/${north().id}/members/${names.users.ece}`, { mute: true })
    expect(await grants()).toMatchObject({ canSpeak: false, canVideo: true })
    const everyone = `/channels/${room('Lobi')}/permissions/${north().id}`
    const deny = (...bits: bigint[]) => String(bits.reduce((mask, bit) => mask | (1n << bit), 0n))
    await deniz!.call('PUT', everyone, { type: 'ROLE', allow: '0', deny: deny(32n) })
    expect(await grants()).toMatchObject({ canVideo: false })
    await deniz!.call('PUT', everyone, { type: 'ROLE', allow: '0', deny: deny(0n) })
    await ece!.settle()
    expect(ece!.events('VOICE_SERVER_UPDATE').map(({ kind, reason }) => reason ?? kind)).toEqual([
      'refresh',
      'refresh',
      'permissions',
    ])
  })

  test('people come to a stage as listeners, raise a hand and are let up', async () => {
    const [deniz, ece] = await signInAll('deniz', 'ece')
    const stage = room('Turnuva Sahnesi')
    expect((await join(ece!, stage)).body.grants).toMatchObject({ canSpeak: false, stageModerator: false })
    expect((await ece!.call('POST', `/voice/stage/${stage}/speakers/@me`)).status).toBe(403)
    await ece!.call('POST', `/voice/stage/${stage}/request`)
    await deniz!.settle()
    expect(deniz!.events('VOICE_STATE_UPDATE').at(-1)).toMatchObject({ requestToSpeakAt: expect.any(String) })
    await deniz!.call('POST', `/voice/stage/${stage}/speakers/${names.users.ece}`)
    await ece!.settle()
    expect(ece!.events('VOICE_STATE_UPDATE').at(-1)).toMatchObject({ suppress: false, requestToSpeakAt: null })
    expect(ece!.events('VOICE_SERVER_UPDATE').at(-1)).toMatchObject({ kind: 'refresh' })
    const { body } = await ece!.call<VoiceConnection>('POST', '/voice/token', { channelId: stage })
    expect(body.grants.canSpeak).toBe(true)
  })
})

describe('private calls', () => {
  const conversation = () =>
    names.conversations.find(
      ({ members }) => members.length === 2 && members.includes('deniz') && members.includes('ece'),
    )!.id

  test('a call rings until the other one comes, lasts until all have left, and the next one is new', async () => {
    const [deniz, ece] = await signInAll('deniz', 'ece')
    const path = `/channels/${conversation()}/call`
    const call = await deniz!.call<{ id: string }>('POST', path, { video: true })
    expect(call.body).toMatchObject({ ringing: [names.users.ece], answeredAt: null, video: true })
    await join(deniz!, conversation())
    // Starting a call that runs is joining it.
    expect((await ece!.call<{ id: string }>('POST', path)).body).toMatchObject({ id: call.body.id, ringing: [] })
    await join(ece!, conversation())
    await deniz!.settle()
    const answered = deniz!.events('CALL_UPDATE').at(-1)
    expect(answered).toMatchObject({ answeredAt: expect.any(String), voiceStates: [{}, {}] })
    await deniz!.call('POST', '/voice/leave', {})
    await ece!.settle()
    expect(ece!.events('CALL_DELETE')).toEqual([])
    await ece!.call('POST', '/voice/leave', {})
    await ece!.settle()
    expect(ece!.events('CALL_DELETE')).toEqual([{ channelId: conversation() }])
    expect((await deniz!.call('POST', path)).body.id).not.toBe(call.body.id)
  })

  test('people who leave a group, or are removed, are out of its call, which continues for the others', async () => {
    const [deniz, ece, mert] = await signInAll('deniz', 'ece', 'mert')
    const recipientIds = [names.users.ece, names.users.mert]
    const { body: group } = await deniz!.call<{ id: string }>('POST', '/users/@me/channels', { recipientIds })
    await deniz!.call('POST', `/channels/${group.id}/call`)
    for (const member of [deniz!, ece!, mert!]) await join(member, group.id)
    await ece!.call('DELETE', `/users/@me/channels/${group.id}`)
    await deniz!.call('DELETE', `/channels/${group.id}/recipients/${names.users.mert}`)
    await Promise.all([deniz!, ece!, mert!].map((member) => member.settle()))
    const ends = [ece!, mert!].map((member) => member.events('VOICE_SERVER_UPDATE').map(({ reason }) => reason))
    expect(ends).toEqual([['left'], ['removed']])
    expect(deniz!.events('CALL_UPDATE').at(-1)).toMatchObject({ voiceStates: [{ userId: names.users.deniz }] })
    expect(deniz!.events('CALL_DELETE')).toEqual([])
  })

  test('a declined call is over for the caller too', async () => {
    const [deniz, ece] = await signInAll('deniz', 'ece')
    await deniz!.call('POST', `/channels/${conversation()}/call`)
    await join(deniz!, conversation())
    await ece!.call('POST', `/channels/${conversation()}/call/decline`)
    await deniz!.settle()
    expect(deniz!.events('VOICE_SERVER_UPDATE')).toMatchObject([{ kind: 'disconnect', reason: 'call_ended' }])
    expect((await ece!.call('POST', `/channels/${conversation()}/call/accept`)).status).toBe(404)
    expect((await join(ece!, conversation())).status).toBe(404)
  })

  test('a caller who gives up before entering the room rings nobody any more', async () => {
    const [deniz, ece] = await signInAll('deniz', 'ece')
    await deniz!.call('POST', `/channels/${conversation()}/call`)
    await deniz!.call('POST', `/channels/${conversation()}/call/decline`)
    await ece!.settle()
    expect(ece!.events('CALL_DELETE')).toEqual([{ channelId: conversation() }])
  })
})

describe('the media room', () => {
  test('a place without a connection is given up; tests can refuse connections and expire tokens', async () => {
    const ece = await signIn('ece')
    const { body } = await join(ece, room('Mola'), { companion: true })
    await controls.refuseMedia({ user: 'ece' })
    expect(await enter(body)).toBe('503')
    await controls.refuseMedia({ refuse: false, user: 'ece' })
    await controls.expireRoomTokens('ece')
    expect(await enter(body)).toBe('401')
    const renewed = await ece.call<VoiceConnection>('POST', '/voice/token', { channelId: room('Mola') })
    expect(await enter(renewed.body)).toBe('join')
    // The page beside a phone's native connection can still enter with its own token.
    expect(await enter({ ...renewed.body, token: renewed.body.companion!.token })).toBe('join')
    await controls.breakMedia('ece', 'remove')
    await expect.poll(() => ece.events('VOICE_STATE_UPDATE').at(-1)?.channelId, { timeout: 5000 }).toBeNull()
  })

  test('everybody is told when a recording starts, and it ends as a film that plays', async () => {
    const [deniz, ece] = await signInAll('deniz', 'ece')
    const recordings = `/channels/${room('Lobi')}/recordings`
    const refused = await deniz!.call('POST', recordings, { mode: 'video' })
    expect(refused.body.details).toEqual({ reason: 'not_in_channel' })
    await enter((await join(deniz!, room('Lobi'))).body)
    await controls.joinVoice('can', room('Lobi'), { speaks: true, screen: true })
    expect((await deniz!.call('POST', recordings, { mode: 'video' })).status).toBe(204)

    const asked = await join(ece!, room('Lobi'))
    expect([asked.status, asked.body.details?.reason]).toEqual([409, 'recording_notice'])
    const { id } = asked.body.details!.recording as { id: string }
    expect((await join(ece!, room('Lobi'), { recordingAck: id })).status).toBe(200)
    // Somebody who already has a place there needs no new consent.
    expect((await join(ece!, room('Lobi'))).status).toBe(200)

    const encrypted = await deniz!.call('PATCH', `/channels/${room('Lobi')}`, { e2ee: true })
    expect(encrypted.body.details).toEqual({ reason: 'recording_active' })
    await new Promise((resolve) => setTimeout(resolve, 600))
    await deniz!.call('POST', `/recordings/${id}/stop`)
    await expect
      .poll(() => deniz!.events('NOTIFICATION_CREATE').at(-1)?.type, { timeout: 8000 })
      .toBe('RECORDING_READY')
    expect(ece!.events('VOICE_RECORDING_UPDATE').at(-1)).toMatchObject({ recording: null, endedId: id })
    expect((await ece!.call('POST', `/recordings/${id}/url`, {})).status).toBe(403)
    const { body } = await deniz!.call<{ url: string }>('POST', `/recordings/${id}/url`, { download: false })
    const film = Buffer.from(await (await fetch(body.url)).arrayBuffer())
    expect(film.subarray(0, 4).toString('hex')).toBe('1a45dfa3')
    expect(film.includes('V_VP8') && film.includes('A_OPUS')).toBe(true)
    expect(readFrames('hum.opus').some((frame) => film.includes(frame))).toBe(true)
  })
})
