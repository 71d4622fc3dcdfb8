/*
 * Checks how typed weights are rounded and limited, and that each weight key can be read from and
 * written to the default settings.
 */
import { SETTING_DEFAULTS } from '@kelva/contract/staff/settings'
import { expect, test } from 'vitest'
import { ARENA_WEIGHT_GROUPS, clampToStep, weightOf, withWeight } from './weights'

test.each([
  ['0,47', 0.05, 0.45],
  ['0.475', 0.05, 0.5],
  ['11', 0.05, 10],
  ['-3', 1, 0],
  ['on', 1, 0],
])('%s on steps of %d is %d', (text, step, value) => {
  expect(clampToStep(text, { key: '', min: 0, max: 10, step })).toBe(value)
})

test('every number is found in the settings, and a change affects no other value', () => {
  const { arena } = SETTING_DEFAULTS
  for (const { key, min, max } of Object.values(ARENA_WEIGHT_GROUPS).flat()) {
    const value = weightOf(arena, key)
    expect(value >= min && value <= max, key).toBe(true)
    // Comparing the JSON text also notices a changed order of keys, or a list that became an
    // object.
    expect(JSON.stringify(withWeight(arena, key, value)), key).toBe(JSON.stringify(arena))
    expect(weightOf(withWeight(arena, key, max), key), key).toBe(max)
  }
})
