import type { Snowflake } from '@kelva/contract/records'
import type { PickedEmoji } from '@kelva/ui'

/** The prefix of a community emoji's identifier among those of the dataset. */
export const COMMUNITY_EMOJI_PREFIX = 'c:'

export type ReactionEmoji = { native: string } | { native?: undefined; name: string; id: Snowflake }

/** The server's name of an emoji in reactions: the character itself, or name:id. */
export function reactionKey({ native, name, id }: Pick<PickedEmoji, 'id' | 'name' | 'native'>): string {
  return native ?? `${name}:${id.startsWith(COMMUNITY_EMOJI_PREFIX) ? id.slice(COMMUNITY_EMOJI_PREFIX.length) : id}`
}

export function parseReactionKey(key: string): ReactionEmoji {
  const [, name, id] = /^([a-z0-9_]{2,32}):(\d{1,20})$/.exec(key) ?? []
  return name && id ? { name, id } : { native: key }
}
