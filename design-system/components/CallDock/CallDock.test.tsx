/*
 * Exercises the call controls through real key presses and clicks: focus movement across the
 * toolbar, its separation from an open menu, and the share button when sharing is unavailable.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { CallDock } from './CallDock'

const button = (name: string) => screen.getByRole('button', { name })

test('the arrow keys walk through every button and around the ends, but not from within a menu', async () => {
  render(<CallDock moreMenu={[{ id: 'a', label: 'Bir' }]} />)
  button('Mikrofonu kapat').focus()
  // The microphone is the first button, so one step left wraps to the last.
  await userEvent.keyboard('{ArrowLeft}')
  expect(document.activeElement).toBe(button('Ayrıl'))
  // The first step wraps back to the microphone, the second reaches its small device button.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}')
  expect(document.activeElement).toBe(button('Mikrofon cihazı'))
  // One step left of the end is the button with the menu, which Enter opens.
  await userEvent.keyboard('{End}{ArrowLeft}{Enter}')
  const item = await screen.findByRole('menuitem', { name: 'Bir' })
  item.focus()
  await userEvent.keyboard('{Home}')
  expect(document.activeElement).toBe(item)
})

test('a screen that cannot be shared says why, is never pressed, and still answers', async () => {
  const onToggleShare = vi.fn()
  render(<CallDock sharing shareHint="Yakında" onToggleShare={onToggleShare} />)
  const share = button('Ekran paylaş')
  // `sharing` is set, yet with a hint there is no pressed state at all.
  expect([share.getAttribute('aria-disabled'), share.getAttribute('aria-pressed')]).toEqual(['true', null])
  await userEvent.click(share)
  expect(onToggleShare).toHaveBeenCalledOnce()
})
