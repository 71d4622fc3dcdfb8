import { type MarkdownBlock, type MarkdownInline, parseMarkdown } from '@kelva/contract/markup'
import type { Snowflake } from '@kelva/contract/records'
import { currentLanguage } from '../texts/i18n'
import { isGifUrl } from './gifUrl'

type NameLookup = (id: Snowflake) => string | undefined

/** The names for mentions; without one the text only says what kind of thing was mentioned. */
export interface PlainTextNames {
  user?: NameLookup
  role?: NameLookup
  channel?: NameLookup
}

/** The visible part of a spoiler. */
export const HIDDEN = '▒▒▒'

/** The text for a mention whose name is not known. */
const UNNAMED = {
  tr: { user: 'kullanıcı', role: 'rol', channel: 'kanal' },
  en: { user: 'user', role: 'role', channel: 'channel' },
}
const unnamed = (kind: keyof (typeof UNNAMED)['tr']) => UNNAMED[currentLanguage()][kind]

function inlineText(node: MarkdownInline, names: PlainTextNames): string {
  switch (node.type) {
    case 'text':
    case 'inlineCode':
      return node.value
    case 'br':
      return '\n'
    case 'autolink':
      return isGifUrl(node.url) ? 'GIF' : node.url
    case 'userMention':
      return `@${names.user?.(node.id) ?? unnamed('user')}`
    case 'roleMention':
      return `@${names.role?.(node.id) ?? unnamed('role')}`
    case 'channelMention':
      return `#${names.channel?.(node.id) ?? unnamed('channel')}`
    case 'everyone':
    case 'here':
      return `@${node.type}`
    case 'customEmoji':
      return `:${node.name}:`
    case 'timestamp': {
      const date = new Date(node.unix * 1000)
      return Number.isNaN(date.getTime()) ? `<t:${node.unix}:${node.style}>` : date.toISOString()
    }
    case 'spoiler':
      return HIDDEN
    default:
      return renderPlainText(node.children, names)
  }
}

/** Inline text without its markup. What a spoiler hides stays hidden. */
export function renderPlainText(nodes: MarkdownInline[], names: PlainTextNames = {}): string {
  return nodes.map((node) => inlineText(node, names)).join('')
}

function blockText(block: MarkdownBlock, names: PlainTextNames): string {
  switch (block.type) {
    case 'codeBlock':
      return block.value
    case 'blockquote':
      return messagePlainText(block.children, names)
    case 'list':
      return block.items.map((item) => `• ${renderPlainText(item, names)}`).join('\n')
    default:
      return renderPlainText(block.children, names)
  }
}

/** A whole message without its markup, one line for each of its lines. */
export function messagePlainText(source: string | MarkdownBlock[], names: PlainTextNames = {}): string {
  const blocks = typeof source === 'string' ? parseMarkdown(source) : source
  return blocks.map((block) => blockText(block, names)).join('\n')
}
