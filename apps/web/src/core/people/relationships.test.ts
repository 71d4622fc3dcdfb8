/*
 * Exercises the relationship calls and rules against the real gateway store, with the HTTP methods
 * of `api` replaced by spies. Gateway events are played by calling the store's `apply`, some of
 * them inside a faked request, which fixes whether the event or the answer comes first. Tests of
 * calls then look at the store, the returned value or both, since an answer may be returned
 * without being written. The pure rules are tested on plain records.
 */
import type { Relationship, RelationshipType, User, UserPresence } from '@kelva/contract/records'
import { beforeEach, expect, test, vi } from 'vitest'
import { useGatewayStore } from '../realtime/store'
import { ApiError, api } from '../server/api'
import {
  acceptFriendRequest,
  compareByDisplayName,
  compareBySince,
  countRelationships,
  friendRequestOutcome,
  parseUsernameInput,
  removeRelationship,
  sendFriendRequest,
  toPersonView,
} from './relationships'

/**
 * The user name is the id with a "u" before it; `sendFriendRequest('u8')` relies on this to find
 * the entry of user 8 in the store.
 */
const user = (id: string, displayName = id): User => ({
  id,
  username: `u${id}`,
  displayName,
  avatarUrl: null,
  avatarArt: null,
})
const relationship = (id: string, type: RelationshipType = 'FRIEND', since = '2026-05-01'): Relationship => ({
  user: user(id),
  type,
  since,
})
const presence = (userId: string, status: UserPresence['status']): UserPresence => ({
  userId,
  status,
  activities: [],
  customStatus: null,
})

// The store is shared by the whole module, so an entry for person 8 left by one test would count
// as already known in the next.
beforeEach(() => useGatewayStore.getState().reset())

// The rows also fix the order of the checks: 404 wins over any code, and the code BLOCKED wins
// over the reason ALREADY_PENDING in its details. NETWORK has no entry in the table of codes and
// falls through to "error".
test.each([
  [new ApiError(404, 'WHATEVER', ''), 'notFound'],
  [new ApiError(400, 'UNKNOWN_USER', ''), 'notFound'],
  [new ApiError(403, 'BLOCKED', '', { reason: 'ALREADY_PENDING' }), 'blocked'],
  [new ApiError(409, 'CONFLICT', '', { reason: 'ALREADY_PENDING' }), 'alreadyPending'],
  [new ApiError(409, 'CONFLICT', '', { reason: 'ALREADY_FRIENDS' }), 'alreadyFriends'],
  [new ApiError(429, 'RATE_LIMITED', ''), 'rateLimited'],
  [new ApiError(0, 'NETWORK', ''), 'error'],
  [new TypeError('a fault of ours'), 'error'],
])('%s ends a friend request with %s', (error, outcome) => {
  expect(friendRequestOutcome(error)).toBe(outcome)
})

test('asking somebody who had asked already makes friends at once', async () => {
  vi.spyOn(api, 'post').mockResolvedValue(relationship('8'))
  const { type } = await sendFriendRequest('u8')
  expect(friendRequestOutcome(null, type)).toBe('accepted')
  // No event was played, so the answer itself was written into the store.
  expect(useGatewayStore.getState().relationships['8']?.type).toBe('FRIEND')
})

test('a friend request that the gateway has reported is sent, although its answer was lost', async () => {
  vi.spyOn(api, 'post').mockImplementation(async () => {
    // The entry appears between the two look-ups by user name, so it is returned in place of the
    // error. For u9 the same event tells nothing, and the error is thrown on.
    useGatewayStore.getState().apply('RELATIONSHIP_ADD', relationship('8', 'PENDING_OUT'))
    throw new ApiError(0, 'NETWORK', '')
  })
  expect(await sendFriendRequest('u8')).toMatchObject({ type: 'PENDING_OUT' })
  await expect(sendFriendRequest('u9')).rejects.toBeInstanceOf(ApiError)
})

test('relationships change only as the server says', async () => {
  useGatewayStore.setState({ relationships: { 8: relationship('8', 'PENDING_IN') } })
  // An answer without a type writes nothing: the entry stays PENDING_IN until an event changes it.
  vi.spyOn(api, 'put').mockResolvedValue(undefined)
  await acceptFriendRequest('8')
  expect(useGatewayStore.getState().relationships['8']?.type).toBe('PENDING_IN')
  // The removal is written only after the request resolves, so the failed first attempt keeps the
  // entry and the second one deletes it.
  vi.spyOn(api, 'delete')
    .mockRejectedValueOnce(new ApiError(500, 'X', ''))
    .mockResolvedValue(undefined)
  await expect(removeRelationship('8')).rejects.toBeInstanceOf(ApiError)
  expect(useGatewayStore.getState().relationships['8']).toBeDefined()
  await removeRelationship('8')
  expect(useGatewayStore.getState().relationships['8']).toBeUndefined()
})

test('an answer that comes late does not undo what the gateway has told since', async () => {
  const { apply } = useGatewayStore.getState()
  apply('RELATIONSHIP_ADD', relationship('8'))
  // The person is removed and asks anew before the answer arrives. Writing the late removal would
  // delete that new request.
  vi.spyOn(api, 'delete').mockImplementation(async () => {
    apply('RELATIONSHIP_REMOVE', { userId: '8' })
    apply('RELATIONSHIP_ADD', relationship('8', 'PENDING_IN'))
    return undefined as never
  })
  await removeRelationship('8')
  expect(useGatewayStore.getState().relationships['8']?.type).toBe('PENDING_IN')

  // Here the friendship is made and ended before the answer, so the returned FRIEND is not written
  // and the result is null.
  vi.spyOn(api, 'put').mockImplementation(async () => {
    apply('RELATIONSHIP_ADD', relationship('8'))
    apply('RELATIONSHIP_REMOVE', { userId: '8' })
    return relationship('8') as never
  })
  expect(await acceptFriendRequest('8')).toBeNull()
  expect(useGatewayStore.getState().relationships['8']).toBeUndefined()
})

test('two answers that come at once while the gateway is silent both count', async () => {
  const { apply } = useGatewayStore.getState()
  for (const id of ['8', '9']) apply('RELATIONSHIP_ADD', relationship(id, 'PENDING_IN'))
  // Takes the id from the last character of the path, which works only for ids of one digit.
  vi.spyOn(api, 'put').mockImplementation(async (to) => relationship(to.at(-1)!))
  // Each call watches just its own person's entry. If it watched the whole map, the write for 8
  // would make the call for 9 drop its answer.
  await Promise.all(['8', '9'].map(acceptFriendRequest))
  const { relationships } = useGatewayStore.getState()
  expect([relationships['8']?.type, relationships['9']?.type]).toEqual(['FRIEND', 'FRIEND'])
})

test('accepting a request that was just withdrawn sends a new one, and says so', async () => {
  const { apply } = useGatewayStore.getState()
  apply('RELATIONSHIP_ADD', relationship('8', 'PENDING_IN'))
  // The stored PENDING_IN suggests an acceptance, but the type in the answer decides.
  vi.spyOn(api, 'put').mockResolvedValue(relationship('8', 'PENDING_OUT'))
  expect(await acceptFriendRequest('8')).toBe('requestSent')
  vi.spyOn(api, 'put').mockResolvedValue(relationship('8'))
  expect(await acceptFriendRequest('8')).toBe('accepted')
})

test.each([
  [' @SomeONE ', 'someone'],
  ['INFO', 'info'],
  ['@İREM', 'irem'],
  ['@a', null],
  ['a'.repeat(33), null],
])('%j is the user name %j', (typed, username) => {
  expect(parseUsernameInput(typed)).toBe(username)
})

test('names sort as in Turkish, requests by their time', () => {
  // Comparing character codes would put "çağla" and "Şule" after "Zeki".
  const entries = ['Zeki', 'çağla', 'Cem', 'Şule', 'Sena'].map((name) => ({ user: user(name, name), since: '' }))
  expect(entries.sort(compareByDisplayName).map((entry) => entry.user.displayName)).toEqual([
    'Cem',
    'çağla',
    'Sena',
    'Şule',
    'Zeki',
  ])
  const requests = [relationship('1', 'PENDING_IN', '2026-01-01'), relationship('2', 'PENDING_IN', '2026-02-01')]
  expect(requests.sort(compareBySince).map((entry) => entry.user.id)).toEqual(['2', '1'])
})

test('friends, requests and blocks are counted apart', () => {
  const types: RelationshipType[] = ['FRIEND', 'FRIEND', 'PENDING_IN', 'PENDING_IN', 'PENDING_OUT', 'BLOCKED']
  // The index serves as key and user id, so presences 0 and 1 belong to the two friends: "dnd"
  // counts as online, "offline" does not. Pending is 2 incoming plus 1 outgoing.
  const relationships = Object.fromEntries(types.map((type, index) => [index, relationship(String(index), type)]))
  const presences = { 0: presence('0', 'dnd'), 1: presence('1', 'offline') }
  expect(countRelationships(relationships, presences)).toEqual({
    online: 1,
    all: 2,
    incoming: 2,
    outgoing: 1,
    pending: 3,
    blocked: 1,
  })
})

test('a person without a presence has no status, and nobody has only a name', () => {
  expect(toPersonView(user('8'), null).status).toBeNull()
  expect(toPersonView(user('8'), presence('8', 'idle')).status).toBe('idle')
  expect(toPersonView(null, null)).toEqual({ id: 'unknown', name: '—' })
})
