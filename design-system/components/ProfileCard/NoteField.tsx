import { useEffect, useRef, useState } from 'react'
import { useUiText } from '../../locale'

const MAX_LENGTH = 256

interface NoteFieldProps {
  note: string
  onChange?: (note: string) => void
}

/** The reader's note. A saved note that arrives while they write on replaces nothing of what they type. */
export function NoteField({ note, onChange }: NoteFieldProps) {
  const text = useUiText()
  /** What the reader wrote, until the note says the same. */
  const [typed, setTyped] = useState<string | null>(null)
  const reported = useRef<string | null>(null)

  useEffect(() => {
    // Nobody has written since the last report: the note as it now is wins, be it this one or that of another device.
    setTyped((current) => (current === note || current === reported.current ? null : current))
  }, [note])

  function report() {
    if (typed === null || typed === note) return
    reported.current = typed
    onChange?.(typed)
  }

  const leave = useRef(() => {})
  leave.current = () => typed !== reported.current && report()
  // A field that is taken away reports no end of the focus.
  useEffect(() => () => leave.current(), [])

  return (
    <label className="qv-pcard-note">
      <span className="qv-t-micro qv-c-3">{text('identity.profile.note')}</span>
      <textarea
        rows={1}
        maxLength={MAX_LENGTH}
        placeholder={text('identity.profile.notePlaceholder')}
        value={typed ?? note}
        onChange={({ target }) => setTyped(target.value === note ? null : target.value)}
        onBlur={report}
      />
    </label>
  )
}
