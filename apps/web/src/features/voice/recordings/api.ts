/** Recordings of voice channels: their requests, and the list of a community. */

import type { RecordingPage } from '@kelva/contract/recordings'
import type { RecordingMode, Snowflake } from '@kelva/contract/records'
import { type InfiniteData, useInfiniteQuery } from '@tanstack/react-query'
import { useCallback } from 'react'
import { ApiError, api, path } from '../../../core/server/api'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { queryClient } from '../../../core/server/queryClient'
import { unlessGone } from '../../../core/server/unlessGone'
import { useI18nNamespace } from '../../../core/texts/i18n'

/** The end of a file's preparation may cause no event, so it is checked in this interval. */
const PREPARING_REFRESH_MS = 15_000

export const startRecording = (channelId: Snowflake, mode: RecordingMode) =>
  api.post(path`/channels/${channelId}/recordings`, { mode })

export const stopRecording = (id: Snowflake) => api.post(path`/recordings/${id}/stop`)

export const deleteRecording = (id: Snowflake) => unlessGone(api.delete(path`/recordings/${id}`), 'UNKNOWN_RECORDING')

/** An address that plays or downloads the file and is valid for an hour. */
export async function recordingUrl(id: Snowflake, download: boolean): Promise<string> {
  const { url } = await api.post<{ url: string }>(path`/recordings/${id}/url`, { download })
  return url
}

// ── The list ────────────────────────────────────────────────────────────────────────────────────────────────────────

/** Reads every list of the community again, whichever channel it shows. */
export function refreshRecordings(communityId: Snowflake): Promise<void> {
  return queryClient.invalidateQueries({ queryKey: ['recordings', communityId] })
}

const isBeingPrepared = (data: InfiniteData<RecordingPage> | undefined) =>
  data?.pages.some(({ recordings }) =>
    recordings.some(({ status }) => status === 'starting' || status === 'processing'),
  )

/** The recordings of a community, or of one of its channels, newest first. */
export function useRecordings(communityId: Snowflake, channelId?: Snowflake | null) {
  return useInfiniteQuery({
    queryKey: ['recordings', communityId, channelId ?? 'all'],
    queryFn: ({ pageParam: before, signal }) =>
      api.get<RecordingPage>(path`/communities/${communityId}/recordings`, { query: { channelId, before }, signal }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ next }) => next,
    refetchInterval: ({ state }) => (isBeingPrepared(state.data) ? PREPARING_REFRESH_MS : false),
  })
}

// ── Refusals ────────────────────────────────────────────────────────────────────────────────────────────────────────

function recordingErrorReason(error: unknown): string | null {
  return error instanceof ApiError ? (error.details?.reason ?? null) : null
}

/** Returns the function that explains a failure concerning recordings. */
export function useRecordingErrorText(): (error: unknown) => string {
  const { t } = useI18nNamespace('recordings')
  const apiErrorText = useApiErrorText()
  return useCallback(
    (error) => {
      const reason = recordingErrorReason(error)
      return (reason && t(`errors.${reason}`, { defaultValue: '' })) || apiErrorText(error)
    },
    [t, apiErrorText],
  )
}
