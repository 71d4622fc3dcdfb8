/** The copy of their data that people may ask for. */

import type { DataExport, IsoTime } from '@kelva/contract/records'
import { webLink } from '@kelva/ui/index'
import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { onEvents } from '../../core/gateway/gateway'
import { API_BASE_URL } from '../../core/host/config'
import { api } from '../../core/server/api'
import { updateCachedData } from '../../core/server/cachedData'
import { queryClient } from '../../core/server/queryClient'

const POLL_MS = 10_000
/** How long the server usually asks to wait between two requests. */
const COOLDOWN_MS = 24 * 60 * 60_000

export const DATA_EXPORT_KEY = ['users', '@me', 'data-export'] as const

export interface DataExportState {
  export: DataExport | null
  nextAllowedAt: IsoTime | null
}

export const isPreparing = (dataExport: DataExport | null | undefined) =>
  dataExport?.status === 'QUEUED' || dataExport?.status === 'RUNNING'

/** The allowed addresses of the file: from the platform itself, or from elsewhere over https. */
export function downloadLink(address: string | null | undefined): string | undefined {
  if (!address || !URL.canParse(address, API_BASE_URL)) return
  const { href, origin } = new URL(address, API_BASE_URL)
  return origin === new URL(API_BASE_URL).origin ? href : webLink(href)
}

/** The latest export, followed while the server prepares it. */
export function useDataExport() {
  useEffect(
    () =>
      onEvents({
        DATA_EXPORT_UPDATE(dataExport) {
          updateCachedData<DataExportState>(queryClient, { queryKey: DATA_EXPORT_KEY }, ({ nextAllowedAt }) => ({
            nextAllowedAt,
            export: dataExport,
          }))
        },
      }),
    [],
  )
  return useQuery({
    queryKey: DATA_EXPORT_KEY,
    queryFn: ({ signal }) => api.get<DataExportState>('/users/@me/data-export', { signal }),
    refetchInterval: (query) => isPreparing(query.state.data?.export) && POLL_MS,
  })
}

export async function requestDataExport(): Promise<void> {
  const created = await api.post<DataExport>('/users/@me/data-export')
  const nextAllowedAt = new Date(Date.now() + COOLDOWN_MS).toISOString()
  updateCachedData<DataExportState>(queryClient, { queryKey: DATA_EXPORT_KEY }, () => ({
    export: created,
    nextAllowedAt,
  }))
}
