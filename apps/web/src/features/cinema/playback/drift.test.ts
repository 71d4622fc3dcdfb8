import { expect, test } from 'vitest'
import { decideDriftAction, maxDrift } from './drift'

test.each([
  [1001, 1, true, { action: 'seek' }],
  [1000, 1, true, { action: 'rate', rate: 0.95 }],
  [-150, 1, true, { action: 'rate', rate: 1.05 }],
  [149, 1, true, { action: 'none', rate: 1 }],
  [-150, 1, false, { action: 'seek' }],
  [50, 0.95, true, { action: 'rate', rate: 0.95 }],
  [49, 0.95, true, { action: 'rate', rate: 1 }],
  [-60, 0.95, true, { action: 'rate', rate: 1.05 }],
])('%i ms at speed %d (changeable: %s) is answered with %j', (drift, rate, canChangeRate, action) => {
  expect(decideDriftAction(drift, rate, canChangeRate)).toEqual(action)
})

test('the largest drift counts, in either direction', () => {
  expect([maxDrift(null, []), maxDrift(null, [-300, 200]), maxDrift(-20, [])]).toEqual([null, 300, 20])
})
