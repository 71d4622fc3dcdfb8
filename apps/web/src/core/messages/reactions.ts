import type { MessageReaction, Snowflake } from '@kelva/contract/records'

/** How many people an entry names besides its count. */
const SAMPLE_SIZE = 3

/**
 * The reactions after one person added or removed one. The own reaction arrives twice, from the click and as an echo of
 * the gateway, so a change that is already there gives the same list.
 */
export function updateReactionList(
  reactions: MessageReaction[],
  emoji: string,
  userId: Snowflake,
  add: boolean,
  meId: Snowflake | null,
): MessageReaction[] {
  const own = userId === meId
  const index = reactions.findIndex((reaction) => reaction.emoji === emoji)
  const entry = reactions[index]

  if (add) {
    if (!entry) return [...reactions, { emoji, count: 1, me: own, sample: [userId] }]
    if (entry.sample.includes(userId) || (own && entry.me)) return reactions
    return reactions.with(index, {
      ...entry,
      count: entry.count + 1,
      me: entry.me || own,
      sample: [...entry.sample, userId].slice(0, SAMPLE_SIZE),
    })
  }

  if (!entry || (own && !entry.me)) return reactions
  if (entry.count <= 1) return reactions.toSpliced(index, 1)
  return reactions.with(index, {
    ...entry,
    count: entry.count - 1,
    me: entry.me && !own,
    sample: entry.sample.filter((id) => id !== userId),
  })
}
