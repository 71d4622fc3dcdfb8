/*
 * Checks `saveRecord` against a mocked `api`. The `quests` variable plays the server's list, and
 * the tests change it to stand for what happened there since the editor was opened or between two
 * saves.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError, api } from '../../../core/server/api'
import { saveRecord } from './savedRecord'

interface Quest {
  id: string
  title: { tr: string; en: string }
  rewardZel: number
}
const LISTED = { address: '/quests', list: 'quests' }
/**
 * The title has a trailing space and another key order than in `quest`, yet both must count as the
 * same record.
 */
const body = { title: { tr: 'Gece nöbeti ', en: 'Night watch' }, rewardZel: 50, reason: 'Yeni sezon' }
const quest: Quest = { id: '1', title: { en: 'Night watch', tr: 'Gece nöbeti' }, rewardZel: 50 }

let quests: Quest[]
beforeEach(() => {
  vi.restoreAllMocks()
  quests = []
  vi.spyOn(api, 'get').mockImplementation(async () => ({ quests }) as never)
})

test('a new record whose answer was lost is created once, and an equal one can be created later', async () => {
  const post = vi.spyOn(api, 'post').mockResolvedValue({} as never)
  const save = () => saveRecord<Quest>(LISTED, null, () => body)
  quests = [quest]
  await save()
  const second = { ...quest, id: '2' }
  // The record reaches the list although the answer fails, so the next save must return it instead
  // of posting again.
  post.mockImplementationOnce(async () => {
    quests = [quest, second]
    throw new ApiError(0, 'NETWORK', '')
  })
  await expect(save()).rejects.toMatchObject({ status: 0 })
  expect(await save()).toBe(second)
  expect(post).toHaveBeenCalledTimes(2)
  await save()
  expect(post).toHaveBeenCalledTimes(3)
})

test('changes of an old record are applied to its newest state', async () => {
  const patch = vi.spyOn(api, 'patch').mockResolvedValue({} as never)
  // The editor was opened at 50 and the list now says 70, so the PATCH must carry 70.
  quests = [{ ...quest, rewardZel: 70 }]
  await saveRecord<Quest>(LISTED, quest, (newest) => ({ ...newest, reason: body.reason }))
  expect(patch).toHaveBeenCalledWith('/quests/1', { ...quest, rewardZel: 70, reason: body.reason })
})
