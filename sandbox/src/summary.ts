/** Identifiers of the world by name, so that a test can say what it means. */
import type { Snowflake } from '@kelva/contract/records'
import type { World } from './state'

export interface SandboxSummary {
  users: Record<string, Snowflake>
  communities: Record<
    string,
    { id: Snowflake; slug: string } & Record<'channels' | 'boards' | 'events', Record<string, Snowflake>>
  >
  /**
   * A list, because a conversation is found by who is in it and not by a name. `members` holds
   * usernames in the order of the conversation's `memberIds`.
   */
  conversations: { id: Snowflake; members: string[] }[]
  /** What the market sells, by its code. */
  items: Record<string, Snowflake>
  /** Quests by their Turkish title. */
  quests: Record<string, Snowflake>
  /** Running salons, by the name of their channel. */
  salons: Record<string, Snowflake>
}

/**
 * Each record is built from pairs of name and identifier. When two entries share a name, the later
 * one wins, so a test can only reach records whose names differ. Salons that have ended are
 * dropped first, so that an old one cannot take the place of a running one in the same channel.
 */
export function sandboxSummary(world: World): SandboxSummary {
  const accounts = [...world.accounts.values()]
  return {
    users: Object.fromEntries(accounts.map(({ user }) => [user.username, user.id])),
    communities: Object.fromEntries(
      [...world.communities.values()].map(({ id, name, slug }) => {
        const channels = Object.fromEntries(world.channelsOf(id).map((channel) => [channel.name, channel.id]))
        // Boards and events lie in maps for the whole world, so the outer `id` picks those of this
        // community. `flatMap` removes one level of array: `[[name, id]]` leaves one pair, and
        // `[]` leaves nothing.
        const own = (records: Map<Snowflake, { id: Snowflake; name: string; communityId: Snowflake }>) =>
          Object.fromEntries(
            [...records.values()].flatMap((one) => (one.communityId === id ? [[one.name, one.id]] : [])),
          )
        return [name, { id, slug, channels, boards: own(world.boards), events: own(world.events) }]
      }),
    ),
    conversations: [...world.conversations.values()].map(({ id, memberIds }) => ({
      id,
      members: memberIds.map((memberId) => world.accounts.get(memberId)?.user.username ?? ''),
    })),
    items: Object.fromEntries([...world.economy.items.values()].map(({ sku, id }) => [sku, id])),
    quests: Object.fromEntries([...world.economy.quests.values()].map(({ title, id }) => [title.tr, id])),
    salons: Object.fromEntries(
      [...world.salons.values()]
        .filter(({ endedAt }) => !endedAt)
        .map(({ id, channelId }) => [world.channels.get(channelId)?.name ?? '', id]),
    ),
  }
}
