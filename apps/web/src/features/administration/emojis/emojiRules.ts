/** The number of emoji that a community may have, their names, and the files that can become one. */
import { EMOJI_NAME_LENGTH, normalizeEmojiName } from '@kelva/contract/emojiNames'
import type { CommunityEmojis } from '@kelva/contract/integrations'
import { LIMITS } from '@kelva/contract/limits'
import type { Emoji } from '@kelva/contract/records'
import { ApiError } from '../../../core/server/api'
import { normalizeContentType, type UploadProblem } from '../../../core/server/upload'

export type EmojiKind = keyof CommunityEmojis['limits']
export const EMOJI_KINDS: readonly EmojiKind[] = ['static', 'animated']

export const DEFAULT_EMOJI_LIMITS: CommunityEmojis['limits'] = {
  static: LIMITS.emojisPerCommunity,
  animated: LIMITS.emojisPerCommunity,
}

export const kindOf = ({ animated }: Pick<Emoji, 'animated'>): EmojiKind => (animated ? 'animated' : 'static')

const isGifFile = (file: File) => normalizeContentType(file.type) === 'image/gif'

export function emojiQuota(emojis: readonly Pick<Emoji, 'animated'>[], caps: CommunityEmojis['limits']) {
  const quota = (kind: EmojiKind) => {
    const used = emojis.filter((emoji) => kindOf(emoji) === kind).length
    return { used, max: caps[kind], left: Math.max(0, caps[kind] - used) }
  }
  return { static: quota('static'), animated: quota('animated') }
}

/** Proposes a name for the emoji that a file becomes. */
export function emojiNameFromFile(fileName: string): string {
  const name = fileName
    .replace(/^.*[/\\]/s, '')
    .replace(/\.[^.]*$/, '')
    // The only Turkish letter that does not become a plain one by losing its mark.
    .replaceAll('ı', 'i')
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_/, '')
    .slice(0, EMOJI_NAME_LENGTH)
    .replace(/_$/, '')
  if (name.length > 1) return name
  return name ? `emoji_${name}` : 'emoji'
}

function uniqueEmojiName(name: string, taken: ReadonlySet<string>): string {
  let candidate = name
  for (let n = 2; taken.has(candidate); n++) {
    const suffix = `_${n}`
    candidate = name.slice(0, EMOJI_NAME_LENGTH - suffix.length) + suffix
  }
  return candidate
}

export type EmojiNameProblem = 'invalidName' | 'NAME_TAKEN'

/** Why an emoji can't have the name, if so. It may keep the one that it has. */
export function emojiNameProblem(
  text: string,
  emojis: readonly Pick<Emoji, 'name'>[],
  current?: string,
): EmojiNameProblem | null {
  const name = normalizeEmojiName(text)
  if (!name) return 'invalidName'
  const isTaken = name !== current?.toLowerCase() && emojis.some((emoji) => emoji.name.toLowerCase() === name)
  return isTaken ? 'NAME_TAKEN' : null
}

export type EmojiFileProblem = UploadProblem | 'LIMIT_REACHED'

export interface PlannedEmoji {
  file: File
  name: string
  kind: EmojiKind
  problem: EmojiFileProblem | null
}

/**
 * Names new files and returns which of them there is room for, beside the stored emoji and the waiting ones. `check`
 * checks a single file.
 */
export function planEmojiUploads(
  files: readonly File[],
  present: {
    emojis: readonly Pick<Emoji, 'name' | 'animated'>[]
    waiting: readonly Pick<PlannedEmoji, 'name' | 'kind'>[]
    caps: CommunityEmojis['limits']
  },
  check: (file: File) => UploadProblem | null,
): PlannedEmoji[] {
  const { emojis, waiting, caps } = present
  const taken = new Set([...emojis, ...waiting].map(({ name }) => name.toLowerCase()))
  const quota = emojiQuota(emojis, caps)
  const room = (kind: EmojiKind) => quota[kind].left - waiting.filter((row) => row.kind === kind).length
  const left = { static: room('static'), animated: room('animated') }
  return files.map((file) => {
    const kind = isGifFile(file) ? 'animated' : 'static'
    const name = uniqueEmojiName(emojiNameFromFile(file.name), taken)
    taken.add(name)
    const problem = check(file) ?? (left[kind] > 0 ? null : 'LIMIT_REACHED')
    if (!problem) left[kind]--
    return { file, name, kind, problem }
  })
}

/** The refusals that say something about the emoji itself. */
export function emojiErrorKind(error: unknown): 'LIMIT_REACHED' | 'NAME_TAKEN' | null {
  if (!(error instanceof ApiError)) return null
  if (error.code === 'LIMIT_REACHED') return 'LIMIT_REACHED'
  return error.code === 'CONFLICT' && error.details?.reason === 'NAME_TAKEN' ? 'NAME_TAKEN' : null
}
