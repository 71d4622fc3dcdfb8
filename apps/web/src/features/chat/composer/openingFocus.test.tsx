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
  ['takes the focus', false],
  ['leaves it to whoever has opened something in the header meanwhile', true],
])('a message box that arrives %s', (_, expanded) => {
  render(
    <section className="chat-view">
      <button type="button" aria-haspopup="dialog" aria-expanded={expanded} />
      <Box />
    </section>,
  )
  expect(document.activeElement === screen.getByRole('textbox')).toBe(!expanded)
})
