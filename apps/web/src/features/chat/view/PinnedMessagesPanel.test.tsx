import { ToastProvider } from '@kelva/ui'
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { CHANNEL, serverMessage } from '../../../core/messages/fixtures'
import { ApiError } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { fetchPins, setMessagePinned } from '../messages/api'
import { PinnedMessagesPanel } from './PinnedMessagesPanel'

vi.mock('../messages/api')

test('a list that failed to load is requested again when it is opened, and several pins can be removed at once', async () => {
  await ensureNamespaces(['chat'])
  const panel = (
    <ToastProvider>
      <PinnedMessagesPanel channelId={CHANNEL} mayUnpin locale="tr" nameOf={() => 'Ece'} onJump={() => {}} />
    </ToastProvider>
  )
  vi.mocked(fetchPins).mockRejectedValueOnce(new ApiError(0, 'NETWORK', ''))
  const { unmount } = render(panel)
  await screen.findByRole('alert')
  expect(fetchPins).toHaveBeenCalledOnce()
  unmount()
  vi.mocked(fetchPins).mockResolvedValueOnce([1, 2].map((id) => serverMessage(id, { pinned: true })))
  render(panel)
  await screen.findByText('mesaj 1')
  // Each removal has its own request.
  vi.mocked(setMessagePinned).mockReturnValue(new Promise(() => {}))
  for (const button of screen.getAllByRole('button', { name: 'Sabitlemeyi kaldır' })) await userEvent.click(button)
  expect(setMessagePinned).toHaveBeenCalledTimes(2)
})
