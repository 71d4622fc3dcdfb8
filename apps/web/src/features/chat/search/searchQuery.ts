import type { Snowflake } from '@kelva/contract/records'
import { toLowerTr } from '@kelva/shared/folding'

/** A search line taken apart: the filters that were understood, and everything else as free text. */
export interface SearchQuery {
  text: string
  /** User ids or user names. */
  from: string[]
  /** Channel ids or channel names. */
  in: string[]
  has: SearchHasKind[]
  mentions: string[]
  before?: string
  after?: string
  during?: string
  pinned?: boolean
}

export type SearchHasKind = 'link' | 'image' | 'video' | 'file' | 'embed' | 'poll'
export type SearchKeyword = 'from' | 'in' | 'has' | 'mentions' | 'before' | 'after' | 'during' | 'pinned'

/** Keywords as typed, in lower case, with or without Turkish letters. */
export const SEARCH_KEYWORDS: Readonly<Record<string, SearchKeyword>> = {
  from: 'from',
  kimden: 'from',
  in: 'in',
  kanal: 'in',
  has: 'has',
  içerir: 'has',
  icerir: 'has',
  mentions: 'mentions',
  bahseder: 'mentions',
  before: 'before',
  önce: 'before',
  once: 'before',
  after: 'after',
  sonra: 'after',
  during: 'during',
  tarih: 'during',
  pinned: 'pinned',
  sabit: 'pinned',
}

export const SEARCH_HAS_KINDS: Readonly<Record<string, SearchHasKind>> = {
  link: 'link',
  bağlantı: 'link',
  baglanti: 'link',
  image: 'image',
  görsel: 'image',
  gorsel: 'image',
  resim: 'image',
  video: 'video',
  file: 'file',
  dosya: 'file',
  embed: 'embed',
  önizleme: 'embed',
  poll: 'poll',
  anket: 'poll',
}

const PINNED_VALUES: Readonly<Record<string, boolean>> = {
  true: true,
  evet: true,
  false: false,
  hayır: false,
  hayir: false,
}

/** A quoted filter, a filter, a phrase (an unclosed one runs to the end) or a word, whichever matches first. */
const TOKEN = /(?<quotedKey>\p{L}+):"(?<quoted>[^"]*)"|(?<key>\p{L}+):(?<value>\S+)|"(?<phrase>[^"]*)"?|\S+/gu

/** Takes a search line apart. Filters that make no sense stay in the free text as they were written. */
export function parseSearchQuery(line: string | null | undefined): SearchQuery {
  const query: SearchQuery = { text: '', from: [], in: [], has: [], mentions: [] }
  const text: string[] = []
  for (const token of (line ?? '').normalize('NFC').matchAll(TOKEN)) {
    const { quotedKey, quoted, key, value, phrase } = token.groups ?? {}
    if (phrase !== undefined) {
      if (phrase.trim()) text.push(`"${phrase.trim()}"`)
      continue
    }
    const filter = quotedKey ?? key
    const keyword = filter && lookUp(SEARCH_KEYWORDS, toLowerTr(filter))
    if (!keyword || !applyFilter(query, keyword, quoted ?? value ?? '')) text.push(token[0])
  }
  query.text = text.join(' ').trim()
  return query
}

/** Writes a query as a line that `parseSearchQuery` reads back. */
export function formatSearchQuery(query: SearchQuery): string {
  const pieces = [
    ...query.from.map((value) => `from:${formatUserValue(value)}`),
    ...query.in.map((value) => `in:${formatChannelValue(value)}`),
    ...query.has.map((kind) => `has:${kind}`),
    ...query.mentions.map((value) => `mentions:${formatUserValue(value)}`),
  ]
  for (const key of ['before', 'after', 'during'] as const) {
    if (query[key]) pieces.push(`${key}:${query[key]}`)
  }
  if (query.pinned !== undefined) pieces.push(`pinned:${query.pinned}`)
  if (query.text) pieces.push(query.text)
  return pieces.join(' ')
}

/** The value of an `in:` filter. Names of threads and voice channels have blanks, so these are quoted. */
export function formatChannelValue(value: Snowflake | string): string {
  if (isId(value)) return `<#${value}>`
  return /\s/.test(value) ? `"#${value}"` : `#${value}`
}

function formatUserValue(value: Snowflake | string): string {
  return isId(value) ? `<@${value}>` : `@${value}`
}

/** People and channels may have names made of digits, but none as long as an identifier. */
const isId = (value: string) => /^\d{15,20}$/.test(value)

/** Adds a filter to the query; false when its value means nothing. */
function applyFilter(query: SearchQuery, keyword: SearchKeyword, value: string): boolean {
  switch (keyword) {
    case 'from':
    case 'mentions':
      return addOnce(query[keyword], userValue(value))
    case 'in':
      return addOnce(query.in, channelValue(value))
    case 'has':
      return addOnce(query.has, lookUp(SEARCH_HAS_KINDS, toLowerTr(value)))
    case 'pinned': {
      const pinned = lookUp(PINNED_VALUES, toLowerTr(value))
      if (pinned === undefined) return false
      query.pinned = pinned
      return true
    }
    default:
      if (!isCalendarDate(value)) return false
      query[keyword] = value
      return true
  }
}

function addOnce<T>(list: T[], value: T | undefined): boolean {
  if (value === undefined) return false
  if (!list.includes(value)) list.push(value)
  return true
}

function userValue(value: string): string | undefined {
  const id = /^<@!?(\d{1,20})>$/.exec(value)?.[1]
  const name = toLowerTr(value.replace(/^@/, ''))
  return id ?? (/^[a-z0-9_.]{1,32}$/.test(name) ? name : undefined)
}

function channelValue(value: string): string | undefined {
  const id = /^<#(\d{1,20})>$/.exec(value)?.[1]
  const name = toLowerTr(value.replace(/^#/, ''))
  return id ?? (name.length >= 1 && name.length <= 100 ? name : undefined)
}

function isCalendarDate(value: string): boolean {
  if (!/^\d{4}-\d{2}-\d{2}$/.test(value)) return false
  const date = new Date(`${value}T00:00:00Z`)
  // Some engines roll 30 February over into March instead of refusing it.
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(value)
}

/** A typed word may be the name of a built-in member, such as "constructor". */
function lookUp<T>(table: Readonly<Record<string, T>>, key: string): T | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined
}
