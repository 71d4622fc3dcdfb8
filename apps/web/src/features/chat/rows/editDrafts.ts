import type { MessageRecord, Snowflake } from '@kelva/contract/records'
import { onAccountChange } from '../../../core/account/accountReset'
import { forgetOwnDraft, onOwnDraftGone, readOwnDraft, writeOwnDraft } from '../../../core/messages/drafts'
import type { MentionMap } from '../composer/mentionMap'

export interface EditDraft {
  text: string
  map: MentionMap
  /** The message's text when the writing began. */
  from: string
}

/** The editor that is open in a conversation, once something is written in it. */
interface StoredEdit extends EditDraft {
  id: Snowflake
}

/**
 * The texts of open message editors. A row is removed when it is scrolled out of view, and a change may be refused
 * after its author has moved on; the text must survive both.
 */
const drafts = new Map<Snowflake, EditDraft>()

const storageKey = (channelId: Snowflake) => `kelva.edit.${channelId}`

export const editDraftOf = (messageId: Snowflake): EditDraft | null => drafts.get(messageId) ?? null

/** Keeps the text, and the editor open for the next visit. */
export function keepEdit({ id, channelId }: MessageRecord, draft: EditDraft): void {
  drafts.set(id, draft)
  writeOwnDraft(storageKey(channelId), { id, ...draft })
}

export function forgetEdit({ id, channelId }: MessageRecord): void {
  drafts.delete(id)
  closeEditor(channelId, id)
}

/** The next visit finds the editor closed. */
export function closeEditor(channelId: Snowflake, messageId: Snowflake): void {
  if (readOwnDraft<StoredEdit>(storageKey(channelId)).id === messageId) forgetOwnDraft(storageKey(channelId))
}

/** The message whose editor was open when the conversation was left. */
export function leftEditor(channelId: Snowflake): Snowflake | null {
  const { id, ...draft } = readOwnDraft<StoredEdit>(storageKey(channelId))
  if (typeof id !== 'string') return null
  if (!drafts.has(id)) drafts.set(id, draft as EditDraft)
  return id
}

/** Calls `listener` when another tab has closed an editor with the text that is in this tab's. */
export const onEditorClosed = (channelId: Snowflake, listener: (messageId: Snowflake) => void): (() => void) =>
  onOwnDraftGone<StoredEdit>(storageKey(channelId), ({ id, text }) => {
    if (drafts.get(id as Snowflake)?.text === text) listener(id as Snowflake)
  })

/** `return`: with the conversation, as it was left. */
type Opening = 'press' | 'return'
let opened: { messageId: Snowflake; by: Opening } | null = null

/** Marks that the editor of the message opens now; it does not merely come back into view. */
export function announceEditor(messageId: Snowflake, by: Opening = 'press'): void {
  opened = { messageId, by }
}

export const editorOpening = (messageId: Snowflake): Opening | null =>
  opened?.messageId === messageId ? opened.by : null

export function editorHasOpened(): void {
  opened = null
}

onAccountChange(() => drafts.clear())
