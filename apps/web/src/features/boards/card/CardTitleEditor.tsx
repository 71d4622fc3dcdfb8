import { BOARD_LIMITS } from '@kelva/contract/boards'
import { isComposing } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useOwnEscape } from '../../../shell/parts/useOwnEscape'

interface CardTitleEditorProps {
  title: string
  canEdit: boolean
  /** Returns whether it was saved. */
  onSave: (title: string) => Promise<boolean>
}

/** The title, which can be changed in place with the right to it. It is saved as soon as the field is left. */
export function CardTitleEditor({ title, canEdit, onSave }: CardTitleEditorProps) {
  const { t } = useI18nNamespace('boards')
  const [edited, setEdited] = useState<string | null>(null)
  const field = useRef<HTMLTextAreaElement>(null)
  // Leaving the field may follow a change before the next render.
  const newest = useRef<string | null>(null)
  const sending = useRef<string | null>(null)

  function edit(text: string | null) {
    newest.current = text
    setEdited(text)
  }

  async function save() {
    const text = newest.current
    const next = text?.trim()
    if (!next || next === title) return edit(null)
    if (next === sending.current) return
    sending.current = next
    const isSaved = await onSave(next)
    sending.current = null
    // After a refusal it is still in the field, and so is text typed meanwhile.
    if (isSaved && newest.current === text) edit(null)
  }

  /** The focus stays inside the dialog, so that the next key press reaches it. */
  const leave = () => field.current?.closest<HTMLElement>('[role="dialog"]')?.focus()
  useOwnEscape(edited !== null, field, () => {
    edit(null)
    leave()
  })

  // If the dialog closes, as by going back, the field fires no blur event.
  const saveOnClosing = useRef(save)
  useEffect(() => {
    saveOnClosing.current = save
  })
  useEffect(() => () => void saveOnClosing.current(), [])

  if (!canEdit) return <h3 className="board-title qv-t-h2">{title}</h3>
  return (
    // One line by its meaning, and as many on the screen as a long title needs.
    <textarea
      ref={field}
      rows={1}
      className="board-title board-title-field qv-t-h2"
      aria-label={t('cardTitle')}
      maxLength={BOARD_LIMITS.cardTitleLength}
      value={edited ?? title}
      onChange={(event) => edit(event.target.value.replace(/\s*\n\s*/g, ' '))}
      onBlur={() => void save()}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' || isComposing(event)) return
        event.preventDefault()
        leave()
      }}
    />
  )
}
