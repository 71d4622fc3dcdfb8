/*
 * Tests the lists of invites and bans against a mocked API, and the text search for bans on its
 * own. The component tests start from an empty query cache, a session and a READY event with one
 * community, then open a section and work it as a user would. What the mocked GET returns is
 * changed midway, so that a test can tell a refetched list from one that was edited in place.
 * Expected texts are Turkish.
 */
import type { CommunityBan } from '@kelva/contract/communities'
import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../core/account/session'
import { handleDispatch } from '../../core/gateway/gateway'
import { channelOf, communityOf, ME, readyOf, settingsOf, userOf } from '../../core/realtime/fixtures'
import { ApiError, api } from '../../core/server/api'
import { queryClient } from '../../core/server/queryClient'
import { ensureNamespaces } from '../../core/texts/i18n'
import { openApp } from '../../shell/testApp'
import { BansSection } from './bans/BansSection'
import { banMatchesSearch } from './bans/banSearch'
import { InvitesSection } from './invites/InvitesSection'

/**
 * Zero in maxUses stands for no limit and is shown as ∞. An invite without expiresAt is shown as
 * one that never ends.
 */
const invite = (code: string, fields = {}) => ({ code, maxAgeSec: 0, maxUses: 0, uses: 3, temporary: false, ...fields })

beforeAll(() => ensureNamespaces(['communitySettings', 'community']))
beforeEach(() => {
  // The query client is shared by the tests of this file, so a list cached by one test would
  // otherwise be shown in the next.
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  // Community 5 knows channel 51 and not 52, which the first test needs for its hidden channel.
  handleDispatch('READY', readyOf({ communities: [communityOf('5', { channels: [channelOf('5', '51')] })] }))
})

test('rows say how long an invite is still valid, and one that somebody else has just ended disappears as usual', async () => {
  const list = [
    invite('sonsuz', { channelId: '51' }),
    invite('eski', { maxUses: 10, expiresAt: '2020-01-01T00:00:00Z', channelId: '52' }),
  ]
  const get = vi.spyOn(api, 'get').mockResolvedValue(list)
  await openApp(<InvitesSection communityId="5" />)
  // The first row is the header of the table and is skipped.
  const [, first, second] = await screen.findAllByRole('row')
  expect(first!.textContent).toBe('sonsuzBilinmiyor3 / ∞Asla# channel-51')
  // The expiry date lies in the past, and channel 52 is unknown to the store, hence the texts for
  // an expired invite and a hidden channel.
  expect(second!.textContent).toBe('eskiBilinmiyor3 / 10Süresi dolduGizli kanal')

  // The server no longer knows the invite. The user wanted it gone, so the outcome must look like
  // a success, toast included.
  const remove = vi.spyOn(api, 'delete').mockRejectedValue(new ApiError(404, 'UNKNOWN_INVITE', 'Davet yok.'))
  get.mockResolvedValue(list.slice(0, 1))
  await userEvent.click(within(second!).getByRole('button', { name: 'eski davetini iptal et' }))
  await userEvent.click(within(await screen.findByRole('dialog')).getByRole('button', { name: 'Daveti iptal et' }))
  expect(remove).toHaveBeenCalledWith('/invites/eski')
  await screen.findByText('eski daveti iptal edildi')
  // The header and the one invite that is left.
  await waitFor(() => expect(screen.getAllByRole('row')).toHaveLength(2))
})

test('while others watch, the code of an invite is shown nowhere, but can still be copied', async () => {
  vi.spyOn(api, 'get').mockResolvedValue([invite('abcd')])
  await openApp(<InvitesSection communityId="5" />)
  await screen.findByText('abcd')
  // Streamer mode is switched on after the code has been drawn, so the test also proves that an
  // open list masks itself again.
  act(() => handleDispatch('USER_SETTINGS_UPDATE', settingsOf({ streamerMode: true })))
  await userEvent.click(screen.getByRole('button', { name: '•••••• davetini iptal et' }))
  await screen.findByRole('dialog')
  // Searches the whole markup, so a code left in a title or an accessible name fails as well as
  // one in visible text. The dialog is open at this point and is covered too.
  expect(document.documentElement.outerHTML).not.toContain('abcd')
  await userEvent.keyboard('{Escape}')
  await userEvent.click(screen.getByRole('button', { name: '•••••• davet bağlantısını kopyala' }))
  expect(await navigator.clipboard.readText()).toMatch(/\/invite\/abcd$/)
})

const banOf = (user: CommunityBan['user']): CommunityBan => ({
  user,
  reason: 'Reklam',
  moderatorId: ME.id,
  createdAt: '2026-01-01T00:00:00Z',
})

test('a lifted ban is gone at once, however long the list takes to come again', async () => {
  const get = vi.spyOn(api, 'get').mockResolvedValue({ bans: [banOf(userOf('8', { displayName: 'İrem' }))] })
  vi.spyOn(api, 'delete').mockResolvedValue(undefined)
  await openApp(<BansSection communityId="5" />)
  await userEvent.click(await screen.findByRole('button', { name: 'Yasağı kaldır' }))
  // From here on a GET never settles. The empty list can therefore appear only if the ban is taken
  // out of the cached data, without waiting for a new answer.
  get.mockReturnValue(new Promise(() => {}))
  await userEvent.click(within(await screen.findByRole('dialog')).getByRole('button', { name: 'Yasağı kaldır' }))
  await screen.findByText('Yasaklı kimse yok')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})

// The cases follow Turkish casing and look at several fields. " İREM " is trimmed and lowered to
// "irem", the username. "ISI" becomes "ısı", which is not in "ışıl" because s and ş differ, while
// "ışı" is. "123" is found inside the identifier 91234, "reklam" in the reason, and an empty
// search finds everything.
test.each([
  ['', true],
  [' İREM ', true],
  ['ISI', false],
  ['ışı', true],
  ['123', true],
  ['reklam', true],
  ['başka', false],
])('a search for "%s" finds the ban: %s', (text, isFound) => {
  const user = userOf('91234', { username: 'irem', displayName: 'Işıl' })
  expect(banMatchesSearch(banOf(user), text)).toBe(isFound)
})
