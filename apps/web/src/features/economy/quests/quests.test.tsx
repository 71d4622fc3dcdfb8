/*
 * Checks the choice of the next step with a table of quests, and then walks one quest through
 * visit, return and claim in the rendered list. The server is played by spies on the api object,
 * and the quest they hand out changes from step to step.
 */
import type { Quest } from '@kelva/contract/market'
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { ME } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { QuestList } from './QuestList'
import { questAction } from './questAction'

const LINK = 'https://sponsor.test/'
/**
 * An unfinished sponsor quest that has not been visited, so without changes its next step is the
 * visit.
 */
const questOf = (fields: Partial<Quest> = {}): Quest => ({
  id: '5',
  title: { tr: 'Sponsoru ziyaret et' },
  description: { tr: '' },
  rewardZel: 50,
  source: 'SPONSOR',
  sponsorName: null,
  goalType: 'LINK_CLICK_AND_RETURN',
  goalValue: 1,
  progress: 0,
  endsAt: '2027-06-01T00:00:00.000Z',
  perUserLimit: 1,
  claims: 0,
  linkUrl: LINK,
  visitStartedAt: null,
  blocked: { reason: 'incomplete' },
  ...fields,
})

beforeAll(() => ensureNamespaces(['market', 'community']))
beforeEach(() => {
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
})

test.each<[string, Partial<Quest>, ReturnType<typeof questAction>]>([
  ['a reached goal can be claimed', { blocked: null }, { kind: 'claim' }],
  ['the sponsor’s page comes first', {}, { kind: 'visit', address: LINK }],
  ['then the way back', { visitStartedAt: '2027-01-01T00:00:00.000Z' }, { kind: 'return' }],
  ['an ended quest has no page to open', { blocked: { reason: 'ended' } }, { kind: 'blocked', reason: 'ended' }],
  ['nor has one without an address', { linkUrl: null }, { kind: 'blocked', reason: 'incomplete' }],
  ['nor one that leads into a script', { linkUrl: 'javascript:alert(1)' }, { kind: 'blocked', reason: 'incomplete' }],
])('%s', (_, fields, action) => expect(questAction(questOf(fields))).toEqual(action))

test('a visit is followed by the way back, which may come too soon, and then by one reward', async () => {
  // Stands for the server's current state, which the spy reads on each request. It has to change
  // before each step is clicked, since the list is read again afterwards and an old quest would
  // undo the step.
  let quest = questOf()
  vi.spyOn(api, 'get').mockImplementation(async () => ({ quests: [quest] }))
  const post = vi.spyOn(api, 'post')
  await openApp(<QuestList />)
  const link = await screen.findByRole('link', { name: 'Sponsor sayfasını aç' })
  expect([link.getAttribute('target'), link.getAttribute('rel')]).toEqual(['_blank', 'noopener noreferrer sponsored'])

  quest = questOf({ visitStartedAt: '2027-01-01T00:00:00.000Z' })
  post.mockResolvedValueOnce(quest)
  // The test has no sponsor's page.
  link.addEventListener('click', (event) => event.preventDefault())
  await userEvent.click(link)
  const back = await screen.findByRole('button', { name: 'Geri döndüm' })

  // The quest stays as it was, so the same button remains for a second try. The text checked below
  // comes from the reason in the details, not from the empty message.
  post.mockRejectedValueOnce(new ApiError(409, 'MARKET_BLOCKED', '', { reason: 'too-soon' }))
  await userEvent.click(back)
  await screen.findByText('Sponsor sayfasında en az 30 saniye kal')

  quest = questOf({ blocked: null, progress: 1 })
  post.mockResolvedValueOnce(quest)
  await userEvent.click(screen.getByRole('button', { name: 'Geri döndüm' }))
  const claim = await screen.findByRole('button', { name: 'Talep et' })

  // Drops the calls for the visit and the return, so that the count at the end covers the claim
  // alone.
  post.mockClear()
  quest = questOf({ blocked: { reason: 'limit' }, progress: 1, claims: 1 })
  post.mockResolvedValue({ reward: { amount: 50, held: true }, quest })
  // Both clicks happen before React can draw the button as busy. The second one therefore has to
  // be stopped by the action itself, not by a disabled button.
  act(() => {
    claim.click()
    claim.click()
  })
  await screen.findByText('+50 ZEL beklemede')
  await waitFor(() => screen.getByRole('button', { name: 'Tamamlandı' }))
  expect(post).toHaveBeenCalledExactlyOnceWith('/quests/5/claim')
})
