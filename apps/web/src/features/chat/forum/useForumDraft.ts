import type { Channel } from '@kelva/contract/records'
import { useRef, useState } from 'react'
import { useOnLeave } from '../composer/useOnLeave'
import { clearForumDraft, type ForumDraft, isBlankDraft, loadForumDraft, saveForumDraft } from './forumStorage'

const SAVE_DELAY_MS = 600

export type DraftStatus = 'idle' | 'saving' | 'saved'

/** The post being written in a forum. It is stored whenever the writer pauses, and when the dialog goes away. */
export function useForumDraft({ id: forumId, availableTags = [] }: Channel) {
  const [draft, setDraft] = useState(() => {
    const stored = loadForumDraft(forumId)
    return { ...stored, tags: stored.tags.filter((id) => availableTags.some((tag) => tag.id === id)) }
  })
  const [status, setStatus] = useState<DraftStatus>(draft.title || draft.body ? 'saved' : 'idle')
  /** The changes that are not stored yet. */
  const unsaved = useRef<ForumDraft | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  function store(): boolean {
    clearTimeout(timer.current)
    const waiting = unsaved.current
    unsaved.current = null
    return waiting !== null && saveForumDraft(forumId, waiting)
  }
  useOnLeave(store)

  return {
    draft,
    status,
    change(changes: Partial<ForumDraft>) {
      const next = { ...(unsaved.current ?? draft), ...changes }
      unsaved.current = next
      setDraft(next)
      setStatus(status === 'idle' && isBlankDraft(next) ? 'idle' : 'saving')
      clearTimeout(timer.current)
      timer.current = setTimeout(() => setStatus(store() ? 'saved' : 'idle'), SAVE_DELAY_MS)
    },
    /** The post is out; nothing of it stays behind. */
    clear() {
      clearTimeout(timer.current)
      unsaved.current = null
      clearForumDraft(forumId)
    },
  }
}
