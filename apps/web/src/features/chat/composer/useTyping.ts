import { GatewayOp } from '@kelva/contract/protocol'
import type { Snowflake } from '@kelva/contract/records'
import { useRef } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { gateway } from '../../../core/gateway/gateway'
import { useMissingMembers } from '../../../core/people/useMissingMembers'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectDisplayName } from '../../../core/realtime/views'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useMessageStore } from '../messages/messageStore'

const SIGNAL_INTERVAL_MS = 8000
const NOBODY: Snowflake[] = []

/** The names of the others who are writing in a conversation. */
export function useTypingNames(channelId: Snowflake, communityId: Snowflake | undefined): string[] {
  const { t } = useI18nNamespace('chat')
  const others = useGatewayStore(
    useShallow((state) => {
      const typing = state.typing[channelId]
      if (!typing) return NOBODY
      const now = Date.now()
      return Object.keys(typing).filter((id) => id !== state.me?.id && typing[id]! > now)
    }),
  )
  // Somebody may write here for the first time.
  useMissingMembers(communityId, others)
  return useGatewayStore(
    useShallow((state) =>
      others.map((id) => {
        if (communityId) return selectDisplayName(state, communityId, id)
        const user = state.users[id] ?? useMessageStore.getState().authors[id]
        return user?.displayName ?? t('markdown.unknownUser')
      }),
    ),
  )
}

/** Reports to the others that the user is writing, but not at every key. */
export function useTypingSignal(channelId: Snowflake) {
  const last = useRef(0)
  return {
    typed(text: string) {
      // While a command is typed, nothing is signalled.
      if (!text.trim() || text.startsWith('/') || Date.now() - last.current < SIGNAL_INTERVAL_MS) return
      last.current = Date.now()
      gateway.send(GatewayOp.TYPING_START, { channelId })
    },
    /** After a message the next key signals at once. */
    sent() {
      last.current = 0
    },
  }
}
