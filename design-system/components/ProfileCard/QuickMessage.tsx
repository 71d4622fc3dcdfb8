/*
 * A single-line field that sends its trimmed text on Enter and empties itself once onSend has
 * succeeded. While sending, the field is read-only, so the text cleared afterwards is the text
 * that was sent.
 */
import { type KeyboardEvent, useState } from 'react'
import { isComposing } from '../../composing'
import { useUiText } from '../../locale'
import { Icon } from '../Icon/Icon'

interface QuickMessageProps {
  name: string
  onSend: (text: string) => unknown
}

/** One line that goes out with Enter. */
export function QuickMessage({ name, onSend }: QuickMessageProps) {
  const text = useUiText()
  const [message, setMessage] = useState('')
  const [isSending, setIsSending] = useState(false)
  const label = text('identity.profile.message', { handle: name })

  async function onKeyDown(event: KeyboardEvent) {
    // Enter that confirms a word in an input method must not send the half-written message.
    if (event.key !== 'Enter' || event.shiftKey || isComposing(event)) return
    event.preventDefault()
    const content = message.trim()
    // The field still receives keys while read-only, so a second Enter would otherwise send the
    // message twice.
    if (!content || isSending) return
    setIsSending(true)
    try {
      // A plain return value works as well as a promise; a throw or a rejection skips the clearing
      // below.
      await onSend(content)
      setMessage('')
    } catch {
      // The caller reports why sending failed; the text stays for another try.
    } finally {
      setIsSending(false)
    }
  }
  return (
    <div className="qv-pcard-message">
      <input
        type="text"
        enterKeyHint="send"
        autoComplete="off"
        aria-label={label}
        placeholder={label}
        value={message}
        readOnly={isSending}
        aria-busy={isSending || undefined}
        onChange={(event) => setMessage(event.target.value)}
        onKeyDown={onKeyDown}
      />
      <Icon name="emoji" size={18} />
    </div>
  )
}
