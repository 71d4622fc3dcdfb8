import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useCallback } from 'react'
import { useNavigate } from 'react-router'
import { stillHere } from '../routes/stillHere'
import { callUser } from './calls'
import { openDm, useSocialErrorText } from './conversations'

/** The person chosen last: of two quick clicks on a slow connection, the first must lead nowhere. */
let latestWish: Snowflake | null = null

/**
 * Returns the function that opens the conversation with a person, also to call them there. It opens nothing if the user
 * has gone elsewhere or chosen somebody else meanwhile.
 */
export function useOpenConversation(): (userId: Snowflake, options?: { call?: 'voice' | 'video' }) => Promise<void> {
  const navigate = useNavigate()
  const { toast } = useToast()
  const errorText = useSocialErrorText()
  return useCallback(
    async (userId, { call } = {}) => {
      const isHere = stillHere()
      latestWish = userId
      try {
        const channelId = call ? await callUser(userId, { video: call === 'video' }) : (await openDm(userId)).id
        if (isHere() && latestWish === userId) void navigate(`/messages/${channelId}`)
      } catch (error) {
        toast({ id: 'open-conversation', tone: 'error', title: errorText(error) })
      }
    },
    [navigate, toast, errorText],
  )
}
