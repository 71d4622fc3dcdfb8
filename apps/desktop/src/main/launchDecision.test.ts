/*
 * Checks the startup decision and its two helpers as plain functions, with no window or network.
 * Each table row lays a few overrides over one healthy base, so it names just the inputs that lead
 * to its step. The other tests cover the order of versions and the text shown during a download.
 */
import { expect, test } from 'vitest'
import { compareVersions, downloadLine, type LaunchInput, type LaunchStep, launchDecision } from './launchDecision'

const base: LaunchInput = { config: 'ok', minVersion: null, current: '1.0.9', update: 'none', autoInstall: true }

// Rows with a minimum use 1.0.10 against the current 1.0.9, which is lower as a number but not as
// text.
test.each<[string, Partial<LaunchInput>, LaunchStep]>([
  ['nothing newer', {}, 'start'],
  ['an update is installed first', { update: 'available' }, 'download'],
  ['unless the person decides that', { update: 'available', autoInstall: false }, 'start'],
  ['but a required one always', { update: 'available', autoInstall: false, minVersion: '1.0.10' }, 'download'],
  ['required, and nowhere to be had', { minVersion: '1.0.10' }, 'required'],
  ['no network', { config: 'offline', update: 'disabled' }, 'offline'],
  ['a feed that fails', { update: 'error' }, 'update-failed'],
  ['servers with troubles of their own', { config: 'error', update: 'error' }, 'start'],
])('%s', (_, input, step) => {
  expect(launchDecision({ ...base, ...input })).toBe(step)
})

test('versions compare by their numbers, and a trial version comes before its release', () => {
  const ordered = ['0.9', '1.0.0-beta.1', '1.0.0', '1.0.9', '1.0.10', '1.2']
  // Reversed first, so that the order can only come from the comparison.
  expect([...ordered].reverse().sort(compareVersions)).toEqual(ordered)
  expect(compareVersions('1.0', '1.0.0')).toBe(0)
})

test('the progress of the download is written as usual in each language', () => {
  const state = {
    phase: 'downloading',
    version: '',
    percent: 42.5,
    transferred: 12_900_000,
    total: 30_900_000,
    bytesPerSecond: 2_200_000,
  } as const
  // 42.5 rounds up to 43, and 12,900,000 / 1,048,576 is about 12.3.
  expect(downloadLine(state, 'tr')).toBe('%43 · 12,3 / 29,5 MB · 2,1 MB/sn')
  expect(downloadLine(state, 'en')).toBe('43% · 12.3 / 29.5 MB · 2.1 MB/s')
})
