import { Segmented } from '@kelva/ui'
import { render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { handOnFocus } from './handOnFocus'

function Names() {
  const [names, setNames] = useState(['Ada', 'Can', 'Ece'])
  return (
    <div ref={handOnFocus}>
      {names.map((name) => (
        <button key={name} type="button" onClick={() => setNames((all) => all.filter((one) => one !== name))}>
          {name}
        </button>
      ))}
    </div>
  )
}

test('the focus goes on to what takes the place of a button that went with its work', async () => {
  render(<Names />)
  screen.getByText('Can').focus()
  await userEvent.keyboard('{Enter}')
  expect(document.activeElement).toBe(screen.getByText('Ece'))
  await userEvent.keyboard('{Enter}')
  expect(document.activeElement).toBe(screen.getByText('Ada'))
  await userEvent.click(document.body)
  expect(document.activeElement).toBe(document.body)
})

test('of a choice the chosen option gets the focus, so that nobody chooses for the next entry by a key held too long', async () => {
  const page = (names: string[]) => (
    <div ref={handOnFocus}>
      {names.map((name) => (
        <Segmented key={name} label={name} options={['open', 'done']} value="open" />
      ))}
    </div>
  )
  const { rerender } = render(page(['Ada', 'Can']))
  within(screen.getByRole('radiogroup', { name: 'Ada' }))
    .getByText('done')
    .focus()
  rerender(page(['Can']))
  await waitFor(() => expect(document.activeElement).toBe(screen.getByText('open')))
})

test('a button that waited for its answer hands the focus on as well', async () => {
  const page = (name: string) => (
    <div ref={handOnFocus}>
      <button key={name} type="button">
        {name}
      </button>
    </div>
  )
  const { rerender } = render(page('Ada'))
  const button = screen.getByRole<HTMLButtonElement>('button')
  button.focus()
  // Browsers take the focus from a disabled button; this one has to be helped.
  button.blur()
  button.disabled = true
  await Promise.resolve()
  rerender(page('Can'))
  await waitFor(() => expect(document.activeElement).toBe(screen.getByText('Can')))
})
