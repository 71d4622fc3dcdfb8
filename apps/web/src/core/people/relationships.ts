/** Friends, requests and blocks: the calls that change them and the rules that order and count them. */

import type { Relationship, RelationshipType, Snowflake, User, UserPresence } from '@kelva/contract/records'
import { toCode } from '@kelva/shared/folding'
import type { PersonView } from '@kelva/ui/views'
import { type GatewayState, useGatewayStore } from '../realtime/store'
import { presenceStatus } from '../realtime/views'
import { ApiError, api, path } from '../server/api'
import { isUnanswered } from '../server/attempts'

const USERNAME_MIN = 2
const USERNAME_MAX = 32

export type FriendRequestOutcome =
  | 'sent'
  | 'accepted'
  | 'notFound'
  | 'blocked'
  | 'alreadyFriends'
  | 'alreadyPending'
  | 'limit'
  | 'rateLimited'
  | 'invalid'
  | 'error'

export const FRIENDS_TABS = ['online', 'all', 'pending', 'blocked', 'add'] as const
export type FriendsTab = (typeof FRIENDS_TABS)[number]

export interface RelationshipCounts {
  online: number
  all: number
  incoming: number
  outgoing: number
  pending: number
  blocked: number
}

// ── Calls. The realtime store changes only once the server has answered. ────────────────────────────────────────────

/**
 * Sends a change and writes its answer into the store, unless something about the person has changed there meanwhile:
 * then the store knows of this change too, or of a later one, which the late answer would undo. If only the person's
 * name is known, a change of anybody counts.
 */
async function change<Answer>(
  userId: Snowflake | null,
  request: () => Promise<Answer>,
  write: (answer: Answer) => void,
): Promise<Answer> {
  const known = ({ relationships }: GatewayState) => (userId === null ? relationships : relationships[userId])
  let isTold = false
  const stop = useGatewayStore.subscribe((state, before) => {
    if (known(state) !== known(before) || state.sessionId !== before.sessionId) isTold = true
  })
  try {
    const answer = await request()
    if (!isTold) write(answer)
    return answer
  } finally {
    stop()
  }
}

function addRelationship(answer: Relationship | undefined): void {
  if (answer?.type) useGatewayStore.getState().apply('RELATIONSHIP_ADD', answer)
}

/** Returns a friendship if the other person had already asked. */
export async function sendFriendRequest(username: string): Promise<Relationship> {
  const told = () =>
    Object.values(useGatewayStore.getState().relationships).find(({ user }) => user.username === username)
  const before = told()
  const request = () => api.post<Relationship>('/users/@me/relationships', { username })
  return change(null, request, addRelationship).catch((reason) => {
    const now = told()
    // The gateway has reported the request before its answer was lost.
    if (isUnanswered(reason) && now && now !== before) return now
    throw reason
  })
}

function setRelationship(userId: Snowflake, type: 'FRIEND' | 'BLOCKED'): Promise<Relationship | undefined> {
  return change(userId, () => api.put(path`/users/@me/relationships/${userId}`, { type }), addRelationship)
}

/**
 * Accepts a person's friend request, or sends one. Only the answer shows which of the two it was, since they may have
 * sent or withdrawn theirs a moment ago. Null if nothing of it is left by then.
 */
export async function acceptFriendRequest(userId: Snowflake): Promise<'accepted' | 'requestSent' | null> {
  const told = () => useGatewayStore.getState().relationships[userId]
  const before = told()
  const answer = await setRelationship(userId, 'FRIEND')
  if (before && !told()) return null
  const isAccepted = answer?.type ? answer.type === 'FRIEND' : before?.type === 'PENDING_IN'
  return isAccepted ? 'accepted' : 'requestSent'
}

export async function blockUser(userId: Snowflake): Promise<void> {
  await setRelationship(userId, 'BLOCKED')
}

/** Ends a friendship, declines or takes back a request, or lifts a block. */
export function removeRelationship(userId: Snowflake): Promise<void> {
  return change(
    userId,
    () => api.delete(path`/users/@me/relationships/${userId}`),
    () => useGatewayStore.getState().apply('RELATIONSHIP_REMOVE', { userId }),
  )
}

export function unblockUser(userId: Snowflake): Promise<void> {
  return removeRelationship(userId)
}

// ── Rules ───────────────────────────────────────────────────────────────────────────────────────────────────────────

const OUTCOME_BY_CODE = new Map<string, FriendRequestOutcome>([
  ['LIMIT_REACHED', 'limit'],
  ['RATE_LIMITED', 'rateLimited'],
  ['VALIDATION_ERROR', 'invalid'],
])

/** The result of a friend request, from its failure or from the relationship in the server's answer. */
export function friendRequestOutcome(error: unknown, type?: RelationshipType): FriendRequestOutcome {
  if (!error) return type === 'FRIEND' ? 'accepted' : 'sent'
  if (!(error instanceof ApiError)) return 'error'
  if (error.status === 404 || error.code === 'UNKNOWN_USER') return 'notFound'
  if (error.code === 'BLOCKED') return 'blocked'
  if (error.details?.reason === 'ALREADY_FRIENDS') return 'alreadyFriends'
  if (error.details?.reason === 'ALREADY_PENDING') return 'alreadyPending'
  return OUTCOME_BY_CODE.get(error.code) ?? 'error'
}

/** The user name in what was typed, or null when it cannot be one. */
export function parseUsernameInput(text: string): string | null {
  const username = toCode(text.trim().replace(/^@/, ''))
  return username.length >= USERNAME_MIN && username.length <= USERNAME_MAX ? username : null
}

export function normalizeFriendsTab(value: string | null | undefined): FriendsTab {
  return FRIENDS_TABS.find((tab) => tab === value) ?? 'online'
}

export function isOnlinePresence(presence: UserPresence | null | undefined): boolean {
  return !!presence && presence.status !== 'offline'
}

type RelationshipEntry = Pick<Relationship, 'user' | 'since'>

/** Created for the first list, so that the start of the page does not wait for it. */
let byName: Intl.Collator | undefined

export function compareByDisplayName(a: RelationshipEntry, b: RelationshipEntry): number {
  byName ??= new Intl.Collator('tr', { sensitivity: 'base' })
  const order = byName.compare(a.user.displayName, b.user.displayName)
  if (order !== 0) return order
  return a.user.username < b.user.username ? -1 : a.user.username > b.user.username ? 1 : 0
}

/** The latest first. */
export function compareBySince(a: RelationshipEntry, b: RelationshipEntry): number {
  if (a.since === b.since) return compareByDisplayName(a, b)
  return a.since > b.since ? -1 : 1
}

export function countRelationships(
  relationships: Readonly<Record<Snowflake, Relationship>>,
  presences: Readonly<Record<Snowflake, UserPresence>>,
): RelationshipCounts {
  const counts = { online: 0, all: 0, incoming: 0, outgoing: 0, blocked: 0 }
  for (const { type, user } of Object.values(relationships)) {
    if (type === 'FRIEND') {
      counts.all++
      if (isOnlinePresence(presences[user.id])) counts.online++
    } else if (type === 'PENDING_IN') counts.incoming++
    else if (type === 'PENDING_OUT') counts.outgoing++
    else counts.blocked++
  }
  return { ...counts, pending: counts.incoming + counts.outgoing }
}

export function countIncomingRequests(relationships: Readonly<Record<Snowflake, Relationship>>): number {
  return Object.values(relationships).filter((relationship) => relationship.type === 'PENDING_IN').length
}

/**
 * What identity components draw of a person outside the realtime store's communities. Without a presence the status is
 * unknown, which is not the same as offline.
 */
export function toPersonView(
  user: (Pick<User, 'id' | 'displayName' | 'username' | 'avatarUrl' | 'avatarArt'> & Partial<User>) | null | undefined,
  presence: UserPresence | null | undefined,
  fallbackName = '—',
): PersonView {
  if (!user) return { id: 'unknown', name: fallbackName }
  const activity = presence?.activities[0]
  return {
    id: user.id,
    name: user.displayName,
    handle: user.username,
    avatar: { src: user.avatarUrl, art: user.avatarArt },
    bot: user.bot,
    status: presence ? presenceStatus(presence) : null,
    activity: activity
      ? {
          type: activity.type,
          name: activity.name,
          detail: activity.detail ?? null,
          startedAt: activity.startedAt ?? null,
        }
      : null,
  }
}
