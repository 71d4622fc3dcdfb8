import { ToastProvider } from '@kelva/ui'
import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { CHANNEL, serverMessage } from '../../../core/messages/fixtures'
import { ApiError } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { fetchPins } from '../messages/api'
import { PinnedMessagesPanel } from './PinnedMessagesPanel'

vi.mock('../messages/api')

test('a list that could not be loaded is asked for once, and again when it is opened again', async () => {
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
  vi.mocked(fetchPins).mockResolvedValueOnce([serverMessage(1, { pinned: true })])
  render(panel)
  await screen.findByText('mesaj 1')
})
