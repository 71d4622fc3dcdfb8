/** What a channel remembers while the user is elsewhere: unsent text, and how far it was scrolled. */
import { onAccountChange } from '../account/accountReset'
import { useSessionStore } from '../account/session'
import { readStoredJson, writeStoredJson } from '../frame/uiPrefs'
import type { Snowflake } from '../records'

export interface ComposerDraft {
  text: string
  /** From the mentions as the field shows them to their markup. */
  map: Record<string, string>
}

const draftKey = (channelId: Snowflake) => `kelva.draft.${channelId}`

/** Several people may use this device, and a draft is only for the one who wrote it. */
const writerId = () => useSessionStore.getState().me?.id

/** The fields of a stored draft; none when somebody else wrote it. */
export function readOwnDraft<Draft>(key: string): Partial<Record<keyof Draft, unknown>> {
  const stored = readStoredJson<(Partial<Record<keyof Draft, unknown>> & { writtenBy?: unknown }) | null>(key, null)
  return stored && (!stored.writtenBy || stored.writtenBy === writerId()) ? stored : {}
}

/** Gives whether the draft is stored now. */
export function writeOwnDraft(key: string, draft: object): boolean {
  return writeStoredJson(key, { ...draft, writtenBy: writerId() })
}

export function forgetOwnDraft(key: string): void {
  if (Object.keys(readOwnDraft(key)).length === 0) return
  try {
    localStorage.removeItem(key)
  } catch {
    // Without storage there is no draft to remove.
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

const scrollAnchors = new Map<Snowflake, Snowflake | null>()

/** Remembers the message in the middle of the view; null stands for the newest messages. */
export function saveScrollAnchor(channelId: Snowflake, messageId: Snowflake | null): void {
  scrollAnchors.set(channelId, messageId)
}

export function getScrollAnchor(channelId: Snowflake): Snowflake | null {
  return scrollAnchors.get(channelId) ?? null
}

onAccountChange(() => scrollAnchors.clear())
