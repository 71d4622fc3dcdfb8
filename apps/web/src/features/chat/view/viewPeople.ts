import type { MessageAuthor, Snowflake } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { useMemo } from 'react'
import { useNavigate } from 'react-router'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectDisplayName, selectRoleColor, toBasicPersonView } from '../../../core/realtime/views'
import { useLanguage } from '../../../core/texts/i18n'
import { memberOfCommunity, UNKNOWN_AUTHOR_ID } from '../list/authorViews'
import { type MarkdownEnv, markdownEnv } from '../markdown/markdownEnv'
import { useMessageStore } from '../messages/messageStore'
import type { NameOf } from '../rows/useShownName'
import type { ChatActions } from './chatActions'

/** The names of people in a conversation. Both functions read the stores when called, and stay the same objects. */
export function useViewPeople(communityId: Snowflake | undefined, unknownName: string) {
  return useMemo(() => {
    const nameOf: NameOf = (userId) => {
      if (!userId) return unknownName
      const state = useGatewayStore.getState()
      if (communityId && memberOfCommunity(state, communityId, userId)) {
        return selectDisplayName(state, communityId, userId)
      }
      const known = state.users[userId] ?? useMessageStore.getState().authors[userId]
      return known?.displayName ?? unknownName
    }
    const personOf = (author: MessageAuthor | null): PersonView => {
      if (!author) return { id: UNKNOWN_AUTHOR_ID, name: unknownName }
      const state = useGatewayStore.getState()
      const member = memberOfCommunity(state, communityId, author.id)
      return {
        ...toBasicPersonView(author, member?.nickname),
        avatar: { src: member?.avatarUrl || author.avatarUrl, art: author.avatarArt },
        roleColor: communityId && member ? selectRoleColor(state, communityId, member.roleIds) : null,
        bot: author.bot,
      }
    }
    return { nameOf, personOf }
  }, [communityId, unknownName])
}

/** What the texts of messages refer to. The same object for the life of the view, so that no text renders again. */
export function useViewEnv(communityId: Snowflake | undefined, onUserClick: ChatActions['userClick']): MarkdownEnv {
  const locale = useLanguage()
  const navigate = useNavigate()
  return useMemo(
    () =>
      markdownEnv(useGatewayStore.getState, communityId ?? null, locale, {
        // A name that opens nothing is no button.
        onUserClick,
        onChannelClick: (channelId, community) =>
          void navigate(community ? `/c/${community}/${channelId}` : `/messages/${channelId}`),
      }),
    [communityId, locale, onUserClick, navigate],
  )
}
