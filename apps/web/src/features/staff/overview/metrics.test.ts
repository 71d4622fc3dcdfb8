/*
 * Checks how kpiChange classifies a value against the one before, and whether a rise counts as
 * good, bad or neither.
 */
import { expect, test } from 'vitest'
import { kpiChange } from './metrics'

/**
 * The share is left out; toMatchObject ignores fields that aren't named here.
 */
const changed = (isUp: boolean, judgement: 'good' | 'bad' | null) => ({ kind: 'changed', isUp, judgement })

// The threshold cases: 1000 after 996 is a rise of about 0.4 %, so 'same', while 1000 after 990 is
// about 1 % and counts as changed.
test.each([
  ['nobody knows the time before', 'users.new', 5, null, { kind: 'noPrevious' }],
  ['nothing then and nothing now', 'users.new', 0, 0, { kind: 'same' }],
  ['a first time has no percentage', 'users.new', 5, 0, { kind: 'wasZero' }],
  ['less than half a percent is no change', 'users.new', 1000, 996, { kind: 'same' }],
  ['one percent is', 'users.new', 1000, 990, changed(true, 'good')],
  ['fewer accounts are bad', 'users.new', 90, 100, changed(false, 'bad')],
  ['more reports are bad', 'reports.new', 110, 100, changed(true, 'bad')],
  ['fewer reports are good', 'reports.new', 90, 100, changed(false, 'good')],
  ['a fuller storage is neither', 'storage.bytes', 200, 100, changed(true, null)],
])('%s', (_, metric, value, previous, expected) => {
  expect(kpiChange({ metric, value, previous, kind: 'sum' })).toMatchObject(expected)
})
