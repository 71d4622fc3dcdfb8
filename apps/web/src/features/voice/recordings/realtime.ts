import type { Snowflake } from '@kelva/contract/records'
import { useEffect } from 'react'
import { onEvents } from '../../../core/gateway/gateway'
import { useAfterReady } from '../../../core/gateway/useReady'
import { refreshRecordings } from './api'

/** Updates the lists of a community while a screen shows one. */
export function useRecordingUpdates(communityId: Snowflake): void {
  useAfterReady(() => void refreshRecordings(communityId))
  useEffect(
    () =>
      onEvents({
        VOICE_RECORDING_UPDATE(update) {
          if (update.communityId === communityId) void refreshRecordings(communityId)
        },
        NOTIFICATION_CREATE({ type, community }) {
          const isAboutOne = type === 'RECORDING_READY' || type === 'RECORDING_FAILED'
          if (isAboutOne && community?.id === communityId) void refreshRecordings(communityId)
        },
      }),
    [communityId],
  )
}
