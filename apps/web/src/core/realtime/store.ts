/**
 * The page's normalised copy of what the gateway delivers. READY fills it, every later event patches it, and signing out
 * empties it.
 */

import type { GatewayEvent } from '@kelva/contract/gatewayEvents'
import type { GatewayConnectionState } from '@kelva/contract/protocol'
import type { RailLayout, RailLayoutFolder } from '@kelva/contract/railLayout'
import type {
  Channel,
  DmChannel,
  LiveRecording,
  Member,
  NotificationSetting,
  PrivateCall,
  ReadState,
  Relationship,
  Role,
  Snowflake,
  StoredCommunity,
  User,
  UserPresence,
  VoiceState,
} from '@kelva/contract/records'
import type { UserSettings } from '@kelva/contract/userSettings'
import { create } from 'zustand'
import { emptyMap, type LayeredMap, StateChange } from './change'
import { isUserMuted } from './mutedUsers'
import { applyReady, type GatewaySnapshot, mergeRailLayout, snapshotOf } from './ready'
import { reduceDispatch } from './reducer'
import { NO_UNREAD, type UnreadNotifications } from './unreadNotifications'

type ById<Value> = Record<Snowflake, Value>

export interface RolePreview {
  communityId: Snowflake
  roleIds: Snowflake[]
}

export interface GatewayState {
  connection: GatewayConnectionState
  /** True from the first READY on. */
  ready: boolean
  sessionId: string | null
  me: User | null
  settings: UserSettings | null
  users: ById<User>
  presences: ById<UserPresence>
  /** By the other user's id. */
  relationships: ById<Relationship>
  communities: ById<StoredCommunity>
  /** Community ids as the rail shows them. */
  communityOrder: Snowflake[]
  railFolders: RailLayoutFolder[]
  /** The roles of all communities. */
  roles: ById<Role>
  /** The channels of all communities, listed through `channelsOfCommunity`; conversations live in `privateChannels`. */
  channels: LayeredMap<Channel>
  privateChannels: ById<DmChannel>
  readStates: ById<ReadState>
  /** By target: a community, category or channel, or "0" for the global setting. */
  notificationSettings: ById<NotificationSetting>
  /** Channel id, then user id; calls included. */
  voice: ById<ById<VoiceState>>
  calls: ById<PrivateCall>
  /** The ongoing recording of a channel. */
  recordings: ById<LiveRecording>
  /** Channel id, then user id: when the indicator ends, in ms since 1970. */
  typing: ById<ById<number>>
  /** Community id, then user id; only members that were asked for or changed. */
  members: ById<ById<Member>>
  unreadNotifications: UnreadNotifications
  /** Set while the user looks at a community as some of its roles would. */
  rolePreview: RolePreview | null
}

/** Events that may come by the hundred a second. */
export type GatheredEvent = Extract<
  GatewayEvent,
  [name: 'PRESENCE_UPDATE' | 'COMMUNITY_MEMBER_ADD' | 'COMMUNITY_CREATE', data: unknown]
>

export interface GatewayStore extends GatewayState {
  setConnection: (connection: GatewayConnectionState) => void
  reset: () => void
  /** The data that a newly opened tab needs to catch up, or null before the first READY. */
  snapshot: () => GatewaySnapshot | null
  /** Applies one gateway event. */
  apply: (...event: GatewayEvent) => void
  /** Applies several in one write, so that whatever shows them is drawn once. */
  applyTogether: (events: readonly GatheredEvent[]) => void
}

export const INITIAL_GATEWAY_STATE: GatewayState = {
  connection: 'idle',
  ready: false,
  sessionId: null,
  me: null,
  settings: null,
  users: emptyMap(),
  presences: emptyMap(),
  relationships: emptyMap(),
  communities: emptyMap(),
  communityOrder: [],
  railFolders: [],
  roles: emptyMap(),
  channels: emptyMap() as LayeredMap<Channel>,
  privateChannels: emptyMap(),
  readStates: emptyMap(),
  notificationSettings: emptyMap(),
  voice: emptyMap(),
  calls: emptyMap(),
  recordings: emptyMap(),
  typing: emptyMap(),
  members: emptyMap(),
  unreadNotifications: NO_UNREAD,
  rolePreview: null,
}

/** Raised while a rail layout is being saved, so that the server's echo cannot undo a newer local change. */
export const pendingRailWrites = { pending: 0 }

export const useGatewayStore = create<GatewayStore>()((set, get) => ({
  ...INITIAL_GATEWAY_STATE,
  setConnection: (connection) => set((state) => (state.connection === connection ? state : { connection })),
  reset: () => set(INITIAL_GATEWAY_STATE),
  snapshot: () => snapshotOf(get()),
  apply: (...event) =>
    set((state) => {
      const [name, data] = event
      if (name === 'READY') {
        const { connection, rolePreview } = state
        return applyReady({ ...state, ...INITIAL_GATEWAY_STATE, connection, rolePreview }, data)
      }
      if (name === 'RAIL_LAYOUT_UPDATE' && pendingRailWrites.pending > 0) return state
      return reduceDispatch(state, [event], { now: Date.now(), isUserMuted })
    }),
  applyTogether: (events) => set((state) => reduceDispatch(state, events, { now: Date.now(), isUserMuted })),
}))

/** Writes into the store what no event has told, such as the user's own change before the server has answered. */
export function changeGatewayState(write: (change: StateChange) => void): void {
  useGatewayStore.setState((state) => {
    const change = new StateChange(state)
    write(change)
    return change.state
  })
}

/** Puts a rail layout into the store: the user's own change, the server's answer to it, or its rollback. */
export function applyRailLayout(layout: RailLayout): void {
  changeGatewayState((change) => mergeRailLayout(change, layout))
}
