/** The sidebar's view of a community's channels. */
import { hasPermission, PERMISSION_FLAGS } from '@kelva/contract/permissions'
import type { Channel, Role, Snowflake, StoredCommunity } from '@kelva/contract/records'
import { channelsOfCommunity } from './channelIndex'
import { hasCommunityPermission, isPreviewingRoles, isThread, selectChannelPermissions } from './permissions'
import type { GatewayState, RolePreview } from './store'

export interface ChannelTree {
  /** Channels without a category. */
  loose: readonly Channel[]
  categories: readonly { category: Channel; channels: readonly Channel[] }[]
}

interface CachedTree {
  tree: ChannelTree
  /** What the tree depends on beside the channels while roles are previewed. */
  preview: { roles: Record<Snowflake, Role>; community: StoredCommunity | undefined; of: RolePreview } | null
}

const trees = new WeakMap<readonly Channel[], CachedTree>()

/**
 * The channels in sidebar order, with categories; during a role preview only what the previewed roles would see.
 * The tree keeps its identity until something in it changes, so a store hook can select it.
 */
export function selectChannelTree(state: GatewayState, communityId: Snowflake): ChannelTree {
  const all = channelsOfCommunity(state.channels, communityId)
  const community = state.communities[communityId]
  const preview = isPreviewingRoles(state, communityId)
    ? { roles: state.roles, community, of: state.rolePreview! }
    : null
  const known = trees.get(all)
  if (known && isSamePreview(known.preview, preview)) return known.tree

  const listed = all.filter((channel) => !isThread(channel))
  const tree = buildTree(preview ? filterChannelsForPreview(state, communityId, listed) : listed)
  trees.set(all, { tree, preview })
  return tree
}

function isSamePreview(a: CachedTree['preview'], b: CachedTree['preview']): boolean {
  return a?.roles === b?.roles && a?.community === b?.community && a?.of === b?.of
}

function buildTree(channels: readonly Channel[]): ChannelTree {
  const sorted = channels.toSorted((a, b) => a.position - b.position || (a.id < b.id ? -1 : a.id > b.id ? 1 : 0))
  const loose: Channel[] = []
  const categories = new Map<Snowflake, { category: Channel; channels: Channel[] }>()
  for (const category of sorted) {
    if (category.type === 'CATEGORY') categories.set(category.id, { category, channels: [] })
  }
  for (const channel of sorted) {
    if (channel.type === 'CATEGORY') continue
    if (channel.parentId) categories.get(channel.parentId)?.channels.push(channel)
    else loose.push(channel)
  }
  return { loose, categories: [...categories.values()] }
}

/** Leaves what a previewed member would see. Empty categories stay for those who could fill them. */
export function filterChannelsForPreview(
  state: GatewayState,
  communityId: Snowflake,
  channels: readonly Channel[],
): Channel[] {
  const visible = channels.filter(
    ({ id, type }) =>
      type === 'CATEGORY' || hasPermission(selectChannelPermissions(state, id), PERMISSION_FLAGS.VIEW_CHANNEL),
  )
  if (hasCommunityPermission(state, communityId, 'MANAGE_CHANNELS')) return visible
  const parents = new Set(visible.map((channel) => channel.parentId))
  return visible.filter((channel) => channel.type !== 'CATEGORY' || parents.has(channel.id))
}
