/** Editing the filters of a search line: its text is the only state, and every change rewrites it. */

import type { Snowflake } from '@kelva/contract/records'
import { toLowerTr } from '@kelva/shared/folding'
import {
  formatChannelValue,
  formatSearchQuery,
  parseSearchQuery,
  SEARCH_KEYWORDS,
  type SearchHasKind,
  type SearchKeyword,
  type SearchQuery,
} from './searchQuery'

export const SEARCH_FILTER_KEYS = [
  'from',
  'mentions',
  'in',
  'has',
  'before',
  'after',
  'during',
  'pinned',
] as const satisfies readonly SearchKeyword[]

export const SEARCH_HAS_VALUES = [
  'link',
  'image',
  'video',
  'file',
  'embed',
  'poll',
] as const satisfies readonly SearchHasKind[]

/** A filter that is being typed. */
export interface FilterToken {
  key: SearchKeyword
  /** The value so far, without its "@" or "#". */
  partial: string
  start: number
  end: number
}

export interface SearchChip {
  key: SearchKeyword
  value: string
}

export interface EditedText {
  text: string
  caret: number
}

/** The identity of a token while the text changes elsewhere. */
export const tokenId = ({ key, start }: FilterToken): string => `${key}:${start}`

const keywordOf = (word: string): SearchKeyword | undefined => {
  const name = toLowerTr(word)
  return Object.hasOwn(SEARCH_KEYWORDS, name) ? SEARCH_KEYWORDS[name] : undefined
}

/** The filter with the caret in its value. A quoted value counts as finished. */
export function findFilterAtCaret(text: string, caret: number): FilterToken | null {
  const before = text.slice(0, caret)
  const [, word, value] = /(?:^|\s)(\p{L}+):([^\s"]*)$/u.exec(before) ?? []
  const key = word && keywordOf(word)
  if (!key) return null
  const rest = text.slice(caret).search(/\s/)
  return {
    key,
    partial: value!.replace(/^[@#]/, ''),
    start: before.length - value!.length - word.length - 1,
    end: rest < 0 ? text.length : caret + rest,
  }
}

/** A channel's name in the form of a search line; names with blanks need quotes, those with quotes the identifier. */
export function channelFilterValue(id: Snowflake, name: string): string {
  return name.includes('"') ? `<#${id}>` : name
}

function writtenValue(key: SearchKeyword, value: string): string {
  if (key === 'from' || key === 'mentions') return `@${value}`
  return key === 'in' && !value.startsWith('<#') ? formatChannelValue(value) : value
}

/** Replaces the typed text by a chosen value. */
export function insertFilterValue(text: string, token: FilterToken, value: string): EditedText {
  const before = `${text.slice(0, token.start)}${token.key}:${writtenValue(token.key, value)} `
  return { text: before + text.slice(token.end).trimStart(), caret: before.length }
}

export function appendFilterKey(text: string, key: SearchKeyword): EditedText {
  const kept = text.trimEnd()
  const next = `${kept}${kept && ' '}${key}:`
  return { text: next, caret: next.length }
}

/** Leaves out filters that have no value yet, so that typing one does not start a search. */
export function stripBareFilterKeys(text: string): string {
  const isBare = (word: string) => {
    const name = /^(\p{L}+):[@#]?$/u.exec(word)?.[1]
    return name !== undefined && keywordOf(name) !== undefined
  }
  return text
    .split(/\s+/)
    .filter((word) => word && !isBare(word))
    .join(' ')
}

/** The filters of a search line as chips, and its free text. */
export function searchChips(line: string): { chips: SearchChip[]; text: string } {
  const query = parseSearchQuery(line)
  const chips: SearchChip[] = []
  for (const key of ['from', 'mentions', 'in', 'has'] as const) {
    for (const value of query[key]) chips.push({ key, value })
  }
  for (const key of ['before', 'after', 'during'] as const) {
    const value = query[key]
    if (value) chips.push({ key, value })
  }
  if (query.pinned !== undefined) chips.push({ key: 'pinned', value: String(query.pinned) })
  return { chips, text: query.text }
}

export function buildSearchQuery(chips: readonly SearchChip[], text: string): string {
  const valuesOf = (key: SearchKeyword) => [
    ...new Set(chips.filter((chip) => chip.key === key).map(({ value }) => value)),
  ]
  const pinned = valuesOf('pinned').at(-1)
  const query: SearchQuery = {
    text: text.trim(),
    from: valuesOf('from'),
    in: valuesOf('in'),
    has: valuesOf('has') as SearchHasKind[],
    mentions: valuesOf('mentions'),
    before: valuesOf('before').at(-1),
    after: valuesOf('after').at(-1),
    during: valuesOf('during').at(-1),
    pinned: pinned === undefined ? undefined : pinned === 'true',
  }
  return formatSearchQuery(query)
}

/** The search line without a chip. The rest comes back in its written form. */
export function removeSearchChip(line: string, removed: SearchChip): string {
  const { chips, text } = searchChips(line)
  const kept = chips.filter(({ key, value }) => key !== removed.key || value !== removed.value)
  return buildSearchQuery(kept, text)
}
