/** Files that are uploaded while their message is still being written, by conversation. */

import { LIMITS } from '@kelva/contract/limits'
import type { Attachment, Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'
import { ApiError } from '../../../core/server/api'
import {
  isUploadImageType,
  normalizeContentType,
  putBytes,
  type UploadVerdict,
  validateUpload,
} from '../../../core/server/upload'
import { currentLanguage, i18n, isNamespaceLoaded } from '../../../core/texts/i18n'
import { completeAttachment, declareAttachment, deleteAttachment, fetchAttachment } from './api'

const POLL_MS = 2000
const PROCESSING_LIMIT_MS = 120_000
/** Client errors that may pass: a time-out and too many requests. */
const PASSING_CLIENT_ERRORS = [408, 429]

export interface PendingUpload {
  localId: string
  /** The conversation's key: a channel id, or "post:" and a forum's id. */
  channelId: string
  file: File
  name: string
  size: number
  contentType: string
  spoiler: boolean
  previewUrl: string | null
  status: 'uploading' | 'processing' | 'ready' | 'failed'
  /** Percent while the bytes are sent, 100 while the server works on them. */
  progress: number | null
  error: string | null
  retryable: boolean
  attachment: Attachment | null
}

export interface PendingUploadStore {
  byChannel: Record<string, PendingUpload[]>
  /** Takes in files and begins their uploads. Gives the problems of refused files; "LIMIT" stands for too many. */
  add(key: string, files: readonly File[]): string[]
  remove(key: string, localId: string): void
  retry(key: string, localId: string): void
  /** The server keeps the mark with the file, so a file on its way is uploaded again. */
  toggleSpoiler(key: string, localId: string): void
  /** Empties the list of a message that was sent; its files belong to the message now. */
  consume(key: string): void
  applyAttachment(attachment: Attachment): void
}

/** What runs for one entry. A new upload of the entry gets a new one, which tells the steps of the old one to stop. */
interface Run {
  transfer: AbortController
  poll?: ReturnType<typeof setTimeout>
}

const runs = new Map<string, Run>()
let created = 0

export const usePendingUploadStore = create<PendingUploadStore>()((set, get) => {
  const find = (key: string, localId: string) => get().byChannel[key]?.find((entry) => entry.localId === localId)

  function change({ channelId, localId }: PendingUpload, changes: Partial<PendingUpload>): void {
    set(({ byChannel }) => {
      const entries = byChannel[channelId]
      if (!entries?.some((entry) => entry.localId === localId)) return { byChannel }
      const changed = entries.map((entry) => (entry.localId === localId ? { ...entry, ...changes } : entry))
      return { byChannel: { ...byChannel, [channelId]: changed } }
    })
  }

  function drop(key: string, keep: (entry: PendingUpload) => boolean): void {
    set(({ byChannel: { [key]: entries = [], ...others } }) => {
      const left = entries.filter(keep)
      return { byChannel: left.length > 0 ? { ...others, [key]: left } : others }
    })
  }

  function settle(entry: PendingUpload, attachment: Attachment, failure = 'processing'): void {
    if (attachment.status === 'UPLOADING') return
    clearTimeout(runs.get(entry.localId)?.poll)
    const ready = attachment.status === 'READY'
    change(entry, {
      status: ready ? 'ready' : 'failed',
      progress: null,
      error: ready ? null : failure,
      retryable: false,
      attachment,
    })
  }

  function cancel({ localId, attachment }: PendingUpload): void {
    const run = runs.get(localId)
    runs.delete(localId)
    run?.transfer.abort()
    clearTimeout(run?.poll)
    // Best effort: the server clears away what nobody uses.
    if (attachment) void deleteAttachment(attachment.id).catch(() => {})
  }

  async function upload(entry: PendingUpload): Promise<void> {
    const { localId, file } = entry
    const run: Run = { transfer: new AbortController() }
    runs.set(localId, run)
    const isCurrent = () => runs.get(localId) === run
    change(entry, { status: 'uploading', progress: 0, error: null, retryable: false, attachment: null })
    try {
      const { name: filename, size, contentType, spoiler } = entry
      const declared = await declareAttachment({ filename, size, contentType, spoiler })
      if (!isCurrent()) return void deleteAttachment(declared.attachment.id).catch(() => {})
      change(entry, { attachment: declared.attachment })
      let shown = 0
      const showProgress = (progress: number) => {
        if (progress === shown || !isCurrent()) return
        shown = progress
        change(entry, { progress })
      }
      await putBytes(file, declared.upload, showProgress, run.transfer.signal)
      if (!isCurrent()) return
      change(entry, { status: 'processing', progress: 100 })
      const completed = await completeAttachment(declared.attachment.id)
      if (!isCurrent() || find(entry.channelId, localId)?.status !== 'processing') return
      if (completed.status !== 'UPLOADING') return settle(entry, completed)
      change(entry, { attachment: completed })
      poll(entry, run, completed.id, Date.now())
    } catch (error) {
      if (!isCurrent()) return
      const refused =
        error instanceof ApiError &&
        error.status >= 400 &&
        error.status < 500 &&
        !PASSING_CLIENT_ERRORS.includes(error.status)
      change(entry, {
        status: 'failed',
        progress: null,
        error: (error instanceof ApiError && error.message) || 'upload',
        retryable: !refused,
      })
    }
  }

  function poll(entry: PendingUpload, run: Run, attachmentId: Snowflake, since: number): void {
    const isWaiting = () =>
      runs.get(entry.localId) === run && find(entry.channelId, entry.localId)?.status === 'processing'
    run.poll = setTimeout(async () => {
      // A failed look is no answer; the next one may be.
      const attachment = await fetchAttachment(attachmentId).catch(() => null)
      if (!isWaiting()) return
      if (attachment && attachment.status !== 'UPLOADING') settle(entry, attachment)
      else if (Date.now() - since < PROCESSING_LIMIT_MS) poll(entry, run, attachmentId, since)
      else change(entry, { status: 'failed', progress: null, error: 'timeout', retryable: true })
    }, POLL_MS)
  }

  return {
    byChannel: {},

    add(key, files) {
      const room = Math.max(0, LIMITS.attachmentsPerMessage - (get().byChannel[key]?.length ?? 0))
      const problems = files.length > room ? ['LIMIT'] : []
      const entries: PendingUpload[] = []
      for (const file of files.slice(0, room)) {
        const contentType = normalizeContentType(file.type)
        const name = file.name || 'dosya'
        const check = validateUpload({ filename: name, size: file.size, contentType, purpose: 'message' })
        if (check.ok) entries.push(createEntry(key, file, name, contentType))
        else problems.push(refusalText(check))
      }
      if (entries.length > 0) {
        set(({ byChannel }) => ({ byChannel: { ...byChannel, [key]: [...(byChannel[key] ?? []), ...entries] } }))
        for (const entry of entries) void upload(entry)
      }
      return problems
    },

    remove(key, localId) {
      const entry = find(key, localId)
      if (!entry) return
      cancel(entry)
      releasePreview(entry)
      drop(key, (other) => other.localId !== localId)
    },

    retry(key, localId) {
      const entry = find(key, localId)
      if (entry?.status !== 'failed' || !entry.retryable) return
      cancel(entry)
      void upload(entry)
    },

    toggleSpoiler(key, localId) {
      const entry = find(key, localId)
      if (!entry) return
      const marked = { ...entry, spoiler: !entry.spoiler }
      change(entry, { spoiler: marked.spoiler })
      if (entry.status === 'failed') return
      cancel(entry)
      void upload(marked)
    },

    consume(key) {
      for (const entry of get().byChannel[key] ?? []) {
        clearTimeout(runs.get(entry.localId)?.poll)
        runs.delete(entry.localId)
        releasePreview(entry)
      }
      drop(key, () => false)
    },

    applyAttachment(attachment) {
      for (const entry of Object.values(get().byChannel).flat()) {
        if (entry.attachment?.id !== attachment.id) continue
        if (entry.status === 'processing') settle(entry, attachment, attachment.failureReason || undefined)
        else change(entry, { attachment })
      }
    },
  }
})

// Uploads hold previews of the user's files.
onAccountChange(() => {
  const { byChannel, remove } = usePendingUploadStore.getState()
  for (const entry of Object.values(byChannel).flat()) remove(entry.channelId, entry.localId)
})

/** The upload rules speak Turkish. */
function refusalText({ code, message }: Extract<UploadVerdict, { ok: false }>): string {
  return currentLanguage() === 'en' && isNamespaceLoaded('community') ? i18n.t(`community:errors.${code}`) : message
}

function createEntry(key: string, file: File, name: string, contentType: string): PendingUpload {
  return {
    localId: `u${Date.now().toString(36)}${created++}`,
    channelId: key,
    file,
    name,
    size: file.size,
    contentType,
    spoiler: false,
    previewUrl: isUploadImageType(contentType) ? URL.createObjectURL(file) : null,
    status: 'uploading',
    progress: 0,
    error: null,
    retryable: false,
    attachment: null,
  }
}

function releasePreview({ previewUrl }: PendingUpload): void {
  if (previewUrl) URL.revokeObjectURL(previewUrl)
}
