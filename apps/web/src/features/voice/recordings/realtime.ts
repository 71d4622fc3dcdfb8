import type { Snowflake, UserNotification } from '@kelva/contract/records'
import { useEffect } from 'react'
import { subscribeDispatch } from '../../../core/gateway/gateway'
import { useAfterReady } from '../../../core/gateway/useReady'
import { refreshRecordings } from './api'

/** Keeps the lists of a community current while a screen shows one. */
export function useRecordingUpdates(communityId: Snowflake): void {
  useAfterReady(() => void refreshRecordings(communityId))
  useEffect(
    () =>
      subscribeDispatch((event, data) => {
        if (concernsRecordings(event, data, communityId)) void refreshRecordings(communityId)
      }),
    [communityId],
  )
}

function concernsRecordings(event: string, data: unknown, communityId: Snowflake): boolean {
  if (event === 'VOICE_RECORDING_UPDATE') return (data as { communityId: Snowflake }).communityId === communityId
  if (event !== 'NOTIFICATION_CREATE') return false
  const { type, community } = data as UserNotification
  return (type === 'RECORDING_READY' || type === 'RECORDING_FAILED') && community?.id === communityId
}
