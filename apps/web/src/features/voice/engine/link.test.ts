/*
 * Checks the path from raw statistics to the quality shown: figures are read from reports,
 * classified with reasons, then smoothed over time. Time is passed in as numbers, so no test has
 * to wait.
 */
import { expect, test } from 'vitest'
import { classifyLink, LinkQualitySmoother, lossPercent, rttFromStats } from './link'

/**
 * Below every threshold, so each case changes just the figures it is about.
 */
const FINE = { rttMs: 20, jitterMs: 2, lossPct: 0, livekit: 'excellent' }

test.each([
  ['nothing known yet', { rttMs: null, jitterMs: null, lossPct: null, livekit: null }, 'good', []],
  ['a long way', { rttMs: 160 }, 'fair', ['ping']],
  ['lost packets', { lossPct: 9 }, 'poor', ['loss']],
  ['a verdict that our figures do not explain', { livekit: 'poor' }, 'poor', ['server']],
  ['a verdict that they explain', { rttMs: 160, livekit: 'poor' }, 'poor', ['ping']],
  ['a connection that is gone for the server', { rttMs: 160, livekit: 'lost' }, 'poor', ['ping', 'server']],
] as const)('%s', (_, figures, level, reasons) => {
  expect(classifyLink({ ...FINE, ...figures })).toMatchObject({ level, reasons })
})

test('a short disturbance is not shown, a bad connection is, and a better one at once', () => {
  const smoother = new LinkQualitySmoother()
  const [good, poor] = [classifyLink(FINE), classifyLink({ ...FINE, lossPct: 9 })]
  // One push every 2,000 ms. The good link at 2,000 cancels the first wait; the next begins at
  // 4,000 and reaches the 4,000 ms hold at 8,000.
  const shown = [poor, good, poor, poor, poor, good].map((link, i) => smoother.push(link, i * 2_000).level)
  expect(shown).toEqual(['good', 'good', 'good', 'good', 'poor', 'good'])
  expect(smoother.push(poor, 12_000, true).level).toBe('poor')
})

test('reads the round trip of the path in use, and the loss since the last measurement', () => {
  const entries = [
    { id: 'a', type: 'candidate-pair', nominated: true, state: 'succeeded', currentRoundTripTime: 0.3 },
    { id: 'b', type: 'candidate-pair', nominated: true, state: 'succeeded', currentRoundTripTime: 0.04 },
    { id: 't', type: 'transport', selectedCandidatePairId: 'b' },
  ]
  const reportOf = (listed: typeof entries) => new Map(listed.map((entry) => [entry.id, entry])) as RTCStatsReport
  expect(rttFromStats(reportOf(entries))).toBe(40)
  // Without a transport entry, the nominated pair that succeeded is used.
  expect(rttFromStats(reportOf(entries.slice(0, 1)))).toBe(300)
  expect(rttFromStats(reportOf([]))).toBeNull()

  expect(lossPercent(null, { lost: 5, total: 100 })).toBeNull()
  // The total counts received packets: 95 more arrived and 5 were lost, so 5 of 100 expected.
  expect(lossPercent({ lost: 5, total: 100 }, { lost: 10, total: 195 })).toBe(5)
  expect(lossPercent({ lost: 5, total: 100 }, { lost: 5, total: 100 })).toBe(0)
})
