/*
 * Builds reaction chips in two steps: the store selector looks up pictures and names as one flat
 * list, and the memo cuts that list back into reactions.
 */
import type { MessageReaction } from '@kelva/contract/records'
import type { ReactionItem } from '@kelva/ui'
import { useMemo } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { useGatewayStore } from '../../../core/realtime/store'
import { parseReactionKey } from '../emoji/reactionKeys'
import { useMarkdownEnv } from '../markdown/markdownEnv'

/** The reactions of a message as chips, with the pictures and names that are known. */
export function useReactionItems(reactions: readonly MessageReaction[]): ReactionItem[] {
  const env = useMarkdownEnv()
  // The list is flat because useShallow compares entry by entry; nested arrays would be new on
  // each run and count as a change.
  const looked = useGatewayStore(
    useShallow(() =>
      reactions.flatMap(({ emoji, sample }) => {
        const { native, ...own } = parseReactionKey(emoji)
        const picture = native === undefined && 'id' in own ? env.resolveEmoji(own.id) : undefined
        // Unknown pictures and names keep their slot as undefined, since the slicing below counts
        // on 1 + sample.length entries per reaction.
        return [picture, ...sample.map((id) => env.resolveUser(id)?.name)]
      }),
    ),
  )
  return useMemo(() => {
    let position = 0
    return reactions.map(({ emoji: key, count, me, sample }): ReactionItem => {
      // With samples of 2 and 1, the first reaction takes entries 0 to 2 and the second 3 to 4.
      const [picture, ...names] = looked.slice(position, position + 1 + sample.length)
      position += 1 + sample.length
      const parsed = parseReactionKey(key)
      const label = parsed.native ?? `:${parsed.name}:`
      return {
        key,
        emoji: picture ? <img className="qv-emoji" src={picture} alt="" /> : label,
        count,
        mine: me,
        users: names.filter((name) => name !== undefined),
        label,
      }
    })
  }, [reactions, looked])
}
