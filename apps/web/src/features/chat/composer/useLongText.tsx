import { LIMITS } from '@kelva/contract/limits'
import { pastedFiles } from '@kelva/ui'
import { type ClipboardEvent, useRef, useState } from 'react'
import { LongTextNotice } from './LongTextNotice'
import { type LongText, pastedPart, textFile, unifyLineEnds, wholeText } from './longText'
import type { useDraft } from './useDraft'

interface LongTextOptions {
  draft: ReturnType<typeof useDraft>
  mayAttach: boolean
  /** Returns whether the files were taken. */
  addFiles: (files: File[]) => boolean
}

/** Notices texts that are better sent as files, and keeps all of what was pasted. */
export function useLongText({ draft, mayAttach, addFiles }: LongTextOptions) {
  const [shown, setShown] = useState<LongText | null>(null)
  // The box holds only so much of a paste; the rest must not be lost when the notice is closed.
  const pasted = useRef<LongText | null>(null)
  const dismiss = () => setShown(null)

  function forget() {
    pasted.current = null
    dismiss()
  }

  function sendAsFile({ text, inBox }: LongText) {
    if (!addFiles([textFile(text)])) return
    const written = draft.latest.current.text
    const start = written.indexOf(inBox)
    if (start >= 0) draft.write(written.slice(0, start) + written.slice(start + inBox.length), { caret: start })
    forget()
  }

  return {
    notice: shown && (
      <LongTextNotice
        length={shown.text.length}
        maySendFiles={mayAttach}
        onSendAsFile={() => sendAsFile(shown)}
        onDismiss={dismiss}
      />
    ),
    dismiss,
    forget,
    /** Offers a message that is too long to be sent as a file instead. */
    offer: (message: string) => setShown(wholeText(message, pasted.current)),
    onPaste({ clipboardData, currentTarget: box }: ClipboardEvent<HTMLTextAreaElement>) {
      const text = unifyLineEnds(clipboardData.getData('text/plain'))
      if (pastedFiles(clipboardData).length > 0 || text.length <= LIMITS.longPasteChars) return
      const before = { text: box.value, start: box.selectionStart, end: box.selectionEnd }
      // The browser inserts the text after this event.
      setTimeout(() => {
        pasted.current = { text, inBox: pastedPart(before, box.value) }
        setShown(pasted.current)
      })
    },
  }
}
