/** The answer of a search, and the rules for showing it. */

import type { Attachment, Channel, ServerMessage, Snowflake, User } from '@kelva/contract/records'
import type { TextRange } from '@kelva/ui'
import { threadPath } from '../../../core/communities/threadPath'
import { isThread } from '../../../core/realtime/permissions'

/** Nothing beyond this many results can be reached. */
export const SEARCH_RESULT_CAP = 1000
export const SEARCH_PAGE_SIZE = 25
const SNIPPET_LENGTH = 280

/** The channel of a hit. Conversations have no community, and only group conversations have a name. */
export type HitChannel = Pick<Channel, 'type' | 'communityId' | 'parentId'> & { name?: string | null }
export type HitChannels = Readonly<Record<Snowflake, HitChannel | undefined>>

export interface MessageHits {
  messages: ServerMessage[]
  total: number
  channels: HitChannels
  /** The folded words that the server looked for. */
  tokens: string[]
}

export interface FileHit {
  attachment: Pick<Attachment, 'id' | 'filename' | 'size' | 'url'>
  channelId: Snowflake
  messageId: Snowflake
  communityId: Snowflake | null
  createdAt: string
}

export interface FileHits {
  files: FileHit[]
  total: number
  channels: HitChannels
}

export interface PersonHit {
  user: User
  friend: boolean
  mutualCommunityIds: Snowflake[]
}

export interface CommunityHit {
  id: Snowflake
  name: string
  iconUrl: string | null
  iconArt: string | null
  memberCount: number
}

export interface ChannelHit {
  id: Snowflake
  type: Channel['type']
  name: string
  parentId: Snowflake | null
  communityId: Snowflake
  communityName: string
}

/** Neighbouring hits of one channel share a heading; the order of the server is kept. */
export function groupHitsByChannel<Hit extends { channelId: Snowflake }>(hits: readonly Hit[]): Hit[][] {
  const groups: Hit[][] = []
  for (const hit of hits) {
    const last = groups.at(-1)
    if (last?.[0]?.channelId === hit.channelId) last.push(hit)
    else groups.push([hit])
  }
  return groups
}

interface HitPlace {
  messageId: Snowflake
  channelId: Snowflake
  communityId: Snowflake | null
}

/** The address that shows a hit in its conversation. */
export function searchHitPath({ messageId, channelId, communityId }: HitPlace, channels: HitChannels): string {
  const channel = channels[channelId]
  const community = communityId ?? channel?.communityId
  if (!community) return `/messages/${channelId}/${messageId}`
  // Ordinary channels have a parent too: their category.
  return channel && isThread(channel) && channel.parentId
    ? threadPath(community, channel.parentId, channelId, { messageId })
    : `/c/${community}/${channelId}/${messageId}`
}

/** The part of a long text around its first range. */
export function clipSnippet(
  text: string,
  ranges: readonly TextRange[],
  max = SNIPPET_LENGTH,
): { text: string; ranges: TextRange[] } {
  if (text.length <= max) return { text, ranges: [...ranges] }
  const wanted = (ranges[0]?.[0] ?? 0) - Math.floor(max / 4)
  const start = withoutHalf(text, Math.min(Math.max(0, wanted), text.length - max))
  const end = withoutHalf(text, start + max)
  const lead = start > 0 ? '…' : ''
  const shift = lead.length - start
  return {
    text: `${lead}${text.slice(start, end)}${end < text.length ? '…' : ''}`,
    ranges: ranges
      .map(([from, to]): TextRange => [Math.max(from, start) + shift, Math.min(to, end) + shift])
      .filter(([from, to]) => to > from),
  }
}

/** Moves a cut out of the middle of a character that takes two code units. */
function withoutHalf(text: string, index: number): number {
  const isInside = /[\uDC00-\uDFFF]/.test(text.charAt(index)) && /[\uD800-\uDBFF]/.test(text.charAt(index - 1))
  return isInside ? index - 1 : index
}

/** A total as it is shown; results beyond the cap are only hinted at. */
export function cappedTotal(total: number): string {
  return total >= SEARCH_RESULT_CAP ? `${SEARCH_RESULT_CAP}+` : String(total)
}
