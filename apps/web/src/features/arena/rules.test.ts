import type { ArenaQueueState, MatchProposal } from '@kelva/contract/arena'
import { expect, test } from 'vitest'
import { formatMatchDuration, hasLink, mergeQueueProposal } from './rules'

const NOW = Date.parse('2026-03-01T20:00:00Z')

const idle: ArenaQueueState = { ticket: null, party: null, partyInvites: [], proposal: null, cooldownUntil: null }
const proposed = (id: string, status: string, secondsLeft: number): ArenaQueueState => ({
  ...idle,
  proposal: { id, status, expiresAt: new Date(NOW + secondsLeft * 1000).toISOString() } as MatchProposal,
})

test.each([
  ['a team that still waits stays', proposed('1', 'PENDING', 5), idle, '1'],
  ['one whose time is up goes', proposed('1', 'PENDING', 0), idle, undefined],
  ['one that is decided goes', proposed('1', 'CONFIRMED', 5), idle, undefined],
  ['a newer one takes its place', proposed('1', 'PENDING', 5), proposed('2', 'PENDING', 5), '2'],
  ['nothing was known before', undefined, idle, undefined],
])('when a queue state arrives late, %s', (_, cached, fresh, shown) => {
  expect(mergeQueueProposal(cached, fresh, NOW).proposal?.id).toBe(shown)
})

test.each([
  [-5000, '0:00'],
  [59_999, '0:59'],
  [61_000, '1:01'],
  [3_600_000, '1:00:00'],
  [3_725_000, '1:02:05'],
])('%i ms read %s', (ms, text) => {
  expect(formatMatchDuration(ms)).toBe(text)
})

test.each([
  ['ör. Akşam rahat maçlar, mikrofon açık', false],
  ['x.com', false],
  ['abc.company', false],
  ['ab.co', true],
  ['bize gel: takim.gg/abc', true],
  ['HTTPS://yer', true],
  // Turkish lower case would turn the I into another letter.
  ['KANALIM LINK.TV', true],
  ['WWW.yer', true],
])('"%s" holds a link: %s', (text, expected) => {
  expect(hasLink(text)).toBe(expected)
})
