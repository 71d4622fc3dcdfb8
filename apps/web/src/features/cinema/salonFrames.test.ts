/*
 * Drives `subscribeSalon` and the sending functions against the real store, with events put in
 * through `handleDispatch`. Only the two ways out are replaced: frames to the gateway are
 * collected in `sent`, and requests for the salon stay open in `answers` until a test settles
 * them. That lets a test choose whether an event or an answer comes first, which is what most of
 * the rules here depend on. Each test starts with a loaded salon and a subscription whose first
 * request is still pending.
 */
import type { SalonView } from '@kelva/contract/cinema'
import type { GatewayEvent } from '@kelva/contract/gatewayEvents'
import { seededRandom } from '@kelva/ui'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { gateway, handleDispatch } from '../../core/gateway/gateway'
import { partialEvent, readyOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { ApiError } from '../../core/server/api'
import { cinemaApi } from './api'
import { playback, salonMember, salonView } from './fixtures'
import { sendCinemaCommand, sendReaction, subscribeSalon } from './salonFrames'
import { salonOf, useSalonStore } from './salonStore'

const store = useSalonStore.getState
/**
 * In the order of the requests. `answers[0]` belongs to the request that `subscribeSalon` makes at
 * once, so a later request in the same test is `answers[1]`.
 */
const answers: { resolve: (view: SalonView) => void; reject: (error: unknown) => void }[] = []
const notices: unknown[] = []
let sent: { t: string }[] = []
let leave = () => {}

/**
 * A timer fires after all promise callbacks that are already due, so an answer has reached the
 * store by then. It needs real timers; under fake ones it would never resolve.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))
// The realtime store has its own tests; here only the start of a session matters.
const newSession = () => handleDispatch('RESUMED', {})

beforeEach(() => {
  // Emptied in place, because the mocks and the listener below keep pushing to these same arrays.
  answers.length = notices.length = 0
  sent = []
  vi.spyOn(gateway, 'send').mockImplementation((_, frame) => void sent.push(frame as { t: string }))
  vi.spyOn(cinemaApi, 'get').mockImplementation(
    () => new Promise((resolve, reject) => void answers.push({ resolve, reject })),
  )
  // The salon has to be in the store before events come: messages and deleted places are compared
  // with the salon found there.
  store().load(salonView(), '11')
  leave = subscribeSalon('1', {
    onNotice: (notice) => notices.push(notice),
    onView: (view) => store().load(view, '11'),
  })
})

afterEach(() => {
  leave()
  store().reset()
})

test('events that come while the salon is requested survive its older answer', async () => {
  // Member 12 comes and 10 goes while the request is open. The answer below still has 10 and film
  // state 4; applying the kept events to it again gives 11 and 12. The event for salon 2 must not
  // remove 11.
  handleDispatch('CINEMA_MEMBERS', { salonId: '1', upsert: [salonMember('12')], remove: ['10'], memberCount: 2 })
  handleDispatch('CINEMA_STATE', playback({ seq: 5, status: 'paused' }))
  handleDispatch('CINEMA_MEMBERS', { salonId: '2', remove: ['11'], memberCount: 0 })
  answers[0]?.resolve(salonView({ playback: playback({ seq: 4 }) }))
  await settled()
  expect(store().members.map(({ user }) => user.id)).toEqual(['11', '12'])
  expect(store().playback).toMatchObject({ seq: 5, status: 'paused' })

  // No request is pending now, so this event is applied once and not kept.
  handleDispatch('CINEMA_ENDED', { salonId: '1', reason: 'owner' })
  expect(store().ended).toBe('owner')
})

test('a command that does not arrive is reported, and one without a connection is not sent', () => {
  vi.useFakeTimers()
  const refused = () => store().refusal?.code
  const pause = () => sendCinemaCommand('1', 'pause')
  useGatewayStore.setState({ connection: 'connected' })
  pause()
  // The new state replaces the playback object that the command remembered, so its timer, due
  // after 4000 ms, finds a difference and stays silent. The second pause gets no such state and is
  // reported.
  handleDispatch('CINEMA_STATE', playback({ seq: 9, status: 'paused' }))
  vi.advanceTimersByTime(10_000)
  expect(refused()).toBeUndefined()
  pause()
  vi.advanceTimersByTime(10_000)
  expect(refused()).toBe('unanswered')

  store().load(salonView(), '11')
  const before = sent.length
  // Without a connection the refusal comes at once: no time passes before the check, and no frame
  // is added to `sent`.
  useGatewayStore.setState({ connection: 'offline' })
  pause()
  expect([refused(), sent.length - before]).toEqual(['unanswered', 0])
  vi.useRealTimers()
})

// A small model of a server and an unreliable network. `server` is the truth, `events` the ordered
// stream to the page, `answers` the requests that the server has not read yet, and `arrivals` the
// answers on their way back. The seed makes a failing run repeatable.
test.each([1, 4])('whatever is lost or late, the room ends up in the server’s state (run %i)', async (seed) => {
  const random = seededRandom(seed)
  const roll = (below: number) => Math.floor(random() * below)
  let server = salonView()
  let isConnected = true
  /** Events arrive in their order, and answers in any. */
  const events: GatewayEvent[] = []
  const arrivals: (() => void)[] = []
  const change = (fields: Partial<SalonView>, name: string, data: object) => {
    // The truth changes during a gap too, but no event tells of it. Only the request after the
    // next READY can bring such a change to the page.
    server = { ...server, ...fields }
    if (isConnected) events.push(partialEvent(name, { salonId: '1', ...data }))
  }
  const deeds = [
    () => {
      // Only the ids 12 to 15 are used, so the same people come, change and leave again and again.
      // A removal may also name somebody who is not there.
      const member = salonMember(String(12 + roll(4)), { readyState: roll(2) ? 'ready' : 'waiting' })
      const others = server.members.filter(({ user }) => user.id !== member.user.id)
      const isLeaving = roll(3) === 0
      const members = isLeaving ? others : [...others, member]
      const news = isLeaving ? { remove: [member.user.id] } : { upsert: [member] }
      change({ members, memberCount: members.length }, 'CINEMA_MEMBERS', { ...news, memberCount: members.length })
    },
    () => {
      const state = playback({ seq: server.playback.seq + 1, positionMs: roll(9000) })
      change({ playback: state }, 'CINEMA_STATE', state)
    },
    () => {
      const slowModeSec = roll(99)
      change({ slowModeSec }, 'CINEMA_SALON', { salon: { ...salonOf(server), slowModeSec } })
    },
    () => {
      // Events that were queued but not heard are lost with the connection, even a READY.
      isConnected = false
      events.length = 0
    },
    () => {
      if (!isConnected) events.push(['READY', readyOf()])
      isConnected = true
    },
  ]
  const hear = () => {
    const [event] = events.splice(0, 1)
    if (event) handleDispatch(...event)
  }
  const answer = () => {
    // With no open request, `roll(0)` is 0 and the splice gives nothing, so the step does nothing.
    const [question] = answers.splice(roll(answers.length), 1)
    // The view is fixed when the server reads the request, not when the answer arrives. Events
    // heard in between are therefore newer than the answer, which is the case that needs them
    // applied twice.
    const view = server
    if (question) arrivals.push(() => question.resolve(view))
  }
  const receive = () => arrivals.splice(roll(arrivals.length), 1)[0]?.()
  const traffic = [hear, hear, answer, receive]

  for (let round = 0; round < 40; round += 1) {
    for (let step = 0; step < 12; step += 1) {
      const acts = roll(2) ? deeds : traffic
      acts[roll(acts.length)]!()
      await settled()
    }
    // The last deed is the reconnection. A round that ended offline would otherwise have nothing
    // in the queues to bring the page up to date.
    deeds.at(-1)!()
    // Hearing READY opens a new request, so the loop goes on until all three queues are empty at
    // the same time.
    while (events.length + answers.length + arrivals.length > 0) {
      traffic[roll(traffic.length)]!()
      await settled()
    }
    const { salon, playback: film, memberCount, members } = store()
    expect([salon, film, memberCount]).toEqual([salonOf(server), server.playback, server.memberCount])
    // Compared as sets, since members who are applied again may stand in another order than on the
    // server.
    expect(new Set(members)).toEqual(new Set(server.members))
  }
})

test('a salon that does not exist any more has ended, and one that cannot be reached stays', async () => {
  // Status 0 is not among the codes for a salon that is gone, so a failed connection must not
  // close the room.
  answers[0]?.reject(new ApiError(0, 'NETWORK', ''))
  await settled()
  expect(store().ended).toBeNull()
  leave()
  leave = subscribeSalon('1', { onNotice: () => {}, onView: () => {} })
  answers[1]?.reject(new ApiError(404, 'UNKNOWN_SALON', ''))
  await settled()
  expect(store().ended).toBe('gone')
})

test('people who have to leave the community leave its salon too', async () => {
  answers[0]?.resolve(salonView({ communityId: '5' }))
  await settled()
  // Another community is deleted, so no second request is made. The deletion of community 5 only
  // makes the page ask; it is the 404 that ends the salon.
  handleDispatch('COMMUNITY_DELETE', { id: '6' })
  expect(answers).toHaveLength(1)
  handleDispatch('COMMUNITY_DELETE', { id: '5' })
  answers[1]?.reject(new ApiError(404, 'UNKNOWN_SALON', ''))
  await settled()
  expect(store().ended).toBe('gone')
})

test('a room that was left gets no events any more', async () => {
  // Leaving makes the pending request outdated and removes the listeners, so neither the answer
  // nor the event below may fill the emptied store.
  leave()
  store().reset()
  answers[0]?.resolve(salonView())
  handleDispatch('CINEMA_STATE', playback({ seq: 9 }))
  await settled()
  expect([store().salon, store().playback]).toEqual([null, null])
  expect(sent.at(-1)).toEqual({ t: 'unsub', salonId: '1' })
})

test('a new connection subscribes to the salon again', () => {
  // Forgets the frames of the first subscription. A resumed session sends `sub` again, and the
  // ping comes from the clock that is synchronised after it.
  sent = []
  newSession()
  expect(sent.map(({ t }) => t)).toEqual(['sub', 'ping'])
})

test('messages with a time in the film are its notes', () => {
  // Ninety emoji of two UTF-16 units each: the preview must keep 80 whole characters, not cut
  // after 80 units. The note at 9000 ms is sent first, to show that the time in the film decides
  // the order.
  const message = { id: '50', channelId: '9', author: { id: '10' }, content: '🎬'.repeat(90), mediaTsMs: 5000 }
  handleDispatch(...partialEvent('MESSAGE_CREATE', { ...message, id: '51', mediaTsMs: 9000 }))
  handleDispatch(...partialEvent('MESSAGE_CREATE', message))
  handleDispatch(...partialEvent('MESSAGE_CREATE', { ...message, id: '52', mediaTsMs: undefined }))
  handleDispatch(...partialEvent('MESSAGE_CREATE', { ...message, id: '53', channelId: '8' }))
  expect(store().notes).toEqual([
    { messageId: '50', mediaTsMs: 5000, authorId: '10', preview: '🎬'.repeat(80) },
    expect.objectContaining({ messageId: '51' }),
  ])
  // A deletion can come as an update with `deleted` set or in a bulk event; both must remove the
  // note.
  handleDispatch(...partialEvent('MESSAGE_UPDATE', { ...message, deleted: { by: null, at: '' } }))
  handleDispatch('MESSAGE_DELETE_BULK', { channelId: '9', ids: ['51'] })
  expect(store().notes).toEqual([])
})

test('only notices for this salon reach the room', () => {
  const notification = { type: 'CINEMA', actor: { id: '10', displayName: 'Ayşe' }, channel: null }
  // Only the first passes: the second names another salon, and `started` is not a kind that the
  // room shows.
  handleDispatch(...partialEvent('NOTIFICATION_CREATE', { ...notification, extra: { salonId: '1', kind: 'nudge' } }))
  handleDispatch(...partialEvent('NOTIFICATION_CREATE', { ...notification, extra: { salonId: '2', kind: 'nudge' } }))
  handleDispatch(...partialEvent('NOTIFICATION_CREATE', { ...notification, extra: { salonId: '1', kind: 'started' } }))
  expect(notices).toEqual([{ kind: 'nudge', from: 'Ayşe', fromId: '10', minutes: null }])
})

test('only one reaction a second is sent', () => {
  // A refused reaction does not restart the wait. The one at 999 ms is dropped, and the one at
  // 1000 ms is measured from 0, so it is sent.
  expect([0, 999, 1000].map((later) => sendReaction('1', '🔥', 1e12 + later))).toEqual([true, false, true])
})
