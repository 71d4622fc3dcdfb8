/** Commands that are typed as the beginning of a message. */
import { toLowerTr } from '@kelva/shared/folding'

export const SLASH_COMMANDS = ['shrug', 'me', 'spoiler', 'nick', 'davet', 'anket', 'gif'] as const
export type SlashCommandName = (typeof SLASH_COMMANDS)[number]

export type SlashCommand =
  | { kind: 'send'; content: string }
  /** Null takes the nickname away. */
  | { kind: 'nick'; nickname: string | null }
  | { kind: 'invite' }
  | { kind: 'poll'; question: string }
  | { kind: 'gif'; query: string }
  /** Not available here, or without the text it needs. */
  | { kind: 'unknown' }

const COMMAND = /^\/([\p{L}\p{N}_]+)(?:\s+([\s\S]*))?$/u
const SHRUG = '¯\\\\\\_(ツ)\\_/¯'
/** Mentions, addresses and code are left as they are, since an escape inside would change them. */
const VERBATIM = /(<[^<>\s]+>|https?:\/\/\S+|`[^`\n]+`)/

function escapeOutsideVerbatim(text: string, change: (piece: string) => string): string {
  return text
    .split(VERBATIM)
    .map((piece, index) => (index % 2 === 1 ? piece : change(piece)))
    .join('')
}

function inItalics(text: string): string {
  // An underscore that cannot be escaped would end the italics.
  const mark = text.split(VERBATIM).some((piece, index) => index % 2 === 1 && piece.includes('_')) ? '*' : '_'
  return mark + escapeOutsideVerbatim(text, (piece) => piece.replaceAll(mark, `\\${mark}`)) + mark
}

function asSpoiler(text: string): string {
  const pieces = text.split(VERBATIM).map((piece, index) => {
    if (index % 2 === 0) return piece.replaceAll('||', '\\|\\|')
    // Inside code a bar does not end the spoiler. Inside an address it would, so it is encoded there.
    return piece.startsWith('`') ? piece : piece.replaceAll('|', '%7C')
  })
  return `||${pieces.join('')}||`
}

/**
 * Reads a text as a command; null when it is none and is sent as typed. `withMentions` turns names into markup, which has
 * to happen before anything is escaped.
 */
export function parseSlashCommand(
  text: string,
  available: readonly SlashCommandName[],
  withMentions: (text: string) => string = (plain) => plain,
): SlashCommand | null {
  const [, typed, rest = ''] = COMMAND.exec(text.trim()) ?? []
  if (!typed) return null
  const name = available.find((command) => command === toLowerTr(typed))
  const argument = rest.trim()
  switch (name) {
    case 'shrug':
      return { kind: 'send', content: argument ? `${withMentions(argument)} ${SHRUG}` : SHRUG }
    case 'me':
    case 'spoiler': {
      if (!argument) return { kind: 'unknown' }
      const content = withMentions(argument)
      return { kind: 'send', content: name === 'me' ? inItalics(content) : asSpoiler(content) }
    }
    case 'nick':
      return { kind: 'nick', nickname: argument || null }
    case 'davet':
      return { kind: 'invite' }
    case 'anket':
      return { kind: 'poll', question: argument }
    case 'gif':
      return { kind: 'gif', query: argument }
    default:
      return { kind: 'unknown' }
  }
}
