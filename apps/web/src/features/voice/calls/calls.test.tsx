/*
 * Checks the text for a call's duration, then takes one rendered call panel through a series of
 * store changes. The steps of the second test depend on their order: each changes the gateway or
 * the voice session store inside `act` and builds on the state that the earlier ones left.
 */
import type { PrivateCall, User, VoiceState } from '@kelva/contract/records'
import { DEFAULT_VOICE_PREFS } from '@kelva/contract/userSettings'
import { ToastProvider } from '@kelva/ui'
import { act, render, screen } from '@testing-library/react'
import { beforeAll, expect, test, vi } from 'vitest'
import { useGatewayStore } from '../../../core/realtime/store'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { patchVoiceSession } from '../../../core/voice/session'
import { CallPanel } from './CallPanel'
import { formatCallElapsed } from './callElapsed'

// An empty element takes the room's place, so `buttons` lists just what the panel itself renders.
vi.mock(import('./CallRoom'), () => ({ CallRoom: () => <div /> }))

beforeAll(() => ensureNamespaces(['voice']))

// Negative time is clamped to zero and parts of a second are dropped. 45,296 seconds are 12 hours
// with 2,096 left, which gives 34 minutes and 56 seconds.
test.each([
  [-5000, '00:00'],
  [59_999, '00:59'],
  [3_600_000, '1:00:00'],
  [45_296_000, '12:34:56'],
])('a call of %i ms reads %s', (ms, text) => expect(formatCallElapsed(ms)).toBe(text))

test('a call is shown as encrypted when the connection is, whatever its setting', () => {
  const buttons = () => screen.getAllByRole('button').map(({ textContent }) => textContent)
  const users = { 1: { id: '1', displayName: 'Deniz' }, 2: { id: '2', displayName: 'Ece' } }
  const inside = { userId: '2', joinedAt: '2027-01-05T18:05:00Z' } as VoiceState
  const call: PrivateCall = {
    id: '9',
    channelId: '20',
    startedBy: '2',
    ringing: ['1', '2'],
    voiceStates: [],
    e2ee: true,
  }
  // Ece is still in `ringing` but also has a voice state in the channel. The list must show her
  // once, as present.
  useGatewayStore.setState({
    me: users[1] as User,
    users: users as never,
    calls: { 20: call },
    voice: { 20: { 2: inside } },
  })
  render(<CallPanel channelId="20" />, { wrapper: ToastProvider })
  expect(buttons()).toEqual(['Reddet', 'Kabul et'])
  // Ece joined in another way than by answering.
  expect(screen.getAllByRole('listitem').map(({ lastChild }) => lastChild?.textContent)).toEqual([
    'Ece',
    'Deniz · çalıyor',
  ])
  screen.getByText('Uçtan uca şifreli')

  // While joining, the session's `e2ee: false` does not count yet and the call's own setting
  // decides. From `connected` on, the session's value does.
  act(() => patchVoiceSession({ channelId: '20', status: 'joining', e2ee: false }))
  screen.getByText('Uçtan uca şifreli')
  act(() => patchVoiceSession({ status: 'connected' }))
  expect(screen.queryByText('Uçtan uca şifreli')).toBeNull()
  act(() => patchVoiceSession({ e2ee: true }))
  screen.getByText('Uçtan uca şifreli')
  const settings = { voice: { ...DEFAULT_VOICE_PREFS, e2eeIndicator: false } } as never
  act(() => useGatewayStore.setState({ settings }))
  expect(screen.queryByText('Uçtan uca şifreli')).toBeNull()

  act(() => useGatewayStore.setState({ calls: { 20: { ...call, ringing: [] } } }))
  act(() => patchVoiceSession({ channelId: null, status: 'idle' }))
  expect(buttons()).toEqual(['Aramaya katıl'])
})
