/** Messages that have not reached the server outlive their page: phones end one in the background without a word. */
import type { MessageRecord } from '@kelva/contract/records'
import { forgetOwnDraft, readOwnDraft, writeOwnDraft } from '../../../core/messages/drafts'

const KEY = 'kelva.unsent'

/** Stores what `unsent` returns whenever the page may be over, and forgets it when the page goes on. */
export function keepMessages(unsent: () => MessageRecord[]): void {
  let isKept = false
  function keep() {
    const messages = unsent()
    if (messages.length > 0) isKept = writeOwnDraft(KEY, { messages })
    else forget()
  }
  function forget() {
    if (isKept) forgetOwnDraft(KEY)
    isKept = false
  }
  addEventListener('pagehide', keep)
  addEventListener('pageshow', forget)
  document.addEventListener('visibilitychange', () => (document.hidden ? keep() : forget()))
}

/** This person's messages of an earlier page. They are returned once. */
export function takeKeptMessages(): MessageRecord[] {
  const { messages } = readOwnDraft<{ messages: MessageRecord[] }>(KEY)
  if (!Array.isArray(messages)) return []
  forgetOwnDraft(KEY)
  return messages.map((message: MessageRecord) => ({ ...message, local: 'failed', errorCode: 'NETWORK' }))
}
