/*
 * Runs the matrix page against a store filled by gateway events and checks its rows through the
 * accessibility tree. One long test walks through the scopes, deletes the channel that is being
 * shown, and then searches. The order matters, since the deletion needs the last chosen channel
 * and the search starts from the community table that follows it.
 */
import { permissionMask } from '@kelva/contract/permissions'
import { act, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { channelOf, communityOf, ME, memberOf, readyOf, roleOf } from '../../../core/realtime/fixtures'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { PermissionMatrix } from './PermissionMatrix'

beforeAll(() => ensureNamespaces(['communitySettings', 'community']))

/**
 * Hidden elements are left out by getAllByRole, so this counts the permissions on show even though
 * filtered rows stay in the document. It throws if there are none, which is why the last step
 * looks for the message instead.
 */
const rowCount = () => screen.getAllByRole('rowheader').length

test('the table shows the chosen channel while that exists, and the permissions that a search finds', async () => {
  applySession({ accessToken: 'token', user: ME })
  // Role permissions travel as decimal text, so the mask is turned into a string.
  const roles = [roleOf('5', { isEveryone: true, permissions: String(permissionMask('VIEW_CHANNEL')) })]
  // Lobi has no parent and must therefore be listed before the category, although it comes last
  // here.
  const channels = [
    channelOf('5', '60', { type: 'CATEGORY', name: 'Sohbet' }),
    channelOf('5', '61', { parentId: '60', name: 'genel' }),
    channelOf('5', '62', { type: 'VOICE', name: 'Lobi' }),
  ]
  handleDispatch('READY', readyOf({ communities: [communityOf('5', { roles, channels, member: memberOf('5', ME) })] }))
  await openApp(<PermissionMatrix communityId="5" />)
  const scope = screen.getByRole('combobox', { name: 'Kapsam' })
  expect(
    within(scope)
      .getAllByRole('option')
      .map(({ textContent }) => textContent),
  ).toEqual(['Topluluk geneli', '#Lobi · Ses', 'Sohbet (kategori)', '#genel · Metin'])
  // The community shows each permission; a category or channel shows just those that its type can
  // overwrite, hence the smaller counts.
  for (const [channelId, count] of [
    ['', 44],
    ['60', 34],
    ['61', 20],
    ['62', 19],
  ] as const) {
    await userEvent.selectOptions(scope, channelId)
    expect(rowCount(), channelId).toBe(count)
  }
  // Channel 62 was the last one chosen, so the table has to fall back to the community and its 44
  // rows.
  act(() => handleDispatch('CHANNEL_DELETE', { id: '62', communityId: '5' }))
  screen.getByRole('table', { name: 'İzin matrisi — Topluluk geneli' })
  expect(rowCount()).toBe(44)

  const row = screen.getByRole('row', { name: /^Kanalları görüntüle/ })
  within(row).getByRole('img', { name: 'İzin var — @everyone izni' })
  await userEvent.type(screen.getByRole('searchbox'), 'kanalları görüntüle')
  expect(rowCount()).toBe(1)
  // Adds to the text already in the field, so the search now ends in an x and matches nothing.
  await userEvent.type(screen.getByRole('searchbox'), 'x')
  screen.getByText('Aramanla eşleşen izin yok.')
})
