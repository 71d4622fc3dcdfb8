/** Updates cached community data by gateway events, and leaves pages of places that are gone. */

import type { CommunitySummary } from '@kelva/contract/communities'
import type { GatewayEvents } from '@kelva/contract/gatewayEvents'
import type { Snowflake } from '@kelva/contract/records'
import { type ToastOptions, useToast } from '@kelva/ui'
import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { useSessionStore } from '../core/account/session'
import { communityKeys, useMyCommunities, writeChannelFollow } from '../core/communities/communities'
import { defaultChannel, locallyDeletedChannels } from '../core/communities/communityChannels'
import { placeOfPath } from '../core/communities/communityLinks'
import { type HomeRefetchTimers, scheduleHomeRefetch } from '../core/communities/home'
import { useModalStore } from '../core/frame/shellStores'
import { type EventListeners, onEvents } from '../core/gateway/gateway'
import { changeGatewayState, useGatewayStore } from '../core/realtime/store'
import { gatherRefetches } from '../core/server/gatherRefetches'
import { ensureNamespaces, i18n } from '../core/texts/i18n'

const BURST_MS = 150

interface SyncContext {
  cache: QueryClient
  /** Marks entries old and fetches those in use again. */
  refresh: (...keys: (readonly unknown[])[]) => void
  /** The same for long lists: a burst of changes causes only a few refetches. */
  refreshLists: (...keys: (readonly unknown[])[]) => void
  /** The same for bursts that are over in a moment, after which the newest state must be there. */
  refreshBurst: (key: readonly unknown[]) => void
  /** Gathers a burst of changes into one refetch of the community's home page. */
  refreshHomeSoon: (communityId: Snowflake) => void
  /** Keeps the names of deleted communities, since the event of a deletion has no name. */
  names: ReadonlyMap<Snowflake, string>
  currentPath: () => string
  /** Replaces the page of a place that is gone. */
  replacePage: (path: string) => void
  /** Shows a text of the `community` namespace. */
  notify: (options: Pick<ToastOptions, 'id' | 'tone'>, key: string, values?: Record<string, string>) => void
}

const GONE_REASONS = ['deleted', 'left', 'kicked', 'banned', 'suspended']

interface InCommunity {
  communityId: Snowflake
}

/** Conversations and their calls have the same events as communities. */
interface MaybePrivate {
  communityId: Snowflake | null
}

function cacheListeners(context: SyncContext): EventListeners {
  const { cache, refresh, refreshLists, refreshBurst, refreshHomeSoon } = context

  const onMember =
    (changesHome: boolean) =>
    ({ communityId, user }: GatewayEvents['COMMUNITY_MEMBER_REMOVE']) => {
      refresh(communityKeys.member(communityId, user.id))
      refreshLists(communityKeys.membersAll(communityId), communityKeys.roles(communityId))
      if (user.id === useSessionStore.getState().me?.id) refresh(communityKeys.home(communityId))
      else if (changesHome) refreshHomeSoon(communityId)
    }
  /** A new or moved role changes the places of all others, and each change comes as an event of its own. */
  const onRole = ({ communityId }: InCommunity) => refreshBurst(communityKeys.roles(communityId))
  const onBan = ({ communityId }: InCommunity) => refresh(communityKeys.bans(communityId))
  const onInvite = ({ communityId }: InCommunity) => refresh(communityKeys.invites(communityId))
  const onChannel = ({ id, communityId }: MaybePrivate & { id: Snowflake }) => {
    if (!communityId) return
    refresh(communityKeys.channel(id))
    refreshHomeSoon(communityId)
  }
  /** Messages, calls and events appear on the home page, if anybody has opened it. */
  const onActivity = ({ communityId }: MaybePrivate) => {
    if (communityId && cache.getQueryState(communityKeys.home(communityId))) refreshHomeSoon(communityId)
  }

  /** These events do not name the community, and threads are not among the known channels: then any may be meant. */
  const onChangedMessage = ({ channelId }: { channelId: Snowflake }) => {
    const { channels, privateChannels, communities } = useGatewayStore.getState()
    if (channelId in privateChannels) return
    const known = channels[channelId]?.communityId
    for (const communityId of known ? [known] : Object.keys(communities)) onActivity({ communityId })
  }

  return {
    // No event reports what happened since the last session ended.
    READY: () => refresh(communityKeys.all),
    COMMUNITY_UPDATE: ({ id }) => refresh(communityKeys.detail(id), communityKeys.home(id)),
    COMMUNITY_CREATE: () => outdateMine(cache),
    COMMUNITY_DELETE: (gone) => leaveCommunity(gone, context),
    COMMUNITY_MEMBER_ADD: onMember(true),
    COMMUNITY_MEMBER_UPDATE: onMember(false),
    COMMUNITY_MEMBER_REMOVE: onMember(true),
    COMMUNITY_ROLE_CREATE: onRole,
    COMMUNITY_ROLE_UPDATE: onRole,
    COMMUNITY_ROLE_DELETE: onRole,
    COMMUNITY_BAN_ADD: onBan,
    COMMUNITY_BAN_REMOVE: onBan,
    AUDIT_LOG_ENTRY_CREATE: ({ communityId }) => refreshLists(communityKeys.auditAll(communityId)),
    INVITE_CREATE: onInvite,
    INVITE_DELETE: onInvite,
    CHANNEL_FOLLOW_UPDATE: ({ communityId, channelId, hidden }) =>
      writeChannelFollow(cache, communityId, channelId, hidden),
    CHANNEL_CREATE: onChannel,
    CHANNEL_UPDATE: onChannel,
    CHANNEL_DELETE: (gone) => leaveChannel(gone, context),
    MESSAGE_CREATE: onActivity,
    MESSAGE_UPDATE: onChangedMessage,
    MESSAGE_DELETE: onChangedMessage,
    MESSAGE_DELETE_BULK: onChangedMessage,
    VOICE_STATE_UPDATE: onActivity,
    EVENT_CREATE: onActivity,
    EVENT_UPDATE: onActivity,
    EVENT_DELETE: onActivity,
  }
}

/**
 * The list of the user's communities is loaded again whenever it is opened. Here only its counts are used: a new
 * community brings its own, and those of the others are read every minute.
 */
const outdateMine = (cache: QueryClient) =>
  void cache.invalidateQueries({ queryKey: communityKeys.mine, refetchType: 'none' })

/** A dialog is useless once its community is gone. Only the one for leaving stays, until its own answer. */
function closeDialogOf(communityId: Snowflake): void {
  const { modal, close } = useModalStore.getState()
  if (modal && 'communityId' in modal && modal.communityId === communityId && modal.kind !== 'leave') close()
}

function leaveCommunity({ id, reason = '' }: GatewayEvents['COMMUNITY_DELETE'], context: SyncContext): void {
  const { cache, names, currentPath, replacePage, notify } = context
  cache.removeQueries({ queryKey: communityKeys.community(id) })
  outdateMine(cache)
  closeDialogOf(id)
  if (placeOfPath(currentPath()).communityId === id) replacePage('/home')
  const tone = reason === 'left' ? 'success' : 'warning'
  // A reason that this version does not know is some way of being removed.
  const text = GONE_REASONS.includes(reason) ? reason : 'kicked'
  notify({ id: `gone-${id}`, tone }, `gone.${text}`, { name: names.get(id) ?? '' })
}

function leaveChannel({ id, communityId }: GatewayEvents['CHANNEL_DELETE'], context: SyncContext): void {
  const { cache, refreshHomeSoon, currentPath, replacePage, notify } = context
  cache.removeQueries({ queryKey: communityKeys.channel(id) })
  if (!communityId) return
  refreshHomeSoon(communityId)
  const wasDeletedHere = locallyDeletedChannels.delete(id)
  const place = placeOfPath(currentPath())
  if (place.communityId !== communityId || place.channelId !== id) return
  const next = defaultChannel(communityId)
  replacePage(next ? `/c/${communityId}/${next.id}` : `/c/${communityId}`)
  if (!wasDeletedHere) notify({ id: `channel-gone-${id}`, tone: 'warning' }, 'channelGone')
}

/** Takes the counts of the REST list, which are more complete than single events about who is online. */
function writeCounts(counted: readonly CommunitySummary[]) {
  changeGatewayState((change) => {
    for (const { id, ...counts } of counted) {
      const community = change.state.communities[id]
      if (!community) continue
      const { onlineCount = community.onlineCount, memberCount = community.memberCount } = counts
      if (onlineCount === community.onlineCount && memberCount === community.memberCount) continue
      change.put('communities', id, { ...community, onlineCount, memberCount })
    }
  })
}

export function CommunityCacheSync() {
  const cache = useQueryClient()
  const { toast } = useToast()
  const navigate = useNavigate()
  const { pathname } = useLocation()
  const latest = useRef({ navigate, pathname })
  useEffect(() => {
    latest.current = { navigate, pathname }
  })

  const { data: counted } = useMyCommunities(useGatewayStore((state) => state.ready))
  useEffect(() => {
    if (counted) writeCounts(counted)
  }, [counted])

  useEffect(() => {
    const names = new Map<Snowflake, string>()
    const learnNames = () => {
      for (const { id, name } of Object.values(useGatewayStore.getState().communities)) names.set(id, name)
    }
    learnNames()
    const stopNames = useGatewayStore.subscribe((state, previous) => {
      if (state.communities !== previous.communities) learnNames()
    })

    const homeRefetches: HomeRefetchTimers = new Map()
    const lists = gatherRefetches(cache)
    const bursts = gatherRefetches(cache, BURST_MS)
    const context: SyncContext = {
      cache,
      refresh(...keys) {
        for (const queryKey of keys) void cache.invalidateQueries({ queryKey })
      },
      refreshLists(...keys) {
        for (const queryKey of keys) lists.refetch(queryKey)
      },
      refreshBurst: bursts.refetch,
      refreshHomeSoon: (communityId) => scheduleHomeRefetch(cache, homeRefetches, communityId),
      names,
      currentPath: () => latest.current.pathname,
      replacePage: (path) => void latest.current.navigate(path, { replace: true }),
      notify(options, key, values) {
        void ensureNamespaces(['community']).then(() =>
          toast({ ...options, title: i18n.t(key, { ...values, ns: 'community' }) }),
        )
      },
    }
    const stopEvents = onEvents(cacheListeners(context))
    return () => {
      stopNames()
      stopEvents()
      lists.stop()
      bursts.stop()
      for (const timer of homeRefetches.values()) clearTimeout(timer)
    }
  }, [cache, toast])
  return null
}
