/**
 * Which channels a community has, computed once for each `channels` map. The map is replaced at every message, so a
 * change of one channel carries the index over instead of scanning all channels again.
 */
import type { Channel, Snowflake } from '@kelva/contract/records'
import type { LayeredMap } from './change'

type Channels = LayeredMap<Channel>
type ChannelIndex = ReadonlyMap<Snowflake, readonly Channel[]>

const NO_CHANNELS: readonly Channel[] = []
const indexes = new WeakMap<Channels, ChannelIndex>()

/** The channels of a community in no particular order. The list keeps its identity until one of them changes. */
export function channelsOfCommunity(channels: Channels, communityId: Snowflake): readonly Channel[] {
  return indexOf(channels).get(communityId) ?? NO_CHANNELS
}

function indexOf(channels: Channels): ChannelIndex {
  const known = indexes.get(channels)
  if (known) return known
  const index = new Map<Snowflake, Channel[]>()
  for (const id in channels) {
    const channel = channels[id]!
    if (channel.communityId === null) continue
    const list = index.get(channel.communityId)
    if (list) list.push(channel)
    else index.set(channel.communityId, [channel])
  }
  indexes.set(channels, index)
  return index
}

/** Records that `after` differs from `before` only by `channel`, which is new or replaced its older record. */
export function carryChannelIndex(before: Channels, after: Channels, channel: Channel): void {
  const index = indexes.get(before)
  const { communityId } = channel
  if (!index || communityId === null || before === after) return
  const replaced = before[channel.id]
  if (replaced && replaced.communityId !== communityId) return
  const list = index.get(communityId) ?? NO_CHANNELS
  const next = replaced ? list.map((other) => (other === replaced ? channel : other)) : [...list, channel]
  indexes.set(after, new Map(index).set(communityId, next))
}
