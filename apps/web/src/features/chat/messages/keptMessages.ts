/** Messages that have not reached the server outlive their page: phones end one in the background without a word. */
import type { MessageRecord } from '@kelva/contract/records'
import { forgetOwnDraft, readOwnDraft, writeOwnDraft } from '../../../core/messages/drafts'

const KEY = 'kelva.unsent'

/** Stores what `unsent` returns whenever the page may be over, and forgets it when the page goes on. */
export function keepMessages(unsent: () => MessageRecord[]): void {
  let own: MessageRecord[] = []
  function store(messages: MessageRecord[]) {
    if (own.length === 0 && messages.length === 0) return
    const known = new Set([...own, ...messages].map(({ key }) => key))
    // Other tabs may have been closed with messages of theirs.
    const all = [...readKept().filter(({ key }) => !known.has(key)), ...messages]
    own = messages
    if (all.length > 0) writeOwnDraft(KEY, { messages: all })
    else forgetOwnDraft(KEY)
  }
  const keep = () => store(unsent())
  const forget = () => store([])
  addEventListener('pagehide', keep)
  addEventListener('pageshow', forget)
  document.addEventListener('visibilitychange', () => (document.hidden ? keep() : forget()))
}

function readKept(): MessageRecord[] {
  const { messages } = readOwnDraft<{ messages: MessageRecord[] }>(KEY)
  return Array.isArray(messages) ? messages : []
}

/** This person's messages of earlier pages. They are returned once. */
export function takeKeptMessages(): MessageRecord[] {
  const messages = readKept()
  if (messages.length > 0) forgetOwnDraft(KEY)
  return messages.map((message) => ({ ...message, local: 'failed', errorCode: 'NETWORK' }))
}
