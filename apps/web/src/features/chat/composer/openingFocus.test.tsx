import { render, screen } from '@testing-library/react'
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
