/** The requests of salons. Callers turn failures into messages. */
import type {
  ChannelSalon,
  FileFingerprint,
  ReadyState,
  RemotePolicy,
  Salon,
  SalonNote,
  SalonType,
  SalonView,
  WatchedEntry,
} from '@kelva/contract/cinema'
import type { MessageRecord, Snowflake } from '@kelva/contract/records'
import { api, path } from '../../core/server/api'

/** What the owner may change. */
export interface SalonPatch {
  /**
   * Each field is optional, so a caller sends just the settings that change.
   */
  remotePolicy?: RemotePolicy
  /**
   * A whole list, not one addition. Whoever adds a user should build it from the newest record,
   * through the function form of changeSalon, or two quick changes would overwrite each other.
   */
  remoteUserIds?: Snowflake[]
  duckEnabled?: boolean
  waitForAll?: boolean
  intermissionEveryMin?: number | null
  slowModeSec?: number
  plannedBreakAt?: number | null
  plannedBreakMin?: number
  openMics?: boolean
}

/**
 * The source type decides the other fields: a youtube salon must bring a sourceRef, while a local
 * file or a screen has none and may carry a title.
 */
type NewSource = { sourceType: 'youtube'; sourceRef: string } | { sourceType: 'local_file' | 'screen'; title?: string }

export type NewSalon = NewSource & {
  channelId: Snowflake
  type: SalonType
  remotePolicy: RemotePolicy
  remoteUserIds: Snowflake[]
  duckEnabled: boolean
  waitForAll: boolean
  /**
   * Unlike in SalonPatch, this must be given when a salon is opened; null is accepted, leaving it
   * out is not.
   */
  intermissionEveryMin: number | null
  name?: string
  eventId?: Snowflake
}

export interface ReadyReport {
  /**
   * The type keeps pages from reporting a mismatch themselves.
   */
  readyState: Exclude<ReadyState, 'mismatch'>
  fingerprint?: FileFingerprint
  subtitleLabel?: string | null
  durationMs?: number
}

export interface VideoCheck {
  videoId: string
  title: string
  durationMs?: number | null
}

export interface SalonReport {
  reason: 'copyright' | 'other'
  details: string
}

export interface HistoryPage {
  items: WatchedEntry[]
  total: number
}

export const cinemaApi = {
  validate: (url: string) => api.post<VideoCheck>('/cinema/youtube/validate', { url }),
  // Answers with a Salon, while get, patch, join and toScreen answer with the SalonView that
  // takeSalonView needs to fill the store.
  open: (salon: NewSalon) => api.post<Salon>('/cinema/salons', salon),
  get: (salonId: Snowflake) => api.get<SalonView>(path`/cinema/salons/${salonId}`),
  // Settings go through changeSalon, which sends one patch after the other and stores the answer.
  // A direct call would skip that queue.
  patch: (salonId: Snowflake, change: SalonPatch) => api.patch<SalonView>(path`/cinema/salons/${salonId}`, change),
  join: (salonId: Snowflake) => api.post<SalonView>(path`/cinema/salons/${salonId}/join`),
  leave: (salonId: Snowflake) => api.post(path`/cinema/salons/${salonId}/leave`),
  ready: (salonId: Snowflake, report: ReadyReport) => api.post(path`/cinema/salons/${salonId}/ready`, report),
  start: (salonId: Snowflake, readyOnly: boolean) => api.post(path`/cinema/salons/${salonId}/start`, { readyOnly }),
  end: (salonId: Snowflake) => api.post(path`/cinema/salons/${salonId}/end`),
  /** The running salon of a conversation or channel. */
  channel: (channelId: Snowflake) => api.get<{ salon: ChannelSalon | null }>(path`/channels/${channelId}/cinema`),
  nudge: (salonId: Snowflake, userId: Snowflake) => api.post(path`/cinema/salons/${salonId}/nudge/${userId}`),
  // Minutes of 0 or undefined add no key to the body: 10 sends action and minutes, 0 sends the
  // action alone.
  intermission: (salonId: Snowflake, action: 'start' | 'end', minutes?: number) =>
    api.post(path`/cinema/salons/${salonId}/intermission`, { action, ...(minutes && { minutes }) }),
  notes: (salonId: Snowflake) => api.get<{ notes: SalonNote[] }>(path`/cinema/salons/${salonId}/notes`),
  // Pages are reached by an id, not by a number; the first request leaves it out.
  history: (channelId: Snowflake, before?: Snowflake) =>
    api.get<HistoryPage>('/cinema/history', { query: { channelId, before } }),
  /** Removes a film from the user's own list only. */
  hideWatch: (entryId: Snowflake) => api.delete(path`/cinema/history/${entryId}`),
  pauseRequest: (salonId: Snowflake) => api.post(path`/cinema/salons/${salonId}/pause-request`),
  poll: (salonId: Snowflake) => api.get<{ message: MessageRecord | null }>(path`/cinema/salons/${salonId}/poll`),
  report: (salonId: Snowflake, report: SalonReport) => api.post(path`/cinema/salons/${salonId}/report`, report),
  /** Tells the owner that the user has no copy of the film. */
  noCopy: (salonId: Snowflake) => api.post(path`/cinema/salons/${salonId}/no-copy`),
  toScreen: (salonId: Snowflake) =>
    api.post<SalonView>(path`/cinema/salons/${salonId}/source`, { sourceType: 'screen' }),
}
