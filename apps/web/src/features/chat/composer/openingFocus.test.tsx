import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useRef } from 'react'
import { expect, test } from 'vitest'
import { useOpeningFocus } from './openingFocus'

function Box() {
  const area = useRef<HTMLTextAreaElement>(null)
  useOpeningFocus('1', area, false)
  return <textarea ref={area} />
}

test.each([
  ['takes the focus', <button key="" type="button" aria-haspopup="dialog" aria-expanded={false} />, true],
  [
    'leaves it to whoever has opened something in the header meanwhile',
    <button key="" type="button" aria-haspopup="dialog" aria-expanded />,
    false,
  ],
  ['closes no menu that was opened meanwhile', <div key="" role="menu" />, false],
])('a message box that arrives %s', (_, other, takesFocus) => {
  render(
    <section className="chat-view">
      {other}
      <Box />
    </section>,
  )
  expect(document.activeElement === screen.getByRole('textbox')).toBe(takesFocus)
})

test('after a key that has opened the page, the box waits until screen readers notice it, and loses no letter', async () => {
  await userEvent.keyboard('{Enter}')
  render(<Box />)
  const box = screen.getByRole<HTMLTextAreaElement>('textbox')
  expect(document.activeElement).toBe(document.body)
  await userEvent.keyboard('Selam')
  await waitFor(() => expect(document.activeElement).toBe(box))
  await waitFor(() => expect(box.value).toBe('Selam'))
})
