import type { Snowflake } from '@kelva/contract/records'
import { useVoiceSessionStore } from '../../../core/voice/session'

/** Whether the user is in the conversation's call, or joining it. */
export const useIsInCall = (conversationId: Snowflake): boolean =>
  useVoiceSessionStore(({ channelId, status }) => channelId === conversationId && status !== 'idle')
