import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { Cover } from './Cover'

// Cover remembers the address that failed, not merely that something failed, so a new src differs
// from it and is tried without any reset.
test('a picture that does not load leaves a plain block, until another replaces it', () => {
  const { rerender } = render(<Cover image={{ src: '/gone.png', art: null }} alt="Kapak" />)
  fireEvent.error(screen.getByRole('img'))
  expect(screen.queryByRole('img')).toBeNull()
  rerender(<Cover image={{ src: '/new.png', art: null }} alt="Kapak" />)
  expect(screen.getByRole('img').getAttribute('src')).toBe('/new.png')
})
