/*
 * Renders messages with the Turkish texts and checks them through roles, accessible names and
 * visible text. The cases cover the keyboard path through the toolbar, a disabled thread button,
 * continued and failed messages, the wording of who reacted, and a change of the hour cycle.
 * `show` supplies the author, time and body, and each test overrides only what it needs.
 */
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { UI_TR } from '../../dictionary/tr'
import { setHourCycle } from '../../kitFormat'
import { formatUiText, UiLocaleProvider } from '../../locale'
import { reactionWhoText } from '../Reaction/Reaction'
import { Message, type MessageProps } from './Message'

const author = { id: '1', name: 'Ayşe' }
/**
 * Months count from zero, so this is 1 May at 9:05 local time, the time expected in the names
 * below.
 */
const show = (props: Partial<MessageProps>) =>
  render(
    <Message author={author} timestamp={new Date(2026, 4, 1, 9, 5)} {...props}>
      {props.children ?? 'selam'}
    </Message>,
  )

test('the toolbar comes with the focus, is one tab stop and wraps around', async () => {
  const user = userEvent.setup()
  const onReact = vi.fn()
  // Two quick emoji and four fixed buttons make six stops, numbered 0 to 5.
  show({ actions: { quick: ['🔥', '😂'], onReact } })
  expect(screen.queryByRole('toolbar')).toBeNull()
  await user.tab()
  expect(document.activeElement).toBe(screen.getByRole('article', { name: 'Ayşe, 9:05' }))
  await user.tab()
  const focused = () => document.activeElement?.getAttribute('aria-label')
  expect(focused()).toBe('Tepki: 🔥')
  await user.keyboard('{End}')
  expect(focused()).toBe('Daha fazla')
  // From stop 5 the right arrow wraps to 0, then four left arrows pass 5, 4 and 3 and end on 2,
  // the button for adding a reaction.
  await user.keyboard('{ArrowRight}{ArrowLeft}{ArrowLeft}{ArrowLeft}{ArrowLeft}')
  expect(focused()).toBe('Tepki ekle')
  await user.keyboard('{Enter}')
  expect(onReact).toHaveBeenCalledExactlyOnceWith(document.activeElement)
  // One Tab leaves the whole toolbar because the other stops have a tabIndex of -1. The article
  // loses the focus with it, and the toolbar goes.
  await user.tab()
  expect(screen.queryByRole('toolbar')).toBeNull()
})

test('a thread that cannot be started says why', async () => {
  const user = userEvent.setup()
  const onThread = vi.fn()
  show({ showActions: true, actions: { onThread, threadDisabledHint: 'İzin yok' } })
  // The reason is part of the button's name, so it can be found without opening the tooltip.
  await user.click(screen.getByRole('button', { name: 'Akış oluştur — İzin yok' }))
  expect(onThread).not.toHaveBeenCalled()
})

test('a continued message repeats neither its author nor the reply', () => {
  show({ cont: true, reply: { author: { id: '2', name: 'Can' }, text: 'ilk' } })
  // The time comes from the gutter and is followed directly by the body. The exact match would
  // also catch a leaked name or reply text.
  expect(document.body.textContent).toBe('9:05selam')
})

test('a failed message can be sent again or dropped', async () => {
  const user = userEvent.setup()
  const failedActions = { onRetry: vi.fn(), onDelete: vi.fn() }
  show({ state: 'failed', failedActions })
  await user.click(screen.getByRole('button', { name: 'Tekrar dene' }))
  await user.click(screen.getByRole('button', { name: 'Sil' }))
  expect(failedActions.onRetry).toHaveBeenCalledOnce()
  expect(failedActions.onDelete).toHaveBeenCalledOnce()
})

// At most two names are written when others must be counted: three names with a count of 5 give A,
// B and 3 more. The `{emoji}` placeholder stays unfilled in the expected texts.
test.each([
  [['A'], 1, 'A {emoji} ile tepki verdi'],
  [['A'], 2, 'A ve 1 kişi daha {emoji} ile tepki verdi'],
  [['A', 'B'], 1, 'A ve B {emoji} ile tepki verdi'],
  [['A', 'B', 'C'], 3, 'A, B ve C {emoji} ile tepki verdi'],
  [['A', 'B'], 3, 'A, B ve 1 kişi daha {emoji} ile tepki verdi'],
  [['A', 'B', 'C'], 5, 'A, B ve 3 kişi daha {emoji} ile tepki verdi'],
])('%j of %i reacted', (names, count, expected) => {
  const text = (key: string, values?: Record<string, string | number>) =>
    formatUiText(UI_TR[key as keyof typeof UI_TR], values)
  expect(reactionWhoText(text, names, count)).toBe(expected)
})

test('another clock, chosen on another device, is seen at once', () => {
  // The element is created once and never rendered again by the test, so the new time can only
  // come from the message reacting to the setting.
  const row = <Message author={author} timestamp={new Date(2026, 4, 1, 21, 5)} />
  render(<UiLocaleProvider locale="tr">{row}</UiLocaleProvider>)
  act(() => setHourCycle('h12'))
  const written = screen.getByRole('article').getAttribute('aria-label')
  act(() => setHourCycle('h23'))
  // 21:05 has to read as 9:05 on the 12-hour clock. The pattern leaves open what surrounds the
  // time.
  expect([written, screen.getByRole('article').getAttribute('aria-label')]).toEqual([
    expect.stringMatching(/\b9:05/),
    'Ayşe, 21:05',
  ])
})
