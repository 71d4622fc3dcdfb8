import type { MarkdownBlock } from '@kelva/contract/markup'
import type { Snowflake, User } from '@kelva/contract/records'
import { foldForMatch } from '@kelva/shared/folding'
import { useMemo } from 'react'
import { messagePlainText, type PlainTextNames } from '../markup/plainText'
import { useGatewayStore } from '../realtime/store'
import { selectDisplayName } from '../realtime/views'

/** Start and end of a word in a text. */
export type TermRange = [start: number, end: number]

const WORD = /[\p{L}\p{N}_]+/gu

/** Where the terms stand in a text as whole words. The terms are expected in their folded form. */
export function findTermRanges(text: string, terms: readonly string[]): TermRange[] {
  if (terms.length === 0 || text === '') return []
  const wanted = new Set(terms)
  const ranges: TermRange[] = []
  for (const { 0: word, index } of foldForMatch(text).matchAll(WORD)) {
    if (wanted.has(word)) ranges.push([index, index + word.length])
  }
  return ranges
}

/** Whether a person's shown name or user name contains what was typed. */
export function matchesPersonQuery(user: Pick<User, 'displayName' | 'username'>, query: string): boolean {
  const wanted = foldForMatch(query.trim().replace(/^@/, ''))
  return foldForMatch(user.displayName).includes(wanted) || foldForMatch(user.username).includes(wanted)
}

/** `messagePlainText` with the names that the realtime store knows. */
export function usePlainTextRenderer(): (source: string | MarkdownBlock[]) => string {
  const users = useGatewayStore((state) => state.users)
  const roles = useGatewayStore((state) => state.roles)
  const channels = useGatewayStore((state) => state.channels)
  return useMemo(() => {
    const names: PlainTextNames = {
      user: (id) => users[id]?.displayName,
      role: (id) => roles[id]?.name,
      channel: (id) => channels[id]?.name,
    }
    return (source) => messagePlainText(source, names)
  }, [users, roles, channels])
}

/** A message without its markup, with the names that people have in the community. It does not follow later changes. */
export function knownPlainText(text: string, communityId: Snowflake | null = null): string {
  const state = useGatewayStore.getState()
  return messagePlainText(text, {
    user: (id) =>
      state.users[id] || (communityId && state.members[communityId]?.[id])
        ? selectDisplayName(state, communityId, id)
        : undefined,
    role: (id) => state.roles[id]?.name,
    channel: (id) => state.channels[id]?.name,
  })
}
