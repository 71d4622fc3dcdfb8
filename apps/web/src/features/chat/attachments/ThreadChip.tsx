import type { LocaleCode, Snowflake, ThreadSummary } from '@kelva/contract/records'
import { Icon } from '@kelva/ui'
import { formatRelativeTime, useNow } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import './attachments.css'

interface ThreadChipProps {
  thread: ThreadSummary
  locale: LocaleCode
  onOpen?: (threadId: Snowflake) => void
}

/** Links from a message to the thread that was started from it. */
export function ThreadChip({ thread, locale, onOpen }: ThreadChipProps) {
  const { t } = useI18nNamespace('chat')
  const now = useNow()
  const replies = t('thread.replies', { count: thread.messageCount })
  const last = thread.lastMessageAt
    ? t('thread.lastReply', { when: formatRelativeTime(Date.parse(thread.lastMessageAt), now, locale) })
    : ''
  const content = (
    <>
      <Icon name="thread" size={16} />
      <span className="qv-msg-thread-text">
        <b className="qv-truncate">{thread.name}</b>
        <span>{[replies, last, thread.archived && t('thread.archived')].filter(Boolean).join(' · ')}</span>
      </span>
    </>
  )
  if (!onOpen) return <div className="qv-msg-thread">{content}</div>
  return (
    <button
      type="button"
      className="qv-msg-thread is-link"
      aria-label={t('thread.openLabel', { name: thread.name, count: replies, last })}
      onClick={() => onOpen(thread.id)}
    >
      {content}
    </button>
  )
}
