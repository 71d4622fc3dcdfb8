/*
 * Shows the chosen skin tone as a hand and opens a radio group with all six. Arrow keys move the
 * focus without choosing; a click, or Enter or Space on the focused hand, reports the tone and
 * closes the group. The tone itself belongs to the parent.
 */
import { type KeyboardEvent, useId, useState } from 'react'
import { useUiText } from '../../locale'
import { focusItem } from '../../rovingFocus'

/**
 * The index is the tone, 0 being the default, and also the end of the text key that names each
 * hand. The order must therefore not change.
 */
const HANDS = ['✋', '✋🏻', '✋🏼', '✋🏽', '✋🏾', '✋🏿']

interface SkinTonesProps {
  tone: number
  onToneChange: (tone: number) => void
}

/** A button with a hand in the chosen tone, which offers the others. */
export function SkinTones({ tone, onToneChange }: SkinTonesProps) {
  const text = useUiText()
  const id = useId()
  const [open, setOpen] = useState(false)

  function choose(next: number) {
    setOpen(false)
    onToneChange(next)
  }

  function onKeyDown(event: KeyboardEvent<HTMLElement>, index: number) {
    // Any other key gives undefined and keeps its normal effect, so Tab still leaves the group and
    // Enter still presses the button.
    const step = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }[event.key]
    if (!step) return
    event.preventDefault()
    // Adding the length before the remainder keeps the index from going negative. From the first
    // hand, left gives (0 - 1 + 6) % 6 = 5, the last; from the last, right gives 6 % 6 = 0.
    focusItem(event.currentTarget, (index + step + HANDS.length) % HANDS.length)
  }

  return (
    <div className="qv-emojipick-skin">
      <button
        type="button"
        className="qv-emojipick-tone"
        aria-label={text('emoji.skin')}
        title={text('emoji.skin')}
        aria-expanded={open}
        aria-controls={open ? id : undefined}
        onClick={() => setOpen(!open)}
      >
        {HANDS[tone]}
      </button>
      {open && (
        <div id={id} role="radiogroup" aria-label={text('emoji.skin')} className="qv-emojipick-tones">
          {HANDS.map((hand, index) => (
            <button
              key={hand}
              type="button"
              role="radio"
              aria-checked={index === tone}
              aria-label={text(`emoji.skin.${index}`)}
              title={text(`emoji.skin.${index}`)}
              autoFocus={index === tone}
              tabIndex={index === tone ? 0 : -1}
              className="qv-emojipick-tone"
              onClick={() => choose(index)}
              onKeyDown={(event) => onKeyDown(event, index)}
            >
              {hand}
            </button>
          ))}
        </div>
      )}
    </div>
  )
}
