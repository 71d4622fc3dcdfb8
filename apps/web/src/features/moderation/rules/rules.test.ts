import type { AutoModExecution, AutoModRule } from '@kelva/contract/moderation'
import { QueryClient } from '@tanstack/react-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession, useSessionStore } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { ME, userOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { i18n } from '../../../core/texts/i18n'
import { automodKeys, removeAutoModRule, switchAutoModRule, upsertAutoModRule } from './api'
import { FEED_LENGTH, useAutoModFeedStore } from './feedStore'
import { actionSummary, formatAutoModDuration } from './summaries'

const ruleOf = (id: string, fields: Partial<AutoModRule> = {}): AutoModRule => ({
  id,
  communityId: '5',
  name: `Kural ${id}`,
  trigger: 'INVITE_LINK',
  metadata: {},
  actions: [{ type: 'BLOCK_MESSAGE' }],
  exemptRoles: [],
  exemptChannels: [],
  enabled: true,
  ...fields,
})

let cache: QueryClient
beforeEach(() => {
  cache = new QueryClient()
  cache.setQueryData(automodKeys.rules('5'), [ruleOf('9'), ruleOf('10')])
})
const listed = () => cache.getQueryData<AutoModRule[]>(automodKeys.rules('5'))

test('rules are ordered by their creation, and are added only to a loaded list', () => {
  upsertAutoModRule(cache, ruleOf('11'))
  upsertAutoModRule(cache, ruleOf('8'))
  upsertAutoModRule(cache, ruleOf('9', { name: 'Yeni' }))
  expect(listed()?.map(({ id, name }) => [id, name])).toEqual([
    ['8', 'Kural 8'],
    ['9', 'Yeni'],
    ['10', 'Kural 10'],
    ['11', 'Kural 11'],
  ])
  upsertAutoModRule(cache, ruleOf('1', { communityId: '6' }))
  expect(cache.getQueryData(automodKeys.rules('6'))).toBeUndefined()
})

test('a refused switch undoes only itself, and one that the gateway has reported is no failure', async () => {
  let refuse = (_: unknown) => {}
  const patch = vi.spyOn(api, 'patch').mockImplementation(
    () =>
      new Promise((_, reject) => {
        refuse = reject
      }),
  )
  const first = switchAutoModRule(cache, ruleOf('9'), false)
  expect(listed()?.[0]).toMatchObject({ enabled: false })
  upsertAutoModRule(cache, ruleOf('9', { name: 'Onların', enabled: false }))
  refuse(new ApiError(403, 'MISSING_PERMISSIONS', ''))
  await expect(first).rejects.toThrow()
  expect(listed()?.[0]).toMatchObject({ name: 'Onların', enabled: true })

  const lost = switchAutoModRule(cache, ruleOf('9'), false)
  handleDispatch('AUTOMOD_RULE_UPDATE', ruleOf('9', { enabled: false }))
  refuse(new ApiError(0, 'NETWORK', ''))
  await lost
  expect(listed()?.[0]).toMatchObject({ enabled: false })

  const second = switchAutoModRule(cache, ruleOf('9'), false)
  removeAutoModRule(cache, '5', '9')
  refuse(new ApiError(404, 'UNKNOWN_AUTOMOD_RULE', ''))
  await expect(second).rejects.toThrow()
  patch.mockImplementation(async () => {
    removeAutoModRule(cache, '5', '10')
    return ruleOf('10', { enabled: false })
  })
  await switchAutoModRule(cache, ruleOf('10'), false)
  expect(listed()).toEqual([])
})

const execution = (id: number, communityId = '5'): AutoModExecution => ({
  id: String(id),
  communityId,
  ruleName: 'Kural',
  userId: '8',
  channelId: '51',
  action: { type: 'BLOCK_MESSAGE' },
  createdAt: '2026-01-01T00:00:00Z',
})

test('the feed keeps the newest actions, cleared ones stay hidden, and nothing remains after a sign-out', () => {
  applySession({ accessToken: 'token', user: ME })
  const { seed, push, clear } = useAutoModFeedStore.getState()
  const shown = () => useAutoModFeedStore.getState().byCommunity['5']?.map(({ id }) => Number(id))
  seed(
    '5',
    Array.from({ length: FEED_LENGTH }, (_, index) => execution(index + 1)),
  )
  push(execution(100))
  push(execution(99))
  push(execution(1, '6'))
  expect(shown()?.slice(0, 3)).toEqual([100, 99, 20])
  expect(shown()).toHaveLength(FEED_LENGTH)
  clear('5')
  seed('5', [execution(100), execution(7)])
  expect(shown()).toEqual([])
  push(execution(101))
  expect(shown()).toEqual([101])

  useSessionStore.getState().clear(false)
  applySession({ accessToken: 'token', user: { ...ME, ...userOf('77') } })
  expect(useAutoModFeedStore.getState()).toMatchObject({ byCommunity: {}, hiddenUpTo: {} })
})

test('durations are shown in the largest whole unit, and a hidden channel has no name', () => {
  const t = i18n.getFixedT('cimode')
  const units = [600, 5400, 90, 1_209_600].map((seconds) => formatAutoModDuration(t, seconds))
  expect(units.map((key) => key.split('.').at(-1))).toEqual(['minute', 'minute', 'second', 'week'])
  expect(actionSummary(t, { type: 'SEND_ALERT', channelId: '51' }, () => undefined)).toContain('SEND_ALERT_unknown')
})
