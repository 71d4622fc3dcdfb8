/*
 * Lists messages in the order given, marks the one that was searched for and brings it into view.
 * Staff with the right to remove content get a delete button on messages that are not yet deleted.
 * The button only reports the id; the parent does the removal.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { ContentMessage } from '@kelva/contract/staff/content'
import { IconButton } from '@kelva/ui'
import { useCallback } from 'react'
import { useStaffI18n, useStaffPermission } from '../kit'
import { ContentMessageBody } from './ContentMessageBody'

interface ConversationMessagesProps {
  messages: readonly ContentMessage[]
  /** The message that was searched for; the list is scrolled to it. */
  anchorId: Snowflake
  onRemove: (messageId: Snowflake) => void
}

/** A part of a conversation, oldest first. */
export function ConversationMessages({ messages, anchorId, onRemove }: ConversationMessagesProps) {
  const { t } = useStaffI18n()
  const mayRemove = useStaffPermission('content.remove')
  // Must stay the same function between renders. React calls a changed ref again, which would pull
  // the list back to the message while the user scrolls. On removal it gets null.
  const showAnchor = useCallback((row: HTMLLIElement | null) => row?.scrollIntoView({ block: 'center' }), [])
  return (
    <ol className="staff-conversation">
      {messages.map((message) => {
        const isAnchor = message.id === anchorId
        return (
          <li
            key={message.id}
            ref={isAnchor ? showAnchor : undefined}
            className={isAnchor ? 'is-target' : undefined}
            aria-current={isAnchor || undefined}
          >
            <ContentMessageBody m={message} highlight={isAnchor} />
            {mayRemove && !message.deleted && (
              <IconButton
                size="sm"
                danger
                icon="delete"
                label={t('content.remove')}
                onClick={() => onRemove(message.id)}
              />
            )}
          </li>
        )
      })}
    </ol>
  )
}
