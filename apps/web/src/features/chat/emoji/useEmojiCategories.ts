import type { Snowflake } from '@kelva/contract/records'
import type { EmojiCategory } from '@kelva/ui'
import { useEffect, useMemo } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { sharedModule } from '../../../core/frame/lazyCode'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectCommunityEmoji } from './communityEmoji'

const emojiLibrary = sharedModule(() => import('./emojiLibrary'), ['chat'])
const NONE: EmojiCategory[] = []

/** The search and the characters; null until they are wanted and have arrived. */
export function useEmojiLibrary(wanted: boolean) {
  useEffect(() => {
    // Without it the placeholders stay; the next picker tries again.
    if (wanted) void emojiLibrary.load().catch(() => {})
  }, [wanted])
  return emojiLibrary.useModule()
}

/** Everything that can be picked in a place: the emoji of communities, then the characters. Null while they load. */
export function useEmojiCategories(
  communityId: Snowflake | undefined,
  channelId: Snowflake | undefined,
  enabled = true,
  withCommunities = true,
): readonly EmojiCategory[] | null {
  const library = useEmojiLibrary(enabled)
  const communities = useGatewayStore(
    useShallow((state) => (enabled && withCommunities ? selectCommunityEmoji(state, communityId, channelId) : NONE)),
  )
  return useMemo(() => library && [...communities, ...library.UNICODE_CATEGORIES], [library, communities])
}
