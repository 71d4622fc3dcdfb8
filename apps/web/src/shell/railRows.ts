/** The rows of the community rail with their marks. */

import { type RailLayoutFolder, railEntries } from '@kelva/contract/railLayout'
import type { Channel, LocaleCode, Snowflake } from '@kelva/contract/records'
import type { CommunityView } from '@kelva/ui/views'
import { replaceEqualDeep } from '@tanstack/react-query'
import type { TFunction } from 'i18next'
import { useMemo } from 'react'
import { latestCommunityActivity } from '../core/communities/communityChannels'
import { folderDisplayName } from '../core/communities/folders'
import { channelsOfCommunity } from '../core/realtime/channelIndex'
import { type GatewayState, useGatewayStore } from '../core/realtime/store'
import { selectCommunityUnread, toCommunityView } from '../core/realtime/views'
import { formatRelativeTime, useNow } from '../core/texts/format'
import { isNamespaceLoaded, useI18nNamespace, useLanguage } from '../core/texts/i18n'

export interface RailEntryView {
  community: CommunityView
  unread: boolean
  mentions?: number
  /** The user sits in one of its voice channels. */
  inVoice: boolean
  /** It is the community of the open page. */
  active: boolean
  lastActivity?: string
}

export interface RailFolderView {
  folder: RailLayoutFolder
  name: string
  items: RailEntryView[]
  unread: boolean
  mentions: number
  inVoice: boolean
  active: boolean
}

/** The key, "c:" or "f:" and an identifier, also stands on the drawn element, where focus and drags find it. */
export type RailRow =
  { kind: 'community'; key: string; view: RailEntryView } | { kind: 'folder'; key: string; view: RailFolderView }

/** The data that the rows are made from. Most events change none of it. */
const SOURCES = [
  'me',
  'communities',
  'communityOrder',
  'railFolders',
  'channels',
  'readStates',
  'notificationSettings',
  'voice',
] as const satisfies (keyof GatewayState)[]

type ActivityLine = (state: GatewayState, communityId: Snowflake) => string | undefined

/** The last channel and time of a message in a community. Cached for each community until something in it changes. */
export function activityLines(t: TFunction, language: LocaleCode, now: number): ActivityLine {
  const lines = new WeakMap<readonly Channel[], { text?: string }>()
  return (state, communityId) => {
    const channels = channelsOfCommunity(state.channels, communityId)
    let line = lines.get(channels)
    if (!line) {
      const latest = latestCommunityActivity(state, communityId)
      line = latest
        ? { text: t('rail.lastActivity', { channel: latest.name, when: formatRelativeTime(latest.at, now, language) }) }
        : {}
      lines.set(channels, line)
    }
    return line.text
  }
}

/**
 * A selector for store hooks. It runs at every event, and whatever did not change keeps its identity, so that the rail
 * is rendered only when something that it shows has changed.
 */
export function railRowsSelector(
  activeCommunityId: Snowflake | null,
  activityOf: ActivityLine | null,
): (state: GatewayState) => readonly RailRow[] {
  let rows: readonly RailRow[] = []
  let last: GatewayState | undefined
  return (state) => {
    const before = last
    last = state
    if (before && SOURCES.every((key) => before[key] === state[key])) return rows
    const voiceCommunityId = ownVoiceCommunity(state)
    const viewsOf = (id: Snowflake): RailEntryView[] => {
      const community = state.communities[id]
      if (!community) return []
      const { unread, mentions } = selectCommunityUnread(state, id)
      const view: RailEntryView = {
        community: toCommunityView(community),
        unread,
        mentions: mentions || undefined,
        inVoice: id === voiceCommunityId,
        active: id === activeCommunityId,
        lastActivity: activityOf?.(state, id),
      }
      return [view]
    }
    const layout = { order: state.communityOrder, folders: state.railFolders }
    const next = railEntries(layout).flatMap((entry): RailRow[] => {
      if (entry.kind === 'community') {
        return viewsOf(entry.id).map((view) => ({ kind: 'community', key: `c:${entry.id}`, view }))
      }
      const { folder } = entry
      const items = folder.communityIds.flatMap(viewsOf)
      if (items.length === 0) return []
      const view: RailFolderView = {
        folder,
        name: folderDisplayName(state, folder),
        items,
        unread: items.some((item) => item.unread),
        mentions: items.reduce((sum, item) => sum + (item.mentions ?? 0), 0),
        inVoice: items.some((item) => item.inVoice),
        active: items.some((item) => item.active),
      }
      return [{ kind: 'folder', key: `f:${folder.id}`, view }]
    })
    rows = replaceEqualDeep(rows, next)
    return rows
  }
}

export function useRailRows(activeCommunityId: Snowflake | null = null): readonly RailRow[] {
  const { t } = useI18nNamespace('community')
  const language = useLanguage()
  const now = useNow()
  const activityOf = useMemo(
    () => (isNamespaceLoaded('community') ? activityLines(t, language, now) : null),
    [t, language, now],
  )
  return useGatewayStore(
    useMemo(() => railRowsSelector(activeCommunityId, activityOf), [activeCommunityId, activityOf]),
  )
}

/** The community in whose voice channel the user sits, perhaps on another device. */
function ownVoiceCommunity({ voice, channels, me }: GatewayState): Snowflake | null {
  if (!me) return null
  let communityId: Snowflake | null = null
  for (const channelId in voice) {
    if (voice[channelId]![me.id]) communityId = channels[channelId]?.communityId ?? communityId
  }
  return communityId
}

/** The keys from top to bottom, with the communities of folders: it differs exactly when something has moved. */
export function railOrder(rows: readonly RailRow[]): string {
  return rows
    .flatMap((row) => (row.kind === 'folder' ? [row.key, ...row.view.items.map((item) => item.community.id)] : row.key))
    .join(' ')
}
