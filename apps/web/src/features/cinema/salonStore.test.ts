/*
 * Checks the rules that the salon store keeps by itself, without a page or a gateway: which film
 * state wins, what the user may do, and how reactions, volume and notes are limited. The tests
 * share one store, so each starts with a salon loaded for its owner, person 10, and ends with a
 * reset.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { playback, salonMember, salonView } from './fixtures'
import { useSalonStore } from './salonStore'

const store = useSalonStore.getState

beforeEach(() => store().load(salonView({ remotePolicy: 'owner' }), '10'))
afterEach(() => store().reset())

test('an older state of the film never replaces a newer one', () => {
  expect(store().applyState(playback({ seq: 1 }))).toBe(false)
  expect(store().applyState(playback({ seq: 9 }))).toBe(true)
  expect(store().applyState(playback({ seq: 8 }))).toBe(false)
  // Loading the same salon again obeys the same rule: state 7 does not replace 9. Another salon
  // counts for itself, so its state 1 is taken.
  store().load(salonView({ playback: playback({ seq: 7 }) }), '10')
  expect(store().playback?.seq).toBe(9)
  store().load(salonView({ id: '2', playback: playback({ salonId: '2', seq: 1 }) }), '10')
  expect(store().playback?.salonId).toBe('2')
})

test('the user’s permissions follow the salon', () => {
  expect(store().me).toEqual({ id: '10', member: true, owner: true, remote: true })
  store().load(salonView({ remotePolicy: 'owner' }), '11')
  expect(store().me.remote).toBe(false)
  const { salon } = store()
  store().applySalon({ ...salon!, remotePolicy: 'all' })
  expect(store().me).toEqual({ id: '11', member: true, owner: false, remote: true })
  // Removal changes only `member`; `remote` follows the policy `all` and stays true.
  store().applyMembers({ salonId: '1', remove: ['11'], memberCount: 1 })
  expect(store().me).toEqual({ id: '11', member: false, owner: false, remote: true })
})

test('a member who has found a copy of the film is no longer listed as without one', () => {
  const waiting = ['10', '11'].map((id) => salonMember(id, { readyState: 'waiting' }))
  store().applyMembers({ salonId: '1', upsert: waiting, memberCount: 2 })
  // Person 11 is marked twice, and a single update must still clear the mark completely.
  for (const id of ['10', '11', '11']) store().markNoCopy(id)
  store().applyMembers({ salonId: '1', upsert: [salonMember('11')], memberCount: 2 })
  expect(store().noCopy).toEqual(['10'])
})

test('twenty reactions are shown at once, the others are counted, and all disappear after two seconds', () => {
  store().receiveReactions({ salonId: '1', counts: { '🔥': 25 } }, 1000)
  store().receiveReactions({ salonId: '2', counts: { '🔥': 25 } }, 1000)
  expect([store().floating.length, store().overflow, store().reactionCounts]).toEqual([20, 5, { '🔥': 25 }])
  // Received at 1000, the reactions are 1999 ms old here and stay; at 3000 they reach two seconds
  // and go, and the overflow count with them.
  store().settleReactions(2999)
  expect(store().floating).toHaveLength(20)
  store().settleReactions(3000)
  expect([store().floating, store().overflow]).toEqual([[], 0])
})

test('the volume is stored for the person, and a film with volume 0 becomes audible', () => {
  store().setVolume(250)
  store().setVolume(0)
  expect([store().volume, store().muted]).toEqual([0, false])
  // At volume 0 the toggle does not mute but raises the volume to 50. The next toggle mutes, and
  // choosing volume 20 ends that.
  store().toggleMute()
  expect([store().volume, store().muted]).toEqual([50, false])
  store().toggleMute()
  store().setVolume(20)
  expect([store().volume, store().muted]).toEqual([20, false])
  store().load(salonView(), '11')
  expect(store().volume).toBe(100)
  store().load(salonView(), '10')
  expect(store().volume).toBe(20)
  localStorage.setItem('kelva.cinema.volume.10', 'loud')
  store().load(salonView(), '10')
  expect(store().volume, 'chosen here, whatever another tab has stored since').toBe(20)
  // After a reset the stored value is read again. `loud` is not a number, so the volume falls back
  // to 100.
  store().reset()
  store().load(salonView(), '10')
  expect(store().volume).toBe(100)
})

test('two hundred notes are kept, ordered by the time in the film', () => {
  const note = (place: number) => ({ messageId: String(place), mediaTsMs: place, authorId: null, preview: '' })
  // Times 300 down to 102, in falling order. The second note 5 has the same id and counts once, so
  // 5 and 6 make 201 notes, and one has to go to keep 200.
  store().setNotes(Array.from({ length: 199 }, (_, index) => note(300 - index)))
  for (const place of [5, 5, 6]) store().addNote(note(place))
  expect([store().notes.length, store().notes[0]?.mediaTsMs]).toEqual([200, 5])
})
