import { type ClipboardEvent, useRef, useState } from 'react'
import { LIMITS } from '../../../core/domain/limits'
import { type LongText, pastedPart, unifyLineEnds, wholeText } from './longText'

/** Notices texts that are better sent as files, and keeps all of what was pasted. */
export function useLongText() {
  const [shown, setShown] = useState<LongText | null>(null)
  // The box holds only so much of a paste; the rest must not be lost when the notice is closed.
  const pasted = useRef<LongText | null>(null)
  return {
    shown,
    dismiss: () => setShown(null),
    forget() {
      pasted.current = null
      setShown(null)
    },
    /** Offers a message that is too long to be sent as a file instead. */
    offer: (message: string) => setShown(wholeText(message, pasted.current)),
    onPaste({ clipboardData, currentTarget: box }: ClipboardEvent<HTMLTextAreaElement>) {
      const text = unifyLineEnds(clipboardData.getData('text/plain'))
      if (clipboardData.files.length > 0 || text.length <= LIMITS.longPasteChars) return
      const before = { text: box.value, start: box.selectionStart, end: box.selectionEnd }
      // The browser inserts the text after this event.
      setTimeout(() => {
        pasted.current = { text, inBox: pastedPart(before, box.value) }
        setShown(pasted.current)
      })
    },
  }
}
