import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useState } from 'react'
import { getScrollAnchor, saveScrollAnchor } from '../../../core/messages/drafts'
import { useIsDeleted } from '../messages/useIsDeleted'
import { announceEditor, closeEditor, leftEditor, onEditorClosed } from './editDrafts'

/** Opens the editor that was left with something written in it, and the conversation at its place. */
function returnToEditor(channelId: Snowflake): Snowflake | null {
  const messageId = leftEditor(channelId)
  if (!messageId) return null
  announceEditor(messageId, 'return')
  if (getScrollAnchor(channelId) === null) saveScrollAnchor(channelId, messageId)
  return messageId
}

/** The message of a conversation whose text is being changed. */
export function useEditing(channelId: Snowflake): [Snowflake | null, (messageId: Snowflake | null) => void] {
  const [editingId, setEditingId] = useState(() => returnToEditor(channelId))
  const isDeleted = useIsDeleted(channelId, editingId)
  useEffect(() => {
    if (!editingId || !isDeleted) return
    closeEditor(channelId, editingId)
    setEditingId(null)
  }, [channelId, editingId, isDeleted])
  useEffect(
    () => onEditorClosed(channelId, (messageId) => setEditingId((id) => (id === messageId ? null : id))),
    [channelId],
  )

  function change(next: Snowflake | null) {
    if (editingId && editingId !== next) closeEditor(channelId, editingId)
    setEditingId(next)
  }
  return [editingId, change]
}
