/** The state of a channel that the user has left: unsent text, and the scroll position. */

import type { Snowflake } from '@kelva/contract/records'
import { onAccountChange } from '../account/accountReset'
import { useSessionStore } from '../account/session'
import { readStoredJson, writeStoredJson } from '../host/storage'

export interface ComposerDraft {
  text: string
  /** From the mentions as the field shows them to their markup. */
  map: Record<string, string>
}

/** Where messages wait that an earlier page could not send. */
export const UNSENT_KEY = 'kelva.unsent'

const draftKey = (channelId: Snowflake) => `kelva.draft.${channelId}`

/** Of this page: in another tab somebody else may have signed in since. */
let lastWriter = useSessionStore.getState().me?.id
useSessionStore.subscribe(({ me }) => {
  if (me) lastWriter = me.id
})

/** Whose texts are stored: also the last words of a session that has just expired are kept for their writer. */
export function writerId(): Snowflake | undefined {
  const { me, expiredFrom } = useSessionStore.getState()
  return me?.id ?? (expiredFrom ? lastWriter : undefined)
}

type StoredDraft<Draft> = Partial<Record<keyof Draft, unknown>> & { writtenBy?: unknown }

/**
 * The key of this person's draft. Several people may use this device, and a draft is only for the one who wrote it: if
 * the usual key is taken, this person gets a key of their own.
 */
function ownPlace(key: string): string {
  const placeBeside = `${key}.${writerId()}`
  const writtenBy = readStoredJson<StoredDraft<object> | null>(key, null)?.writtenBy
  const isTaken = Boolean(writtenBy) && writtenBy !== writerId()
  return isTaken || readStoredJson(placeBeside, null) !== null ? placeBeside : key
}

/** The fields of this person's stored draft. */
export function readOwnDraft<Draft>(key: string): Partial<Record<keyof Draft, unknown>> {
  return readStoredJson<StoredDraft<Draft> | null>(ownPlace(key), null) ?? {}
}

/** Returns whether the draft is stored now. */
export function writeOwnDraft(key: string, draft: object): boolean {
  const writtenBy = writerId()
  // A draft that is stored after the sign-out could be read by everybody.
  if (!writtenBy && useSessionStore.getState().status === 'anonymous') return false
  return writeStoredJson(ownPlace(key), { ...draft, writtenBy })
}

export function forgetOwnDraft(key: string): void {
  try {
    localStorage.removeItem(ownPlace(key))
  } catch {
    // Without storage there is no draft to remove.
  }
}

/** Removes all that this person has written here and not sent. */
export function forgetDraftsOf(userId: Snowflake): void {
  try {
    for (const key of Object.keys(localStorage)) {
      if (readStoredJson<StoredDraft<object> | null>(key, null)?.writtenBy === userId) localStorage.removeItem(key)
    }
  } catch {
    // Without storage there are no drafts to remove.
  }
}

export function loadDraft(channelId: Snowflake): ComposerDraft {
  const { text, map } = readOwnDraft<ComposerDraft>(draftKey(channelId))
  return {
    text: typeof text === 'string' ? text : '',
    map: map && typeof map === 'object' ? (map as Record<string, string>) : {},
  }
}

/** Keeps the draft, or forgets it when it holds nothing but white space. */
export function saveDraft(channelId: Snowflake, draft: ComposerDraft): void {
  if (draft.text.trim()) writeOwnDraft(draftKey(channelId), draft)
  else forgetOwnDraft(draftKey(channelId))
}

/** Calls `listener` with a draft when another tab has sent or deleted it. Returns the function that ends it. */
export function onOwnDraftGone<Draft>(
  place: string,
  listener: (draft: Partial<Record<keyof Draft, unknown>>) => void,
): () => void {
  const hear = ({ key, oldValue, newValue }: StorageEvent) => {
    if ((key !== place && key !== `${place}.${writerId()}`) || !oldValue || newValue !== null) return
    const draft = JSON.parse(oldValue)
    if (draft.writtenBy === writerId()) listener(draft)
  }
  addEventListener('storage', hear)
  return () => removeEventListener('storage', hear)
}

export const onDraftGone = (channelId: Snowflake, listener: (text: string) => void): (() => void) =>
  onOwnDraftGone<ComposerDraft>(draftKey(channelId), ({ text }) => listener(text as string))

const scrollAnchors = new Map<Snowflake, Snowflake | null>()

/** Stores the message in the middle of the view; null means the newest messages. */
export function saveScrollAnchor(channelId: Snowflake, messageId: Snowflake | null): void {
  scrollAnchors.set(channelId, messageId)
}

export function getScrollAnchor(channelId: Snowflake): Snowflake | null {
  return scrollAnchors.get(channelId) ?? null
}

onAccountChange(() => scrollAnchors.clear())
