import { screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { CHANNEL, serverMessage } from '../../../core/messages/fixtures'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import type { ChatActions } from './chatActions'
import { ViewDialogs } from './ViewDialogs'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['a computer', false, 1],
  ['a phone, which has no Shift key to hold', true, 0],
])('before a message is deleted on %s: hints at the Shift key', async (_, isTouch, hints) => {
  const listen = { addEventListener: () => {}, removeEventListener: () => {} }
  vi.stubGlobal('matchMedia', (query: string) => ({ matches: isTouch && query.includes('coarse'), ...listen }))
  await ensureNamespaces(['chat'])
  await openApp(
    <ViewDialogs
      channelId={CHANNEL}
      permissionChannelId={CHANNEL}
      communityId={undefined}
      dialog={{ kind: 'delete', message: { ...serverMessage(1), key: '1' } }}
      onChange={() => {}}
      actions={{} as ChatActions}
      personOf={() => ({ id: '1', name: 'Ece' })}
      locale="tr"
    />,
  )
  await screen.findByRole('dialog', { name: 'Mesajı sil' })
  expect(screen.queryAllByText(/Shift/)).toHaveLength(hints)
})
