/*
 * Covers an attachment's steps on the server: it is declared first, its bytes go to the address
 * and with the headers in the answer, and completion is then reported by id.
 */
import type { Attachment, Snowflake } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'

export interface AttachmentDeclaration {
  filename: string
  size: number
  contentType: string
  spoiler: boolean
}

export interface DeclaredAttachment {
  /** Where the bytes go. */
  upload: { url: string; headers: Record<string, string> }
  attachment: Attachment
}

export function declareAttachment(declaration: AttachmentDeclaration): Promise<DeclaredAttachment> {
  // The purpose comes after the spread, so no declaration can replace it.
  return api.post('/attachments', { ...declaration, purpose: 'message' })
}

export function completeAttachment(id: Snowflake): Promise<Attachment> {
  return api.post(path`/attachments/${id}/complete`)
}

export function fetchAttachment(id: Snowflake): Promise<Attachment> {
  return api.get(path`/attachments/${id}`)
}

export function deleteAttachment(id: Snowflake): Promise<void> {
  return api.delete(path`/attachments/${id}`)
}
