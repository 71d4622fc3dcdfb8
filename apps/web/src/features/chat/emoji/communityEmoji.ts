/** The emoji of the user's communities, as the pickers offer them. */

import type { Emoji, Snowflake, StoredCommunity } from '@kelva/contract/records'
import type { EmojiCategory, EmojiItem } from '@kelva/ui'
import { selectHasChannelPermission } from '../../../core/realtime/permissions'
import type { GatewayState } from '../../../core/realtime/store'
import { currentLanguage, i18n } from '../../../core/texts/i18n'
import { COMMUNITY_EMOJI_PREFIX } from './reactionKeys'

interface Section {
  name: string
  roleIds: readonly Snowflake[]
  category: EmojiCategory
}

// There can be thousands of emoji, and several events a second: a section is kept until something in it changes, and so
// is what the search knows of its emoji.
const sections = new WeakMap<readonly Emoji[], Map<string, Section>>()

function sectionOf({ id, name, emojis, member }: StoredCommunity, lockedHere: boolean): EmojiCategory {
  const key = `${lockedHere} ${currentLanguage()}`
  const known = sections.get(emojis) ?? new Map<string, Section>()
  sections.set(emojis, known)
  const before = known.get(key)
  if (before?.name === name && before.roleIds === member.roleIds) return before.category

  const lockReason = (emoji: Emoji): string | undefined => {
    const hasRole = emoji.roleIds.length === 0 || emoji.roleIds.some((roleId) => member.roleIds.includes(roleId))
    if (!hasRole) return i18n.t('chat:emoji.lockedRoles')
    return lockedHere ? i18n.t('chat:emoji.lockedExternal') : undefined
  }
  const category: EmojiCategory = {
    id: `community-${id}`,
    label: name,
    icon: 'communities',
    emojis: emojis.map((emoji): EmojiItem => {
      const lockedReason = lockReason(emoji)
      return {
        id: COMMUNITY_EMOJI_PREFIX + emoji.id,
        name: emoji.name,
        src: emoji.url,
        keywords: [name],
        locked: lockedReason !== undefined,
        lockedReason,
      }
    }),
  }
  known.set(key, { name, roleIds: member.roleIds, category })
  return category
}

/**
 * One section for each community that has emoji, the current one first. In a channel where the user may not use those
 * of other communities, these are locked. For a thread, pass its parent channel.
 */
export function selectCommunityEmoji(
  state: GatewayState,
  communityId: Snowflake | undefined,
  channelId: Snowflake | undefined,
): EmojiCategory[] {
  const others = state.communityOrder.filter((id) => id !== communityId)
  const order = communityId ? [communityId, ...others] : others
  const externalLocked =
    !!communityId && !!channelId && !selectHasChannelPermission(state, channelId, 'USE_EXTERNAL_EMOJIS')
  return order.flatMap((id) => {
    const community = state.communities[id]
    return community && community.emojis.length > 0 ? sectionOf(community, externalLocked && id !== communityId) : []
  })
}
