/*
 * Plays lists of events through `voiceNoteStep` and checks where each ends and which effects it
 * asked for on the way. No browser or clock is needed, since the events carry their own times.
 */
import { expect, test } from 'vitest'
import { type VoiceNoteEffect, type VoiceNoteEvent, type VoiceNoteState, voiceNoteStep } from './voiceNoteStep'

const press = { type: 'PRESS', mode: 'hold' } as const
/**
 * Recording begins at 5000, so a tick at 185100 is 180.1 seconds in, past the limit, and the
 * expected length is cut to 180.
 */
const granted = { type: 'GRANTED', at: 5000 } as const
/**
 * Counted from the grant: 2500 means time 7500, and a negative number is a release before the
 * browser has answered.
 */
const release = (after: number) => ({ type: 'RELEASE', at: 5000 + after }) as const

test.each<[string, VoiceNoteEvent[], Partial<VoiceNoteState>, VoiceNoteEffect[]]>([
  ['held and let go', [press, granted, release(2500)], { status: 'sending', elapsed: 2.5 }, ['start', 'send']],
  ['held too briefly', [press, granted, release(500)], { status: 'error', error: 'too-short' }, ['start', 'discard']],
  ['a tap goes on by itself', [press, granted, release(200)], { status: 'recording', mode: 'locked' }, ['start']],
  [
    'let go while the browser asks',
    [press, release(-2000), granted, release(1)],
    { status: 'recording', mode: 'locked' },
    ['start'],
  ],
  [
    'slid to the left',
    [press, granted, { type: 'SLIDE', dx: -80 }, release(3000)],
    { status: 'idle' },
    ['start', 'discard'],
  ],
  [
    'slid and slid back',
    [press, granted, { type: 'SLIDE', dx: -90 }, { type: 'SLIDE', dx: -79 }, release(3000)],
    { status: 'sending' },
    ['start', 'send'],
  ],
  [
    'the longest message sends itself',
    [press, granted, { type: 'TICK', at: 185_100 }, release(200_000)],
    { status: 'sending', elapsed: 180 },
    ['start', 'send'],
  ],
  ['a second press changes nothing', [press, granted, press], { status: 'recording' }, ['start']],
  [
    'refused, then tried again',
    [press, { type: 'DENIED', error: 'denied' }, press],
    { status: 'requesting' },
    ['start', 'discard', 'start'],
  ],
])('%s', (_, events, end, effects) => {
  // Every case starts idle and feeds each result into the next step.
  let state: VoiceNoteState = { status: 'idle' }
  const asked: (VoiceNoteEffect | undefined)[] = []
  for (const event of events) {
    const [next, effect] = voiceNoteStep(state, event)
    state = next
    asked.push(effect)
  }
  // Compares only the fields that the case names; `startedAt`, for one, is left open.
  expect(state).toMatchObject(end)
  // Steps without an effect are dropped, but the order and any repetition of the others must
  // match.
  expect(asked.filter(Boolean)).toEqual(effects)
})
