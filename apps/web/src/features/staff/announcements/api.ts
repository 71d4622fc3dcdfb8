import type { Announcement, AnnouncementContent } from '@kelva/contract/staff/announcements'
import type { AnnouncementSegment } from '@kelva/contract/staff/choices'
import type { MaybeHeld, StaffPage } from '@kelva/contract/staff/governance'
import { useQuery } from '@tanstack/react-query'
import { api } from '../../../core/server/api'
import { staffQueryKeys, useStaffPages } from '../kit'

const REFRESH_MS = 15_000
const AUDIENCE_FRESH_MS = 60_000

export const useStaffAnnouncements = () =>
  useStaffPages<StaffPage<Announcement>>({
    queryKey: staffQueryKeys.announcements,
    path: '/staff/announcements',
    refetchInterval: REFRESH_MS,
  })

/** How many people a segment holds. Nothing stands in for it: the number of another segment would be a wrong one. */
export const useAnnouncementAudience = (segment: AnnouncementSegment) =>
  useQuery({
    queryKey: staffQueryKeys.audience(segment),
    queryFn: ({ signal }) =>
      api.get<{ audience: number }>('/staff/announcements/audience', { signal, query: { segment } }),
    staleTime: AUDIENCE_FRESH_MS,
  })

export const sendAnnouncement = (body: AnnouncementContent & { reason: string }) =>
  api.post<Announcement | Required<MaybeHeld>>('/staff/announcements', body)
