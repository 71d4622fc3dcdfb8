/*
 * Opens the aside with two loaded members, right-clicks one and lets the other come online, to
 * show that the open menu keeps its entries. State enters as gateway events through
 * handleDispatch, while the mocked send keeps the aside's own subscription messages from going
 * out.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { gateway, handleDispatch } from '../../../core/gateway/gateway'
import { communityOf, ME, memberOf, partialEvent, readyOf, userOf } from '../../../core/realtime/fixtures'
import { openApp } from '../../../shell/testApp'
import { MemberAside } from './MemberAside'

beforeEach(() => void vi.spyOn(gateway, 'send').mockImplementation(() => {}))

test('the menu of a member stays open while somebody comes or goes', async () => {
  const [ece, can] = [userOf('2', { displayName: 'Ece' }), userOf('3', { displayName: 'Can' })]
  const presence = (userId: string, status: string) => ({ userId, status, activities: [], customStatus: null })
  applySession({ accessToken: 'token', user: ME })
  handleDispatch('READY', readyOf({ users: [ece, can], communities: [communityOf('5')] }))
  handleDispatch(
    ...partialEvent('COMMUNITY_MEMBERS_CHUNK', {
      communityId: '5',
      members: [ME, ece, can].map((user) => memberOf('5', user)),
      presences: [presence('2', 'online')],
    }),
  )
  await openApp(<MemberAside communityId="5" />)
  fireEvent.contextMenu(await screen.findByText('Ece'))
  const [entry] = await screen.findAllByRole('menuitem')
  // A press inside the menu must not replace the remembered row, or memberMenu would find no user
  // and return no items.
  fireEvent.pointerDown(entry!)
  // Can has no presence so far and counts as offline, so this moves a row between groups and
  // renders the list again.
  act(() => handleDispatch(...partialEvent('PRESENCE_UPDATE', presence('3', 'online'))))
  expect(screen.getAllByRole('menuitem').length).toBeGreaterThan(0)
})
