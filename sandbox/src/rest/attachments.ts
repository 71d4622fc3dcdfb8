/** Uploads in their steps: declare, put the bytes, complete, wait until they are processed. And the files themselves. */

import { LIMITS, MIB } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { z } from 'zod'
import { body, type Family, me, param, text } from '../http'
import { newSecret } from '../passwords'
import type { Platform } from '../platform'
import { forbidden, invalid, Refusal, unknown } from '../refusals'
import type { Account, AttachmentState } from '../state'
import { attachmentView } from '../views'

/**
 * An upload stays UPLOADING for at least this long after it is completed.
 */
const PROCESSING_MS = 60

const IMAGES = ['image/png', 'image/jpeg', 'image/webp', 'image/gif', 'image/avif']
const AUDIO = ['audio/webm', 'audio/ogg', 'audio/mp4', 'audio/mpeg', 'audio/wav']
/** The largest size of each purpose, and its types where not every type will do. */
const PURPOSES: Record<string, { max: number; types?: string[] }> = {
  message: { max: LIMITS.fileSize },
  board: { max: LIMITS.fileSize },
  avatar: { max: LIMITS.avatarSize, types: IMAGES },
  banner: { max: LIMITS.bannerSize, types: IMAGES },
  icon: { max: LIMITS.iconSize, types: IMAGES },
  emoji: { max: LIMITS.emojiSize, types: IMAGES.filter((type) => type !== 'image/avif') },
  cover: { max: LIMITS.coverSize, types: IMAGES },
  gallery: { max: LIMITS.gallerySize, types: IMAGES },
  feedback: { max: LIMITS.bannerSize, types: IMAGES },
  voice_note: { max: LIMITS.voiceNoteSize, types: AUDIO },
}
/**
 * Matches the end of the name in upper or lower case, so "Setup.EXE" is caught as well.
 */
const EXECUTABLE = /\.(exe|dll|scr|com|pif|bat|cmd|msi|vbs|ps1|hta|lnk|reg|jar|apk|app|dmg|deb|rpm|js|mjs|iso|pkg)$/i

/** How the field begins that tells the direction of a photo, in both orders of its bytes. */
const TURN_FIELDS = ['011200030000000100', '1201030001000000']

/**
 * The size is bounded here by fileSizePremium whatever the purpose; the route then applies the
 * limit of the purpose. An empty file is refused, since the size must be at least 1.
 */
const declaration = z.object({
  filename: text(255, 1),
  size: z.number().int().min(1).max(LIMITS.fileSizePremium, 'Dosya çok büyük.'),
  contentType: z.string().max(255).default('application/octet-stream'),
  purpose: z.enum(Object.keys(PURPOSES)).default('message'),
  spoiler: z.boolean().default(false),
  durationSec: z.number().min(0).max(86_400).optional(),
  waveform: z.array(z.number()).max(4096).optional(),
  crop: z
    .object({ x: z.int().min(0), y: z.int().min(0), width: z.int().min(1), height: z.int().min(1), outWidth: z.int() })
    .optional(),
})

/** A processed upload of this person, for the requests that put it to use. */
export function readyAttachment(platform: Platform, attachmentId: Snowflake, ownerId: Snowflake) {
  const attachment = platform.world.attachments.get(attachmentId)
  // A missing upload has no owner, so it fails this comparison too and gets the same answer as
  // somebody else's.
  if (attachment?.ownerId !== ownerId) throw unknown('ATTACHMENT')
  if (attachment.status !== 'READY') throw invalid('Dosya henüz hazır değil.')
  return attachmentView(attachment)
}

/** The address of the picture after a change: the old one if the change names none, null if it removes the picture. */
export function newPicture(
  platform: Platform,
  owner: Account,
  attachmentId: Snowflake | null | undefined,
  current: string | null,
): string | null {
  // Undefined and null must stay apart: undefined keeps the current picture, null falls through to
  // the next line and removes it.
  if (attachmentId === undefined) return current
  return attachmentId && (readyAttachment(platform, attachmentId, owner.user.id).url ?? null)
}

/** Phones that are held upright store their photos lying, and write into them that they are to be turned by a quarter. */
const isTurned = (exif: Buffer) =>
  TURN_FIELDS.some((field) => {
    // The search works on bytes, but the field is written in hex, hence half its length below. The
    // byte after the field holds the direction: 1 to 4 keep the sides, 5 to 8 swap them. In 0112
    // 0003 00000001 0006 the match covers nine bytes and the next one is 6, so the photo is
    // turned.
    const at = exif.indexOf(field, 0, 'hex')
    return at >= 0 && (exif[at + field.length / 2] ?? 0) > 4
  })

/** Width and height as PNG, GIF and JPEG files say them. */
export function pictureSize(bytes: Uint8Array): { width: number; height: number } | null {
  // Shares the memory of the given bytes instead of copying. Offset and length are needed because
  // the array may be a window into a larger buffer.
  const view = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  // PNG keeps both numbers big-endian in its first chunk, at bytes 16 and 20. The length is tested
  // first because reading past the end throws.
  if (view.length > 24 && view.readUInt32BE(0) === 0x89504e47) {
    return { width: view.readUInt32BE(16), height: view.readUInt32BE(20) }
  }
  // GIF keeps its numbers little-endian, unlike the other two formats.
  if (view.length > 10 && view.toString('latin1', 0, 3) === 'GIF') {
    return { width: view.readUInt16LE(6), height: view.readUInt16LE(8) }
  }
  // Whatever does not begin as a JPEG ends here, so WebP and AVIF give null.
  if (view.length < 4 || view.readUInt16BE(0) !== 0xffd8) return null
  let turned = false
  // Walks from segment to segment. The stored length counts its own two bytes but not the two of
  // the marker, hence the 2 added: a segment at 2 with length 34 is followed by one at 38. The
  // condition keeps the reads below, up to byte at + 8, inside the file.
  for (let at = 2; at + 9 < view.length; at += 2 + view.readUInt16BE(at + 2)) {
    const marker = view[at + 1] ?? 0
    // The direction stands in an APP1 segment ahead of the frame, so it has to be remembered until
    // the frame is reached. Once found, later segments cannot undo it.
    if (marker === 0xe1) turned ||= isTurned(view.subarray(at, at + view.readUInt16BE(at + 2)))
    // Markers C0 to CF start a frame, except C4, C8 and CC, which have other uses in JPEG. Taking
    // one of those for a frame would read a size out of unrelated data.
    const startsFrame = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)
    if (!startsFrame) continue
    // Marker, length and one byte of sample precision come first; then height stands before width.
    const [height, width] = [view.readUInt16BE(at + 5), view.readUInt16BE(at + 7)]
    return turned ? { width: height, height: width } : { width, height }
  }
  return null
}

export const attachments: Family = (app, platform) => {
  const own = (attachmentId: Snowflake, userId: Snowflake): AttachmentState => {
    const attachment = platform.world.attachments.get(attachmentId)
    if (attachment?.ownerId !== userId) throw unknown('ATTACHMENT')
    return attachment
  }

  app.post('/attachments', async (c) => {
    const account = me(c)
    // The crop is validated but not kept in the attachment.
    const { crop: _, ...given } = await body(c, declaration)
    const rule = PURPOSES[given.purpose]
    if (EXECUTABLE.test(given.filename)) throw new Refusal(400, 'BLOCKED', 'Çalıştırılabilir dosyalar yüklenemez.')
    if (rule?.types && !rule.types.includes(given.contentType)) {
      throw new Refusal(415, 'UNSUPPORTED_TYPE', 'Bu dosya türü burada desteklenmiyor.')
    }
    const { messageFileMb } = platform.world.staff.setting('limits')
    // For messages the staff setting decides instead of the table: a messageFileMb of 10 allows 10
    // * MIB bytes.
    const max = given.purpose === 'message' ? messageFileMb * MIB : rule?.max
    if (max && given.size > max) throw new Refusal(413, 'TOO_LARGE', 'Dosya çok büyük.')
    // The record exists before its bytes do. The random key becomes part of both the upload
    // address and the later media address, and url stays null until processing succeeds.
    const attachment: AttachmentState = {
      ...given,
      id: platform.world.newId(),
      url: null,
      status: 'UPLOADING',
      ownerId: account.user.id,
      key: newSecret(),
      bytes: null,
      messageId: null,
    }
    platform.world.attachments.set(attachment.id, attachment)
    const url = `/api/v1/uploads/${attachment.id}/${attachment.key}`
    return c.json({
      upload: { url, headers: { 'content-type': given.contentType } },
      attachment: attachmentView(attachment),
    })
  })

  // The bytes go without a bearer token: the address itself is the permission.
  app.put('/uploads/:id/:key', async (c) => {
    const attachment = platform.world.attachments.get(param(c, 'id'))
    // Once processing has ended, the status is no longer UPLOADING and this address stops taking
    // bytes. Until then another PUT replaces the earlier bytes.
    if (!attachment || attachment.key !== param(c, 'key') || attachment.status !== 'UPLOADING') {
      throw forbidden('Bu yükleme adresi geçersiz.')
    }
    const bytes = new Uint8Array(await c.req.arrayBuffer())
    // The limits were checked against the declared size, so the real one has to match it exactly.
    if (bytes.length !== attachment.size) throw new Refusal(413, 'TOO_LARGE', 'Dosya bildirilen boyutta değil.')
    attachment.bytes = bytes
    return c.body(null, 200)
  })

  app.post('/attachments/:id/complete', (c) => {
    const attachment = own(param(c, 'id'), me(c).user.id)
    if (!attachment.bytes) throw invalid('Dosya henüz yüklenmedi.')
    // The answer goes out before processing; the outcome follows as ATTACHMENT_UPDATE. For an
    // upload that is READY or FAILED already, the call just returns its view. With unref the timer
    // does not keep the server running.
    if (attachment.status === 'UPLOADING') setTimeout(() => process(attachment), PROCESSING_MS).unref()
    return c.json(attachmentView(attachment))
  })

  const process = (attachment: AttachmentState) => {
    const { bytes, filename, contentType } = attachment
    // The owner may have deleted the upload while the timer ran.
    if (!platform.world.attachments.has(attachment.id) || !bytes) return
    const size = contentType.startsWith('image/') ? pictureSize(bytes) : null
    // pictureSize cannot read WebP or AVIF, so a missing size counts as broken just for the three
    // types it knows. The others become READY without width and height.
    const broken = ['image/png', 'image/gif', 'image/jpeg'].includes(contentType) && !size
    if (broken) Object.assign(attachment, { status: 'FAILED', failureReason: 'Görsel okunamadı.' })
    else {
      const url = `/api/v1/media/${attachment.id}/${attachment.key}/${encodeURIComponent(filename)}`
      // Spreading a size of null adds nothing. The name is encoded because it may hold slashes or
      // spaces.
      Object.assign(attachment, { ...size, status: 'READY', url })
    }
    // The owner is told of success and failure alike.
    platform.toUser(attachment.ownerId, 'ATTACHMENT_UPDATE', attachmentView(attachment))
  }

  app.get('/attachments/:id', (c) => c.json(attachmentView(own(param(c, 'id'), me(c).user.id))))

  app.delete('/attachments/:id', (c) => {
    const attachment = own(param(c, 'id'), me(c).user.id)
    // An upload that belongs to a message stays, and the answer is 204 all the same.
    if (!attachment.messageId) platform.world.attachments.delete(attachment.id)
    return c.body(null, 204)
  })

  app.get('/media/:id/:key/:name', (c) => {
    const attachment = platform.world.attachments.get(param(c, 'id'))
    if (!attachment?.bytes || attachment.key !== param(c, 'key')) throw unknown('ATTACHMENT')
    const { contentType, bytes } = attachment
    // Anything that is not plainly a picture, sound or film is only ever saved, never shown as a page of this origin.
    const shown = /^(image\/(png|jpeg|webp|gif|avif)|audio\/|video\/)/.test(contentType)
    // An SVG, for example, is not on the list above and goes out as a plain download.
    const headers = {
      'content-type': shown ? contentType : 'application/octet-stream',
      'content-disposition': shown ? 'inline' : 'attachment',
      'content-security-policy': "default-src 'none'; sandbox",
      'x-content-type-options': 'nosniff',
      'cache-control': 'private, max-age=3600',
      'accept-ranges': 'bytes',
    }
    // Players can seek within a recording only if the server sends parts of it.
    const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(c.req.header('range') ?? '') ?? []
    // No range, several ranges, a form such as "bytes=-500" or a start past the end: all of these
    // get the whole file.
    if (from === undefined || Number(from) >= bytes.length) return c.body(new Uint8Array(bytes), 200, headers)
    // Both ends of a range are inclusive. Of 1000 bytes, "bytes=900-" and "bytes=900-5000" both
    // end at 999, which sends 100 bytes.
    const end = Math.min(to ? Number(to) : bytes.length - 1, bytes.length - 1)
    const range = `bytes ${from}-${end}/${bytes.length}`
    return c.body(new Uint8Array(bytes.slice(Number(from), end + 1)), 206, { ...headers, 'content-range': range })
  })
}
