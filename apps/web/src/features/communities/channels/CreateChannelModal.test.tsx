/*
 * Checks that the place list in the channel dialog respects permissions granted on a single
 * category, by filling the real gateway store and opening the dialog in the test app.
 */
import { PERMISSION_FLAGS } from '@kelva/contract/permissions'
import { act, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { channelOf, communityOf, ME, readyOf, roleOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { CreateChannelModal } from './CreateChannelModal'

test('whoever manages one category is offered no other place for a new channel', async () => {
  await ensureNamespaces(['community'])
  // Grants channel management to this one member through an overwrite, which only category 7 below
  // carries.
  const mine = { id: ME.id, type: 'MEMBER' as const, allow: String(PERMISSION_FLAGS.MANAGE_CHANNELS), deny: '0' }
  const channels = [
    channelOf('3', '7', { type: 'CATEGORY', name: 'Ses', overwrites: [mine] }),
    channelOf('3', '8', { type: 'CATEGORY', name: 'Sohbet' }),
  ]
  // The everyone role can merely view, so category 8 is visible but not manageable, and its
  // absence from the options comes from the missing permission.
  const roles = [roleOf('3', { isEveryone: true, permissions: String(PERMISSION_FLAGS.VIEW_CHANNEL) })]
  const communities = [communityOf('3', { channels, roles })]
  act(() => useGatewayStore.getState().apply('READY', readyOf({ communities })))
  await openApp(<CreateChannelModal communityId="3" parentId="7" category={false} onClose={() => {}} />)
  expect((await screen.findAllByRole('option')).map(({ textContent }) => textContent)).toEqual(['Ses'])
})
