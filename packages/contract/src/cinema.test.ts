/*
 * Checks where a shared film stands at a given server time, who may control it, and which texts
 * lead to a video. The clock is passed in as a number, so no case waits or depends on the real
 * time.
 */
import { expect, test } from 'vitest'
import { expectedPositionMs, hasRemote, projectPlaybackStatus, type Salon } from './cinema'
import { parseYouTubeId } from './videoLinks'

/**
 * At server time 1000 the film stands at 60 seconds; the cases below count from there.
 */
const state = { status: 'playing', positionMs: 60_000, refServerTs: 1000, rate: 1 } as const

// At 11,000 ten seconds have passed, so a rate of 1.05 adds 10,500 to 60,000. A known duration
// caps the result, and a negative position is raised to 0.
test.each([
  ['plays on from its moment', state, 11_000, null, 70_000],
  ['waits for its moment', state, 500, null, 60_000],
  ['plays at the shared speed', { ...state, rate: 1.05 }, 11_000, null, 70_500],
  ['counts down, then plays', { ...state, status: 'countdown' as const }, 3000, null, 62_000],
  ['stands', { ...state, status: 'paused' as const }, 11_000, null, 60_000],
  ['ends', state, 11_000, 65_000, 65_000],
  ['begins at its beginning', { ...state, positionMs: -500 }, 1000, null, 0],
])('the film %s', (_, playback, now, durationMs, expected) => {
  expect(expectedPositionMs(playback, now, durationMs)).toBe(expected)
})

test('a countdown ends exactly at its time', () => {
  const countdown = { status: 'countdown', refServerTs: 1000 } as const
  expect([999, 1000].map((now) => projectPlaybackStatus(countdown, now))).toEqual(['countdown', 'playing'])
})

test('the owner and those whom the salon lets may control the film, but only its owner a shared screen', () => {
  const salon = { ownerId: '1', sourceType: 'youtube', remotePolicy: 'selected', remoteUserIds: ['2'] } as const
  // `as const` makes the salon's list readonly, so each call lays a fresh, mutable one over it.
  const holders = (change: Partial<Pick<Salon, 'sourceType' | 'remotePolicy'>>) =>
    ['1', '2', '3'].filter((id) => hasRemote({ ...salon, remoteUserIds: ['2'], ...change }, id))
  expect(holders({})).toEqual(['1', '2'])
  expect(holders({ remotePolicy: 'all' })).toEqual(['1', '2', '3'])
  expect(holders({ remotePolicy: 'owner' })).toEqual(['1'])
  // User 2 is still selected here, yet a shared screen overrides the policy.
  expect(holders({ sourceType: 'screen' })).toEqual(['1'])
})

const ID = 'dQw4-9Wg_cQ'

test.each([
  ID,
  `  ${ID} `,
  `https://www.youtube.com/watch?list=x&v=${ID}`,
  `HTTP://M.YouTube.com/watch?v=${ID}`,
  `music.youtube.com/watch?v=${ID}`,
  `youtu.be/${ID}?t=42`,
  `https://youtube.com/shorts/${ID}`,
  `https://www.youtube-nocookie.com/embed/${ID}`,
  `https://youtube.com//live/${ID}/`,
])('a video is found in "%s"', (link) => expect(parseYouTubeId(link)).toBe(ID))

// Identifiers one character short or long are refused, as are hosts that merely contain the right
// name.
test.each([
  '',
  'dQw4-9Wg_c',
  `ftp://youtube.com/watch?v=${ID}`,
  'https://youtube.com/watch',
  `https://youtube.com/watch?v=${ID}1`,
  `https://www.m.youtube.com/watch?v=${ID}`,
  `https://youtube.com.example/watch?v=${ID}`,
  'https://youtu.be/',
  `https://youtube.com/user/${ID}`,
])('no video is found in "%s"', (link) => expect(parseYouTubeId(link)).toBeNull())
