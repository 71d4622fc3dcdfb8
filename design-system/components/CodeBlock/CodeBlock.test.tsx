import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { CodeBlock } from './CodeBlock'

test.each([
  ['says that the code was copied', true, 'Kopyalandı'],
  ['says nothing when the browser refuses', false, 'Kopyala'],
])('%s', async (_, allowed, label) => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText')
  writeText.mockImplementation(allowed ? async () => {} : () => Promise.reject(new Error('refused')))
  render(<CodeBlock code="a = 1" />)
  await act(async () => fireEvent.click(screen.getByRole('button')))
  expect(writeText).toHaveBeenLastCalledWith('a = 1')
  expect(screen.getByRole('button').getAttribute('aria-label')).toBe(label)
})
