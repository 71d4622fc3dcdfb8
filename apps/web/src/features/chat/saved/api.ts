import type { IsoTime, Snowflake } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'

/** The server's data beside a saved message. */
export interface SavedEntry {
  note: string | null
  savedAt: IsoTime
}

/** Without a note the stored one stays. */
export const saveMessage = (messageId: Snowflake, note?: string | null) =>
  api.put<SavedEntry>(path`/users/@me/saved/${messageId}`, note === undefined ? {} : { note })

export const unsaveMessage = (messageId: Snowflake) => api.delete(path`/users/@me/saved/${messageId}`)
