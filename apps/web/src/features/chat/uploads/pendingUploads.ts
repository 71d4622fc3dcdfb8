/** Files that are uploaded while their message is still being written, by conversation. */

import { LIMITS } from '@kelva/contract/limits'
import type { Attachment } from '@kelva/contract/records'
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'
import { nextChance, RETRIED_FOR_MS } from '../../../core/gateway/nextChance'
import { ApiError, api, path } from '../../../core/server/api'
import {
  isUploadImageType,
  normalizeContentType,
  type UploadVerdict,
  uploadFile,
  validateUpload,
} from '../../../core/server/upload'
import { currentLanguage, i18n, isNamespaceLoaded } from '../../../core/texts/i18n'

/** Client errors that may be temporary: a time-out and too many requests. */
const PASSING_CLIENT_ERRORS = [408, 429]

export interface PendingUpload {
  localId: string
  /** The conversation's key: a channel id, or "post:" and a forum's id. */
  channelId: string
  addedAt: number
  file: File
  spoiler: boolean
  previewUrl: string | null
  status: 'uploading' | 'ready' | 'failed'
  /** Percent while the bytes are sent, 100 while the server works on them. */
  progress: number | null
  retryable: boolean
  attachment: Attachment | null
}

export interface PendingUploadStore {
  byChannel: Record<string, PendingUpload[]>
  /** Adds files and begins their uploads. Returns the problems of refused files; "LIMIT" means too many. */
  add(key: string, files: readonly File[]): string[]
  remove(key: string, localId: string): void
  retry(key: string, localId: string): void
  /** The server stores the mark with the file, so the file is uploaded again. */
  toggleSpoiler(key: string, localId: string): void
  /** Empties the list after its message was sent; the files belong to the message now. */
  consume(key: string): void
  applyAttachment(attachment: Attachment): void
}

/** The running upload of each entry. A new one for the same entry replaces it, and the old one has no effect then. */
const runs = new Map<string, AbortController>()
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

  function cancel({ localId, attachment }: PendingUpload): void {
    runs.get(localId)?.abort()
    runs.delete(localId)
    if (attachment) forget(attachment)
  }

  async function upload(entry: PendingUpload): Promise<void> {
    const { channelId, localId, addedAt, file, spoiler } = entry
    const run = new AbortController()
    runs.set(localId, run)
    const isCurrent = () => runs.get(localId) === run
    change(entry, { status: 'uploading', progress: 0, retryable: false, attachment: null })
    try {
      const attachment = await uploadFile(file, 'message', {
        spoiler,
        signal: run.signal,
        onDeclared: (declared) => (isCurrent() ? change(entry, { attachment: declared }) : forget(declared)),
        onProgress(progress) {
          if (isCurrent() && find(channelId, localId)?.progress !== progress) change(entry, { progress })
        },
      })
      if (isCurrent()) change(entry, { status: 'ready', progress: null, attachment })
    } catch (error) {
      if (!isCurrent()) return
      change(entry, { status: 'failed', progress: null, retryable: !isFinal(error) })
      await nextChance()
      if (isCurrent() && Date.now() < addedAt + RETRIED_FOR_MS) get().retry(channelId, localId)
    }
  }

  return {
    byChannel: {},

    add(key, files) {
      const room = Math.max(0, LIMITS.attachmentsPerMessage - (get().byChannel[key]?.length ?? 0))
      const problems = files.length > room ? ['LIMIT'] : []
      const entries: PendingUpload[] = []
      for (const file of files.slice(0, room)) {
        const check = validateUpload({
          filename: file.name,
          size: file.size,
          contentType: file.type,
          purpose: 'message',
        })
        if (check.ok) entries.push(createEntry(key, file))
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
        runs.delete(entry.localId)
        releasePreview(entry)
      }
      drop(key, () => false)
    },

    applyAttachment(attachment) {
      for (const entry of Object.values(get().byChannel).flat()) {
        if (entry.attachment?.id === attachment.id) change(entry, { attachment })
      }
    },
  }
})

// Uploads contain previews of the user's files.
onAccountChange(() => {
  const { byChannel, remove } = usePendingUploadStore.getState()
  for (const entry of Object.values(byChannel).flat()) remove(entry.channelId, entry.localId)
})

/** The texts of the upload rules are Turkish. */
function refusalText({ code, message }: Extract<UploadVerdict, { ok: false }>): string {
  return currentLanguage() === 'en' && isNamespaceLoaded('community') ? i18n.t(`community:errors.${code}`) : message
}

/** The server would refuse the same again. */
const isFinal = (error: unknown) =>
  error instanceof ApiError &&
  error.status >= 400 &&
  error.status < 500 &&
  !PASSING_CLIENT_ERRORS.includes(error.status)

/** Best effort: the server deletes unused files itself. */
const forget = ({ id }: Attachment) => void api.delete(path`/attachments/${id}`).catch(() => {})

function createEntry(key: string, file: File): PendingUpload {
  return {
    localId: `u${Date.now().toString(36)}${created++}`,
    channelId: key,
    addedAt: Date.now(),
    file: file.name ? file : new File([file], 'dosya', { type: file.type }),
    spoiler: false,
    previewUrl: isUploadImageType(normalizeContentType(file.type)) ? URL.createObjectURL(file) : null,
    status: 'uploading',
    progress: 0,
    retryable: false,
    attachment: null,
  }
}

function releasePreview({ previewUrl }: PendingUpload): void {
  if (previewUrl) URL.revokeObjectURL(previewUrl)
}
