import { useEffect, useRef, useState } from 'react'
import { useUiText } from '../../locale'

const MAX_LENGTH = 256

interface NoteFieldProps {
  note: string
  onChange?: (note: string) => Promise<unknown>
}

/** The reader's note. Nothing that arrives while they write replaces what they have typed. */
export function NoteField({ note, onChange }: NoteFieldProps) {
  const text = useUiText()
  /** What the reader wrote, until the note says the same. */
  const [typed, setTyped] = useState<string | null>(null)
  const sent = useRef<string | null>(null)
  useEffect(() => setTyped((current) => (current === note ? null : current)), [note])

  async function save() {
    if (typed === null || typed === note || !onChange) return
    sent.current = typed
    try {
      await onChange(typed)
      // Unless more was typed meanwhile, the note now shows what the server has stored.
      setTyped((current) => (current === typed ? null : current))
    } catch {
      // The caller reports why saving failed; the text stays for another try.
    }
  }

  const leave = useRef(() => {})
  leave.current = () => {
    if (typed !== sent.current) void save()
  }
  // A field that is removed fires no blur event.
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
        onBlur={save}
      />
    </label>
  )
}
