/*
 * Checks what each kind of card shows and that its button and the card itself react separately.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { ActiveNowCard, type ActiveNowCardProps } from './ActiveNowCard'

const ada = { id: '7', name: 'Ada', status: 'online' } as const

// Each row gives the props laid over a plain card and what should then be seen. Without a `kind`
// the card is a voice one, as in the second row.
test.each<[string, Partial<ActiveNowCardProps>, { button: string | null; status: string; isLive: boolean }]>([
  ['a game offers a message', { kind: 'playing' }, { button: 'Mesaj', status: 'Çevrimiçi', isLive: false }],
  ['an empty text leaves the button out', { cta: '' }, { button: null, status: 'Çevrimiçi', isLive: false }],
  [
    'who streams is shown streaming',
    { kind: 'stream', cover: { src: null, art: 'forest' } },
    { button: 'İzle', status: 'Yayında', isLive: true },
  ],
  ['without a cover there is no live mark', { kind: 'stream' }, { button: 'İzle', status: 'Yayında', isLive: false }],
])('%s', (_, props, expected) => {
  render(<ActiveNowCard person={ada} title="Lobi" {...props} />)
  // `getByRole` throws unless exactly one image role is present, so the status has to be the only
  // one. `queryBy…` returns null instead, which lets a row expect absence.
  expect({
    button: screen.queryByRole('button')?.textContent ?? null,
    status: screen.getByRole('img').getAttribute('aria-label'),
    isLive: screen.queryByText('CANLI') !== null,
  }).toEqual(expected)
})

test('the button does its own thing and does not open the card', async () => {
  const [onAction, onOpen] = [vi.fn(), vi.fn()]
  render(<ActiveNowCard person={ada} title="Lobi" onAction={onAction} onOpen={onOpen} />)
  await userEvent.click(screen.getByRole('button', { name: 'Katıl, Ada' }))
  // The click left the focus on the button, so Enter presses it a second time: two actions, and
  // still no opening.
  await userEvent.keyboard('{Enter}')
  expect([onAction.mock.calls.length, onOpen.mock.calls.length]).toEqual([2, 0])
  await userEvent.click(screen.getByText('Lobi'))
  expect(onOpen).toHaveBeenCalledOnce()
})
