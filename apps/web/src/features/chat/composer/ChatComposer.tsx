import { Composer, type ComposerLock } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { type Ref, useImperativeHandle, useRef } from 'react'
import { makeNonce } from '../../../core/messages/window'
import { useGatewayStore } from '../../../core/realtime/store'
import type { MessageRecord, Snowflake, User } from '../../../core/records'
import { useMessageStore } from '../messages/messageStore'
import type { ChatPermissions } from '../view/permissions'

export interface ReplyTarget {
  msg: MessageRecord
  author: PersonView
  /** Whether the author is notified. */
  ping: boolean
}

export interface ChatComposerHandle {
  focus(): void
  addFiles(files: File[]): void
  insertText(text: string): void
}

export interface ChatComposerProps {
  channelId: Snowflake
  channelName: string
  communityId?: Snowflake
  /** Slow mode in seconds. */
  rateLimitPerUser?: number
  perms: ChatPermissions
  slowmodeExempt: boolean
  /** The user has blocked the other person. */
  blocked: boolean
  dmRecipients: readonly User[]
  reply: ReplyTarget | null
  onReplyChange: (reply: ReplyTarget | null) => void
  onEditLast: () => void
  onMarkRead: () => void
  /** Runs just before a message is sent. */
  onSent: () => void
  /** Off beside another composer, which answers the window's shortcuts. */
  globalShortcuts?: boolean
  notice?: string | null
  lockMessage?: string | null
  placeholder?: string
  ref?: Ref<ChatComposerHandle>
}

const QUOTE_LENGTH = 200

/** Where messages of a conversation are written. Mounted anew for every conversation. */
export function ChatComposer({
  channelId,
  channelName,
  communityId,
  perms,
  blocked,
  reply,
  onReplyChange,
  onEditLast,
  onMarkRead,
  onSent,
  notice,
  lockMessage,
  placeholder,
  ref,
}: ChatComposerProps) {
  const input = useRef<HTMLTextAreaElement>(null)
  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    addFiles: () => {},
    insertText: () => {},
  }))

  let lock: ComposerLock | null = null
  if (blocked) lock = { kind: 'blocked' }
  else if (!perms.send) lock = lockMessage ? { kind: 'custom', message: lockMessage } : { kind: 'no-permission' }

  function submit(text: string) {
    const author = useGatewayStore.getState().me
    const content = text.trim()
    if (!author || !content) return
    onReplyChange(null)
    onSent()
    const target = reply?.msg
    useMessageStore
      .getState()
      .send({
        channelId,
        communityId: communityId ?? null,
        author,
        body: { content, nonce: makeNonce(), replyTo: target?.id, replyPing: reply?.ping ?? true },
        reference: target && {
          id: target.id,
          author: target.author,
          content: target.content.slice(0, QUOTE_LENGTH),
          deleted: false,
        },
      })
      .catch(() => {}) // the failed copy in the list says so
  }

  return (
    <Composer
      ref={input}
      channel={channelName}
      placeholder={placeholder}
      onSubmit={submit}
      lock={lock}
      above={notice}
      gifEnabled={false}
      onEditLast={onEditLast}
      onCancel={reply ? () => onReplyChange(null) : onMarkRead}
      reply={
        reply && {
          author: reply.author,
          ping: reply.ping,
          onPingChange: (ping) => onReplyChange({ ...reply, ping }),
          onCancel: () => onReplyChange(null),
        }
      }
    />
  )
}
