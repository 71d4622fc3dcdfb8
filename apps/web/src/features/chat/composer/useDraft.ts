import type { Snowflake } from '@kelva/contract/records'
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { loadDraft, onDraftGone, saveDraft, writerId } from '../../../core/messages/drafts'
import { type MentionMap, pruneMentionMap } from './mentionMap'
import { useOnLeave } from './useOnLeave'

const SAVE_DELAY_MS = 300

interface DraftEdit {
  map?: MentionMap
  /** Moves the caret there. */
  caret?: number
  /** Off while the focus belongs to a picker that stays open. */
  focus?: boolean
}

/** The text being written in a conversation, with the markup of its names. It outlives the page. */
export function useDraft(channelId: Snowflake, area: RefObject<HTMLTextAreaElement | null>) {
  const [draft, setDraft] = useState(() => loadDraft(channelId))
  const stored = useRef(draft)
  const [writer] = useState(writerId)
  const [caret, setCaret] = useState(draft.text.length)
  // Several changes may come between two renders.
  const latest = useRef(draft)
  // In a draft from an earlier visit, the caret begins at the end.
  const selection = useRef(draft.text ? { caret: draft.text.length, focus: false } : null)

  function write(text: string, { map = latest.current.map, caret: wanted, focus = true }: DraftEdit = {}) {
    latest.current = { text, map: pruneMentionMap(text, map) }
    setDraft(latest.current)
    setCaret(wanted ?? (area.current?.value === text ? area.current.selectionEnd : text.length))
    if (wanted !== undefined) selection.current = { caret: wanted, focus }
  }

  useLayoutEffect(() => {
    const box = area.current
    const wanted = selection.current
    if (!box || !wanted || box.value !== draft.text) return
    selection.current = null
    if (wanted.focus) box.focus()
    box.setSelectionRange(wanted.caret, wanted.caret)
  })

  /** After a sign-out there is nobody to keep a draft for. */
  function store() {
    if (latest.current === stored.current || writerId() !== writer) return
    stored.current = latest.current
    saveDraft(channelId, latest.current)
  }
  const storeLast = useRef(store)
  storeLast.current = store

  // biome-ignore lint/correctness/useExhaustiveDependencies: a pause after every change
  useEffect(() => {
    const timer = setTimeout(() => storeLast.current(), SAVE_DELAY_MS)
    return () => clearTimeout(timer)
  }, [draft])
  // If the page is left before the pause, the last words are stored too.
  useOnLeave(store)

  const forget = useRef((_: string) => {})
  forget.current = (gone) => {
    // Something else may have been written here since.
    if (!gone.startsWith(latest.current.text)) return
    write('', { map: {} })
    // Not stored: the other tab may have a new draft by now.
    stored.current = latest.current
  }
  useEffect(() => onDraftGone(channelId, (text) => forget.current(text)), [channelId])

  return {
    text: draft.text,
    caret,
    setCaret,
    /** The newest draft, also between renders. */
    latest,
    write,

    /** Replaces the selection by a text, and moves the caret behind it. */
    insert(text: string, { map, focus }: Pick<DraftEdit, 'map' | 'focus'> = {}) {
      const { text: before } = latest.current
      const start = area.current?.selectionStart ?? before.length
      const end = area.current?.selectionEnd ?? before.length
      write(before.slice(0, start) + text + before.slice(end), { map, focus, caret: start + text.length })
    },

    /** Empties the box at once, also where it is stored. */
    clear() {
      write('', { map: {} })
      store()
    },
  }
}
