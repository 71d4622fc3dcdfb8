/*
 * Gives up a saved message through the real button, once on its own page and once in the inbox,
 * and expects one delete request and a list without the message. The server is replaced by spies
 * on the api object.
 */
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { serverMessage } from '../../../core/messages/fixtures'
import { api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { openApp } from '../../../shell/testApp'
import { InboxPage } from '../inbox/InboxPage'
import { SavedPage } from './SavedPage'

test.each([
  ['on the page of saved messages', '/saved', <SavedPage key="saved" />],
  ['in the inbox', '/inbox?tab=saved', <InboxPage key="inbox" />],
])('a message that is given up %s leaves the list and the server', async (_, address, page) => {
  // The client is shared between the cases, so lists cached by the first would reach the second.
  queryClient.clear()
  const message = serverMessage(7)
  const channel = { id: message.channelId, type: 'DM', recipients: [message.author] }
  const item = { messageId: message.id, message, channel, community: null, note: null, savedAt: message.createdAt }
  // Gives the same single-item list to every read, whatever its path.
  vi.spyOn(api, 'get').mockResolvedValue({ items: [item] })
  const remove = vi.spyOn(api, 'delete').mockResolvedValue(undefined)
  await openApp(page, address)
  await userEvent.click(await screen.findByRole('button', { name: 'Kaydedilenlerden çıkar' }))
  // Comparing all calls also proves that the request went out just once.
  await waitFor(() => expect(remove.mock.calls).toEqual([[`/users/@me/saved/${message.id}`]]))
  await waitFor(() => expect(screen.queryByText('mesaj 7')).toBeNull())
})
