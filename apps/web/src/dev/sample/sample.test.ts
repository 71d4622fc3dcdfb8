/*
 * Checks the rules that the sample data helpers promise: the fallback person, the padded time
 * label, and how reactions and votes are counted.
 */
import { expect, test } from 'vitest'
import { messageHead } from './messages'
import { PERSON, SAMPLE_ME, samplePerson } from './people'
import { withVotes } from './polls'
import { addSampleReaction, sampleReaction, toggleSampleReaction } from './reactions'

test('an unknown identifier gives the first person', () => {
  // `toString` is in the list because every plain object inherits that name, so a bare property
  // lookup would find a function instead of falling back.
  for (const id of ['', 'pixel-world', 'toString']) expect(samplePerson(id)).toBe(SAMPLE_ME)
  expect(messageHead(PERSON.nuve, 9, 5)).toMatchObject({ author: { name: 'Nuve' }, timeLabel: 'Bugün 09:05' })
})

test('a reaction goes with the last who gave it, and picking an emoji never takes one back', () => {
  const list = [sampleReaction('👍', 1, true), sampleReaction('🔥', 8)]
  // Shortens each reaction to a string such as `🔥9 mine`, so that order, count and ownership are
  // compared at once.
  const shown = (items: readonly { key: string; count: number; mine: boolean }[]) =>
    items.map(({ key, count, mine }) => `${key}${count}${mine ? ' mine' : ''}`)
  expect(shown(toggleSampleReaction(list, '👍'))).toEqual(['🔥8'])
  expect(shown(toggleSampleReaction(list, '🔥'))).toEqual(['👍1 mine', '🔥9 mine'])
  // `toBe` compares identity: the very same list must come back, not an equal copy.
  expect(addSampleReaction(list, '👍')).toBe(list)
  expect(shown(addSampleReaction(list, '🔥'))).toEqual(['👍1 mine', '🔥9 mine'])
  expect(addSampleReaction(list, '🎉').at(-1)).toEqual({ key: '🎉', emoji: '🎉', count: 1, mine: true, isNew: true })
})

test('a vote moves with the choice, and the same vote again changes nothing', () => {
  const options = [
    { id: 'a', label: 'A', votes: 5, mine: true },
    { id: 'b', label: 'B' },
  ]
  const moved = withVotes(options, ['b'])
  // `a` loses the viewer's vote, 5 to 4, and `b`, which has no count, starts from 0 and gets 1.
  expect(moved.map(({ votes, mine }) => [votes, mine])).toEqual([
    [4, false],
    [1, true],
  ])
  expect(withVotes(moved, ['b'])).toEqual(moved)
})
