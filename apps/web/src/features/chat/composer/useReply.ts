import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef, useState } from 'react'
import { forgetOwnDraft, onOwnDraftGone, readOwnDraft, writeOwnDraft } from '../../../core/messages/drafts'
import { useIsDeleted } from '../messages/useIsDeleted'
import type { ReplyTarget } from './sending'

/** The author is shown as the viewer knows them at the time. */
type Reply = Omit<ReplyTarget, 'author'>

const replyKey = (channelId: Snowflake) => `kelva.reply.${channelId}`

function loadReply(channelId: Snowflake): Reply | null {
  const { msg, ping } = readOwnDraft<Reply>(replyKey(channelId))
  return msg ? { msg: msg as Reply['msg'], ping: ping !== false } : null
}

/** The message being answered in a conversation. Like the text, it outlives the page. */
export function useReply(channelId: Snowflake): [Reply | null, (reply: Reply | null) => void] {
  const [reply, setReply] = useState(() => loadReply(channelId))
  const latest = useRef(reply)

  function change(next: Reply | null) {
    const before = latest.current
    latest.current = next
    setReply(next)
    if (next) {
      const { id, author, content } = next.msg
      writeOwnDraft(replyKey(channelId), { msg: { id, author, content }, ping: next.ping })
    } else if (before && loadReply(channelId)?.msg.id === before.msg.id) {
      // Otherwise it is another tab's by now.
      forgetOwnDraft(replyKey(channelId))
    }
  }

  const end = useRef((_: Snowflake) => {})
  end.current = (messageId) => {
    if (latest.current?.msg.id === messageId) change(null)
  }
  const isDeleted = useIsDeleted(channelId, reply?.msg.id)
  useEffect(() => {
    if (isDeleted && latest.current) end.current(latest.current.msg.id)
  }, [isDeleted])
  // Answered in another tab.
  useEffect(
    () => onOwnDraftGone<Reply>(replyKey(channelId), ({ msg }) => end.current((msg as Reply['msg']).id)),
    [channelId],
  )
  return [reply, change]
}
