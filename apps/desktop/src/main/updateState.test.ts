/*
 * Feeds single events to reduceUpdate and compares the state that comes out, then checks which
 * reason updateDisabledReason gives when several apply. The marker 'the same' in the table stands
 * for the very object that went in.
 */
import type { UpdateState } from '@kelva/shared/desktopBridge'
import { expect, test } from 'vitest'
import { reduceUpdate, type UpdateEvent, updateDisabledReason } from './updateState'

/**
 * Out of bounds on purpose: 130 percent has to come out as 100, and -1 transferred bytes as 0, as
 * in the state below.
 */
const progress = { type: 'progress', percent: 130, transferred: -1, total: 10, bytesPerSecond: 2 } as const
const downloading: UpdateState = {
  phase: 'downloading',
  version: '1.1.0',
  percent: 100,
  transferred: 0,
  total: 10,
  bytesPerSecond: 2,
}
const downloaded: UpdateState = { phase: 'downloaded', version: '1.1.0' }
const disabled: UpdateState = { phase: 'disabled', reason: 'dev' }

test.each<[string, UpdateState, UpdateEvent, UpdateState | 'the same']>([
  ['an installation without updates stays one', disabled, { type: 'available', version: '2' }, 'the same'],
  ['a later failure takes no downloaded update away', downloaded, { type: 'error', message: 'x' }, 'the same'],
  [
    'a newer download replaces one',
    downloaded,
    { type: 'downloaded', version: '1.2.0' },
    { ...downloaded, version: '1.2.0' },
  ],
  ['a check does not hide a running download', downloading, { type: 'check' }, 'the same'],
  ['nor does what it finds', downloading, { type: 'available', version: '1.2.0' }, 'the same'],
  [
    'progress keeps the version and its numbers within bounds',
    { phase: 'available', version: '1.1.0' },
    progress,
    downloading,
  ],
  ['progress out of nowhere knows no version', { phase: 'idle' }, progress, { ...downloading, version: '' }],
  [
    'a long message is cut',
    { phase: 'checking' },
    { type: 'error', message: 'x'.repeat(500) },
    { phase: 'error', message: 'x'.repeat(300) },
  ],
])('%s', (_, state, event, expected) => {
  const next = reduceUpdate(state, event)
  // Identity matters here, not just equal content: the updater sends no event to the rest of the
  // host when it gets the same object back.
  if (expected === 'the same') expect(next).toBe(state)
  else expect(next).toEqual(expected)
})

test('the first reason against updating counts', () => {
  // Nothing speaks against updating here. Most cases below then break two conditions at once,
  // which shows the order of the checks.
  const good = { store: false, packaged: true, forceDev: false, feedUrl: 'https://x', portable: false, supported: true }
  expect(updateDisabledReason(good)).toBeNull()
  expect(updateDisabledReason({ ...good, store: true, feedUrl: null })).toBe('store')
  expect(updateDisabledReason({ ...good, packaged: false, feedUrl: null })).toBe('dev')
  // Forcing updates in development lifts only the 'dev' reason; a feed is still required.
  expect(updateDisabledReason({ ...good, packaged: false, forceDev: true, feedUrl: null })).toBe('no-feed')
  expect(updateDisabledReason({ ...good, portable: true })).toBe('unsupported')
})
