/** The data of lists and badges: unread states, names, role colours, and the records for identity components. */

import type {
  Channel,
  NotificationSetting,
  ReadState,
  Role,
  Snowflake,
  StoredCommunity,
  User,
  UserPresence,
} from '@kelva/contract/records'
import type { ActivityView, CommunityView, PersonView, ShownStatus } from '@kelva/ui/views'
import { shownLanguage } from '../texts/language'
import { channelsOfCommunity } from './channelIndex'
import type { GatewayState } from './store'
import { hasUnread, sumChannelUnread, type UnreadState } from './unread'

const unknownName = () => (shownLanguage() === 'en' ? 'Unknown user' : 'Bilinmeyen kullanıcı')
const TYPES_WITHOUT_MESSAGES: ReadonlySet<Channel['type']> = new Set(['CATEGORY', 'VOICE', 'STAGE'])

// ── Unread ──────────────────────────────────────────────────────────────────────────────────────────────────────────

/** When the mute ends: in ms since 1970, Infinity for one without end, 0 when there is none. */
export function mutedUntil(setting: Pick<NotificationSetting, 'muted' | 'muteUntil'> | null | undefined): number {
  if (!setting?.muted) return 0
  return setting.muteUntil ? Date.parse(setting.muteUntil) : Number.POSITIVE_INFINITY
}

export function selectIsMuted(state: GatewayState, targetId: Snowflake): boolean {
  return mutedUntil(state.notificationSettings[targetId]) > Date.now()
}

const unreadStates = new Map<string, UnreadState>()

/** One object for equal values, so that store hooks can select an unread state. */
function unreadState(unread: boolean, mentions: number): UnreadState {
  const key = `${unread}:${mentions}`
  let state = unreadStates.get(key)
  if (!state) {
    state = Object.freeze({ unread, mentions })
    unreadStates.set(key, state)
  }
  return state
}

export function selectChannelUnread(state: GatewayState, channelId: Snowflake): UnreadState {
  const channel = state.channels[channelId] ?? state.privateChannels[channelId]
  const readState = state.readStates[channelId]
  return unreadState(hasUnread(channel?.lastMessageId, readState), readState?.mentionCount ?? 0)
}

interface CommunitySummary {
  readStates: Record<Snowflake, ReadState>
  notificationSettings: Record<Snowflake, NotificationSetting>
  /** Mutes end by time alone, without any event. */
  validUntil: number
  unread: UnreadState
}

const summaries = new WeakMap<readonly Channel[], CommunitySummary>()

/** Unread state of a whole community. Cheap to ask at every event: it is counted again only when something moved. */
export function selectCommunityUnread(state: GatewayState, communityId: Snowflake): UnreadState {
  const { readStates, notificationSettings } = state
  const channels = channelsOfCommunity(state.channels, communityId)
  const now = Date.now()
  const known = summaries.get(channels)
  if (
    known?.readStates === readStates &&
    known.notificationSettings === notificationSettings &&
    now < known.validUntil
  ) {
    return known.unread
  }

  let validUntil = Number.POSITIVE_INFINITY
  const isMuted = (targetId: Snowflake | null) => {
    const until = targetId === null ? 0 : mutedUntil(notificationSettings[targetId])
    if (until <= now || Number.isNaN(until)) return false
    validUntil = Math.min(validUntil, until)
    return true
  }
  const communityMuted = isMuted(communityId)
  const listed = channels.map(({ id, type, parentId, lastMessageId }) => ({
    id,
    visible: !TYPES_WITHOUT_MESSAGES.has(type),
    muted: communityMuted || isMuted(id) || isMuted(parentId),
    lastMessageId,
  }))
  const { unread, mentions } = sumChannelUnread(listed, readStates)
  const result = unreadState(unread, mentions)
  summaries.set(channels, { readStates, notificationSettings, validUntil, unread: result })
  return result
}

/** How many conversations have something unread. A muted one counts only for its mentions, as in the list. */
export function selectUnreadDmCount(state: GatewayState): number {
  let count = 0
  for (const { id, lastMessageId } of Object.values(state.privateChannels)) {
    const readState = state.readStates[id]
    if (hasUnread(lastMessageId, readState) && (readState?.mentionCount || !selectIsMuted(state, id))) count += 1
  }
  return count
}

// ── People ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export function selectDisplayName(state: GatewayState, communityId: Snowflake | null, userId: Snowflake): string {
  const member = communityId ? state.members[communityId]?.[userId] : undefined
  const own = communityId ? state.communities[communityId]?.member : undefined
  return (
    member?.nickname ||
    (own?.user.id === userId && own.nickname) ||
    state.users[userId]?.displayName ||
    member?.user.displayName ||
    unknownName()
  )
}

/** The first of the highest roles that are known, not @everyone and accepted. */
export function highestRole(
  roles: Readonly<Record<Snowflake, Role>>,
  roleIds: readonly Snowflake[],
  accept: (role: Role) => boolean = () => true,
): Role | null {
  let highest: Role | null = null
  for (const id of roleIds) {
    const role = roles[id]
    if (!role || role.isEveryone || !accept(role)) continue
    if (!highest || role.position > highest.position) highest = role
  }
  return highest
}

export function selectRoleColor(
  state: Pick<GatewayState, 'roles'>,
  _communityId: Snowflake,
  roleIds: readonly Snowflake[],
): string | null {
  return highestRole(state.roles, roleIds)?.color ?? null
}

export function roleIconOf(
  roles: Readonly<Record<Snowflake, Role>>,
  roleIds: readonly Snowflake[],
): { src: string; label: string } | null {
  const role = highestRole(roles, roleIds, ({ iconUrl }) => !!iconUrl)
  return role && { src: role.iconUrl!, label: role.name }
}

export function presenceStatus(presence: UserPresence | null | undefined): ShownStatus {
  if (presence?.activities.some(({ type }) => type === 'streaming')) return 'streaming'
  return presence?.status ?? 'offline'
}

function shownActivity(presence: UserPresence | undefined): ActivityView | null {
  const activity = presence?.activities[0]
  if (activity) {
    const { type, name, detail = null, startedAt = null } = activity
    return { type, name, detail, startedAt }
  }
  const custom = presence?.customStatus
  if (!custom) return null
  const name = [custom.emoji, custom.text].filter(Boolean).join(' ')
  return { type: 'custom', name, detail: null, startedAt: null }
}

/** Builds a new record at every call: select user and presence from the store, and memoise this outside of the selector. */
export function selectPersonView(
  state: Pick<GatewayState, 'presences'>,
  user: User | null | undefined,
  options: Partial<Pick<PersonView, 'roleColor' | 'roleIcon'>> & { nickname?: string | null } = {},
): PersonView {
  if (!user) return { id: 'unknown', name: unknownName() }
  const presence = state.presences[user.id]
  return {
    ...toBasicPersonView(user, options.nickname),
    status: presenceStatus(presence),
    activity: shownActivity(presence),
    roleColor: options.roleColor ?? null,
    roleIcon: options.roleIcon ?? null,
    bot: user.bot,
  }
}

export function toBasicPersonView(
  user: Pick<User, 'id' | 'username' | 'displayName' | 'avatarUrl' | 'avatarArt'>,
  name?: string | null,
): PersonView {
  return {
    id: user.id,
    name: name || user.displayName,
    handle: user.username,
    avatar: { src: user.avatarUrl, art: user.avatarArt },
  }
}

const communityViews = new WeakMap<StoredCommunity, CommunityView>()

export function toCommunityView(community: StoredCommunity): CommunityView {
  let view = communityViews.get(community)
  if (!view) {
    view = {
      id: community.id,
      name: community.name,
      icon: { src: community.iconUrl, art: community.iconArt },
      banner: { src: community.bannerUrl, art: community.bannerArt },
      verified: community.verified,
      memberCount: community.memberCount,
      onlineCount: community.onlineCount,
    }
    communityViews.set(community, view)
  }
  return view
}
