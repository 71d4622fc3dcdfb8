import { expect, test } from 'vitest'
import type { VoiceSession } from '../../core/voice/session'
import { streamToWatch } from './streamRules'

const [ECE, MERT, CAN] = ['2', '3', '4'] as const

test.each<[string, string[], string | null, VoiceSession['leftStreams'], string | null]>([
  ['a stream is watched as long as it goes on', [ECE, MERT], MERT, { [ECE]: 'aside' }, MERT],
  ['after it, the one that it took the place of', [ECE], null, { [ECE]: 'aside' }, ECE],
  ['somebody new comes before what was put aside', [ECE, CAN], null, { [ECE]: 'aside', [MERT]: 'stopped' }, CAN],
  ['whoever stopped one still sees who shares next', [ECE, MERT], null, { [ECE]: 'stopped' }, MERT],
  ['what was stopped stays stopped', [ECE], null, { [ECE]: 'stopped' }, null],
  ['a stream of one’s own hides nobody else’s', [ECE], '1', {}, ECE],
])('%s', (_, sharers, watching, leftStreams, next) => {
  expect(streamToWatch(sharers, { watching, leftStreams })).toBe(next)
})
