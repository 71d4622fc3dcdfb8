import type { RatingForm, TeammateRating } from '@kelva/contract/arena'
import { expect, test } from 'vitest'
import { userOf } from '../../../core/realtime/fixtures'
import { answered, canSend, currentRatings, type RatingDraft, toggleReason, toggleTag } from './ratingDraft'

const formOf = (mine: TeammateRating | null = null, fields: Partial<RatingForm> = {}): RatingForm => ({
  open: true,
  deadline: null,
  sessionName: 'Gece Nöbeti',
  gameName: 'Son Kale',
  zelReward: null,
  squadsOpen: true,
  createSquad: true,
  tags: [],
  reasons: [],
  members: ['1', '2'].map((id) => ({ user: userOf(id), roleName: null, mine: id === '1' ? mine : null })),
  ...fields,
})
const yes = answered(true)
const no = answered(false)
const rude = toggleReason(no, 'rude')

test.each<[string, RatingDraft['answers'], TeammateRating | null, Record<string, boolean>, boolean]>([
  ['nobody is rated by an untouched form', {}, null, {}, false],
  ['one answer is enough, and whoever is left out is not sent', { '2': yes }, null, { '2': true }, true],
  [
    'a refusal needs its reason, whatever the others got',
    { '1': yes, '2': no },
    null,
    { '1': true, '2': false },
    false,
  ],
  ['a refusal with a reason can go', { '2': rude }, null, { '2': false }, true],
  ['what was sent before stands until it is touched', {}, yes, { '1': true }, true],
  ['the latest word counts', { '1': rude }, yes, { '1': false }, true],
])('%s', (_, answers, mine, sent, isReady) => {
  const current = currentRatings(formOf(mine), { answers })
  expect(Object.fromEntries(current.ratings.map(({ userId, rematch }) => [userId, rematch]))).toEqual(sent)
  expect(current.createSquad).toBe(true)
  expect(canSend(current)).toBe(isReady)
})

test('a closed form shows the ratings that count, and not what was never sent', () => {
  const draft = { answers: { '1': rude }, createSquad: false }
  expect(currentRatings(formOf(yes, { open: false }), draft)).toEqual({
    ratings: [{ userId: '1', ...yes }],
    createSquad: true,
  })
})

test('nobody gets a fourth tag, and another one replaces a removed one', () => {
  const three = ['calm', 'fun', 'tactical'].reduce(toggleTag, yes)
  expect(toggleTag(three, 'patient')).toBe(three)
  expect(toggleTag(toggleTag(three, 'fun'), 'patient').tagCodes).toEqual(['calm', 'tactical', 'patient'])
})
