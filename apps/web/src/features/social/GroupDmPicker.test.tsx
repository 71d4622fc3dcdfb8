/*
 * Checks that the picker follows a group that changes while it is open. Two friends and a group
 * with one other recipient are put into the gateway store by events, both friends are selected,
 * and a further event then adds one of them to the group.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { conversationOf, userOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { ensureNamespaces } from '../../core/texts/i18n'
import { openApp } from '../../shell/testApp'
import { GroupDmPicker } from './GroupDmPicker'

test('a person whom another member adds meanwhile uses a seat and leaves the selection', async () => {
  await ensureNamespaces(['social'])
  const [ada, can] = [userOf('1', { displayName: 'Ada' }), userOf('2', { displayName: 'Can' })]
  const { apply } = useGatewayStore.getState()
  for (const user of [ada, can]) apply('RELATIONSHIP_ADD', { user, type: 'FRIEND', since: '2026-01-01T00:00:00.000Z' })
  const group = conversationOf('50', [userOf('3')], { type: 'GROUP_DM' })
  apply('CHANNEL_CREATE', group)
  await openApp(<GroupDmPicker mode={{ kind: 'add', channelId: group.id }} onClose={() => {}} />)
  // Two of 8 free seats are taken here, which leaves 6.
  for (const row of screen.getAllByRole('checkbox')) fireEvent.click(row)
  expect(screen.getByText('6 kişi daha seçebilirsin.')).toBeTruthy()

  // Ada now takes a seat as a recipient instead of as a selected person: 7 seats less 1 selected
  // is 6 again.
  act(() => apply('CHANNEL_UPDATE', { ...group, recipients: [...group.recipients, ada] }))
  expect(screen.getByRole('group', { name: /^1 / }).textContent).toBe('Can')
  expect(screen.getByText('6 kişi daha seçebilirsin.')).toBeTruthy()
})
