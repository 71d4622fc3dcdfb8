import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useCallback } from 'react'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { moveVoiceMember } from './api'

/** Moves somebody to a voice channel or, with null, out of voice, and reports a failure. */
export function useVoiceMove(communityId: Snowflake): (userId: Snowflake, channelId: Snowflake | null) => void {
  const { t } = useI18nNamespace('voice')
  const { toast } = useToast()
  const errorText = useApiErrorText()
  return useCallback(
    (userId, channelId) => {
      moveVoiceMember(communityId, userId, channelId).catch((error) => {
        const title = t(channelId ? 'moderate.moveFailed' : 'moderate.disconnectFailed')
        toast({ id: `voice-move-${userId}`, tone: 'error', title, sub: errorText(error) })
      })
    },
    [communityId, t, toast, errorText],
  )
}
