/** What a channel remembers while the user is elsewhere: unsent text, and how far it was scrolled. */
import { onAccountChange } from './accountReset'
import type { Snowflake } from './records'
import { readStoredJson, writeStoredJson } from './uiPrefs'

export interface ComposerDraft {
  text: string
  /** From the mentions as the field shows them to their markup. */
  map: Record<string, string>
}

const draftKey = (channelId: Snowflake) => `kelva.draft.${channelId}`

export function loadDraft(channelId: Snowflake): ComposerDraft {
  const stored = readStoredJson<Partial<Record<keyof ComposerDraft, unknown>> | null>(draftKey(channelId), null)
  const map = stored?.map
  return {
    text: typeof stored?.text === 'string' ? stored.text : '',
    map: map && typeof map === 'object' ? (map as Record<string, string>) : {},
  }
}

/** Keeps the draft, or forgets it when it holds nothing but white space. */
export function saveDraft(channelId: Snowflake, draft: ComposerDraft): void {
  if (draft.text.trim()) {
    writeStoredJson(draftKey(channelId), draft)
    return
  }
  try {
    localStorage.removeItem(draftKey(channelId))
  } catch {
    // Without storage there is no draft to remove.
  }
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
