/** Turning a file into an attachment: declare it, send its bytes, complete it, and wait until the server has read it. */

import { LIMITS } from '@kelva/contract/limits'
import type { Attachment, Snowflake } from '@kelva/contract/records'
import { onEvents } from '../gateway/gateway'
import { ApiError, api, path } from './api'

const POLL_MS = 1500
const READY_TIMEOUT_MS = 120_000
const MIB = 1024 * 1024
const UNKNOWN_TYPE = 'application/octet-stream'

export const IMAGE_TYPES: readonly string[] = ['image/png', 'image/jpeg', 'image/webp', 'image/gif', 'image/avif']
export const EMOJI_TYPES: readonly string[] = ['image/png', 'image/jpeg', 'image/webp', 'image/gif']
export const AUDIO_TYPES: readonly string[] = ['audio/webm', 'audio/ogg', 'audio/mp4', 'audio/mpeg', 'audio/wav']

/** The types and sizes for each purpose; without `types` every kind of file that is not blocked. */
export const UPLOAD_RULES = {
  message: { maxSize: LIMITS.fileSize },
  avatar: { maxSize: LIMITS.avatarSize, types: IMAGE_TYPES },
  banner: { maxSize: LIMITS.bannerSize, types: IMAGE_TYPES },
  icon: { maxSize: LIMITS.iconSize, types: IMAGE_TYPES },
  emoji: { maxSize: LIMITS.emojiSize, types: EMOJI_TYPES },
  cover: { maxSize: LIMITS.coverSize, types: IMAGE_TYPES },
  gallery: { maxSize: LIMITS.gallerySize, types: IMAGE_TYPES },
  voice_note: { maxSize: LIMITS.voiceNoteSize, types: AUDIO_TYPES },
  feedback: { maxSize: LIMITS.bannerSize, types: IMAGE_TYPES },
  board: { maxSize: LIMITS.fileSize },
} as const satisfies Record<string, { maxSize: number; types?: readonly string[] }>

export type UploadPurpose = keyof typeof UPLOAD_RULES

/** Files that run when they are opened. */
const BLOCKED_EXTENSIONS: ReadonlySet<string> = new Set(
  [
    'exe dll scr com pif bat cmd msi msp cpl vbs vbe jse wsf wsh ps1 hta lnk reg jar apk app dmg deb rpm js mjs wsc',
    'msix msixbundle appx appxbundle appref-ms iso img vhd vhdx xll scf pkg command',
  ].flatMap((line) => line.split(' ')),
)

const BLOCKED_MIME_TYPES: ReadonlySet<string> = new Set([
  'application/x-msdownload',
  'application/x-msdos-program',
  'application/x-ms-installer',
  'application/x-msi',
  'application/vnd.microsoft.portable-executable',
  'application/x-executable',
  'application/x-elf',
  'application/x-mach-binary',
  'application/x-apple-diskimage',
  'application/vnd.android.package-archive',
  'application/java-archive',
  'application/x-deb',
  'application/x-rpm',
  'application/x-google-chrome-extension',
  'application/x-xpinstall',
  'application/x-ms-shortcut',
])

const MIME_ALIASES: ReadonlyMap<string, string> = new Map([
  ['image/jpg', 'image/jpeg'],
  ['image/pjpeg', 'image/jpeg'],
  ['image/x-png', 'image/png'],
  ['image/apng', 'image/png'],
  ['audio/x-wav', 'audio/wav'],
  ['audio/wave', 'audio/wav'],
  ['audio/vnd.wave', 'audio/wav'],
  ['audio/x-m4a', 'audio/mp4'],
  ['audio/m4a', 'audio/mp4'],
  ['audio/mp3', 'audio/mpeg'],
  ['audio/x-flac', 'audio/flac'],
  ['application/x-zip-compressed', 'application/zip'],
])

const MIME_PATTERN = /^[a-z0-9][a-z0-9!#$&^_.+-]{0,63}\/[a-z0-9][a-z0-9!#$&^_.+-]{0,126}$/

/** The bare type in its usual spelling; anything unreadable counts as plain bytes. */
export function normalizeContentType(value: unknown): string {
  const type = String(value ?? '')
    .split(';', 1)[0]!
    .trim()
    .toLowerCase()
  return MIME_PATTERN.test(type) ? (MIME_ALIASES.get(type) ?? type) : UNKNOWN_TYPE
}

export function fileExtension(filename: string): string {
  return /\.([a-z0-9-]{1,10})$/i.exec(filename.trim())?.[1]?.toLowerCase() ?? ''
}

export function isUploadImageType(contentType: string): boolean {
  return IMAGE_TYPES.includes(contentType)
}

export type UploadProblem = 'BLOCKED' | 'UNSUPPORTED_TYPE' | 'TOO_LARGE'

export type UploadVerdict = { ok: true; contentType: string } | { ok: false; code: UploadProblem; message: string }

/** Whether a file may be uploaded for a purpose, judged before any request. */
export function validateUpload(file: {
  filename: string
  size: number
  contentType: string
  purpose: UploadPurpose
}): UploadVerdict {
  const contentType = normalizeContentType(file.contentType)
  const rule: { maxSize: number; types?: readonly string[] } = UPLOAD_RULES[file.purpose]
  if (BLOCKED_EXTENSIONS.has(fileExtension(file.filename)) || BLOCKED_MIME_TYPES.has(contentType)) {
    return { ok: false, code: 'BLOCKED', message: 'Çalıştırılabilir dosyalar yüklenemez.' }
  }
  if (rule.types && !rule.types.includes(contentType)) {
    return { ok: false, code: 'UNSUPPORTED_TYPE', message: 'Bu dosya türü burada desteklenmiyor.' }
  }
  if (!Number.isInteger(file.size) || file.size <= 0 || file.size > rule.maxSize) {
    const megabytes = Math.round(rule.maxSize / MIB) || 1
    return { ok: false, code: 'TOO_LARGE', message: `Dosya çok büyük (en fazla ${megabytes} MB).` }
  }
  return { ok: true, contentType }
}

export function uploadProblem(file: File, purpose: UploadPurpose): UploadProblem | null {
  const verdict = validateUpload({ filename: file.name, size: file.size, contentType: file.type, purpose })
  return verdict.ok ? null : verdict.code
}

/** The part of an image to keep, in its own pixels, and the width at which it is stored. */
export interface CropRect {
  x: number
  y: number
  width: number
  height: number
  outWidth: number
}

export interface UploadOptions {
  /** Called with 0 to 100. */
  onProgress?: (percent: number) => void
  signal?: AbortSignal
  durationSec?: number
  waveform?: number[]
  crop?: CropRect
  spoiler?: boolean
  /** Gets the attachment as soon as the server knows of it, long before its bytes are there. */
  onDeclared?: (attachment: Attachment) => void
  /** How long the server may take to process the file. */
  timeoutMs?: number
}

interface UploadTicket {
  upload: { url: string; headers?: Record<string, string> }
  attachment: Attachment
}

/** Uploads a file and resolves with its attachment once the server has processed it. Rejects with an `ApiError`. */
export async function uploadFile(file: File, purpose: UploadPurpose, options: UploadOptions = {}): Promise<Attachment> {
  const problem = uploadProblem(file, purpose)
  if (problem) throw new ApiError(400, problem, problem)
  const { onProgress, onDeclared, signal, durationSec, waveform, crop, spoiler } = options
  const { upload, attachment } = await api.post<UploadTicket>('/attachments', {
    filename: file.name,
    size: file.size,
    contentType: normalizeContentType(file.type),
    purpose,
    durationSec,
    waveform,
    crop,
    spoiler,
  })
  onDeclared?.(attachment)
  onProgress?.(0)
  await putBytes(file, upload, onProgress, signal)
  const record = await api.post<Attachment>(path`/attachments/${attachment.id}/complete`)
  onProgress?.(100)
  return untilReady(attachment.id, record, options.timeoutMs ?? READY_TIMEOUT_MS, signal)
}

const aborted = () => new ApiError(0, 'ABORTED', 'İptal edildi.')
const processingFailed = (reason?: string | null) => new ApiError(422, 'UPLOAD_FAILED', reason || 'Dosya işlenemedi.')

const transferFailed = (status?: number) =>
  new ApiError(status ?? 0, status ? 'UPLOAD_FAILED' : 'NETWORK', 'Yükleme başarısız oldu.')

/** Sends the bytes to the address that the server gave. The address itself is the permission: no cookie goes along. */
function putBytes(
  file: File,
  { url: address, headers: given = {} }: UploadTicket['upload'],
  onProgress: UploadOptions['onProgress'],
  signal: AbortSignal | undefined,
): Promise<void> {
  // Browsers set these two themselves and refuse them from a page.
  const headers = Object.entries(given).filter(([name]) => !/^(?:content-length|host)$/i.test(name))
  const isOwnOrigin = new URL(address).origin === location.origin
  return isOwnOrigin
    ? putWithoutCookies(file, address, headers, signal)
    : putWithProgress(file, address, headers, onProgress, signal)
}

async function putWithoutCookies(
  body: File,
  address: string,
  headers: [string, string][],
  signal: AbortSignal | undefined,
): Promise<void> {
  const response = await fetch(address, { method: 'PUT', body, headers, signal, credentials: 'omit' }).catch(() => {
    throw signal?.aborted ? aborted() : transferFailed()
  })
  if (!response.ok) throw transferFailed(response.status)
}

/** The older request object alone tells how far an upload has come, but sends cookies wherever the page has some. */
function putWithProgress(
  file: File,
  address: string,
  headers: [string, string][],
  onProgress: UploadOptions['onProgress'],
  signal: AbortSignal | undefined,
): Promise<void> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(aborted())
    const request = new XMLHttpRequest()
    const abort = () => request.abort()
    request.open('PUT', address)
    for (const [name, value] of headers) request.setRequestHeader(name, value)
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable && total > 0) onProgress?.(Math.min(99, Math.round((loaded / total) * 100)))
    }
    request.onload = () => {
      const isAccepted = request.status >= 200 && request.status < 300
      if (isAccepted) resolve()
      else reject(transferFailed(request.status))
    }
    request.onerror = () => reject(transferFailed())
    request.onabort = () => reject(aborted())
    request.onloadend = () => signal?.removeEventListener('abort', abort)
    signal?.addEventListener('abort', abort)
    request.send(file)
  })
}

/** Listens to the gateway and asks the server from time to time; whichever knows the outcome first ends the wait. */
function untilReady(
  attachmentId: Snowflake,
  completed: Attachment,
  timeoutMs: number,
  signal: AbortSignal | undefined,
): Promise<Attachment> {
  return new Promise((resolve, reject) => {
    // Cancelled while the upload was being completed: no event will tell.
    if (signal?.aborted) return reject(aborted())
    if (completed.status === 'READY') return resolve(completed)
    if (completed.status === 'FAILED') return reject(processingFailed())

    const startedAt = Date.now()
    let timer: ReturnType<typeof setTimeout> | undefined
    let isOver = false
    const end = (settle: () => void) => {
      if (isOver) return
      isOver = true
      clearTimeout(timer)
      stopListening()
      signal?.removeEventListener('abort', abort)
      settle()
    }
    const abort = () => end(() => reject(aborted()))
    const stopListening = onEvents({
      ATTACHMENT_UPDATE(attachment) {
        if (attachment.id !== attachmentId) return
        if (attachment.status === 'READY') end(() => resolve(attachment))
        if (attachment.status === 'FAILED') end(() => reject(processingFailed(attachment.failureReason)))
      },
    })
    signal?.addEventListener('abort', abort)

    const poll = async () => {
      try {
        const attachment = await api.get<Attachment>(path`/attachments/${attachmentId}`)
        if (attachment.status === 'READY') end(() => resolve(attachment))
        if (attachment.status === 'FAILED') end(() => reject(processingFailed()))
      } catch {
        // The next poll, or the gateway, may still tell.
      }
      if (isOver) return
      if (Date.now() - startedAt > timeoutMs) {
        end(() => reject(new ApiError(408, 'UPLOAD_TIMEOUT', 'Dosya işlenmesi zaman aşımına uğradı.')))
      } else timer = setTimeout(poll, POLL_MS)
    }
    timer = setTimeout(poll, POLL_MS)
  })
}
