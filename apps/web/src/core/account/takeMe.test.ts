import type { User } from '@kelva/contract/records'
import { beforeEach, expect, test } from 'vitest'
import { handleDispatch } from '../gateway/gateway'
import { ME, userOf } from '../realtime/fixtures'
import { applySession, useSessionStore } from './session'
import { takeMe } from './takeMe'

const shown = () => useSessionStore.getState().me
const answer: User = { ...ME, displayName: 'Old' }

beforeEach(() => applySession({ accessToken: 'token', user: ME }))

test.each<[string, () => void, string]>([
  ['is shown', () => {}, 'Old'],
  [
    'does not undo what was changed elsewhere',
    () => handleDispatch('USER_UPDATE', { ...ME, displayName: 'New' }),
    'New',
  ],
  [
    'does not reach the next person',
    () => applySession({ accessToken: 'token', user: userOf('9', { displayName: 'Next' }) }),
    'Next',
  ],
])('a late answer about oneself %s', async (_, meanwhile, name) => {
  await takeMe(async () => {
    meanwhile()
    return answer
  })
  expect(shown()?.displayName).toBe(name)
})
