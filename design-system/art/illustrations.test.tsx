/*
 * Checks that an illustration scales its height with the given size and is exposed to assistive
 * technology as a named image just when it has a title.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { ILLUSTRATIONS } from './illustrations'

test('a drawing is decoration until it has a title', () => {
  const NoPins = ILLUSTRATIONS['no-pins']
  const { container, rerender } = render(<NoPins size={50} />)
  const drawing = container.querySelector('svg')
  expect([drawing?.getAttribute('width'), drawing?.getAttribute('height')]).toEqual(['50', '38'])
  expect(screen.queryByRole('img')).toBeNull()
  rerender(<NoPins title="Boş" />)
  expect(screen.getByRole('img', { name: 'Boş' })).toBeTruthy()
})
