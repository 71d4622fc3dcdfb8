/*
 * Shows a thread as a list row that opens it, with a preview of a message, a line of facts and a
 * button to follow or leave. The row takes its data from the `thread` prop, and only the follow
 * button reaches into the thread store, for its actions. A thread without `me` gets no such
 * button.
 */
import type { LocaleCode, Thread } from '@kelva/contract/records'
import { Avatar, Button, Icon } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { knownPlainText } from '../../../core/markup/knownText'
import { toBasicPersonView } from '../../../core/realtime/views'
import { formatRelativeTime, useNow } from '../../../core/texts/format'
import { useAction } from '../../../shell/parts/useAction'
import { useThreadStore } from './threadStore'

interface ThreadRowProps {
  thread: Thread
  locale: LocaleCode
  onOpen: (thread: Thread) => void
}

/** One thread in the list of a channel's threads. */
export function ThreadRow({ thread, locale, onOpen }: ThreadRowProps) {
  const { t } = useTranslation('threads')
  const now = useNow()
  const { type, name, locked, archived, messageCount, lastMessageAt, preview } = thread
  // Empty both without a preview and when the preview has no text to show. The fallback below
  // tells these apart, naming an attachment only if there is a preview.
  const text = knownPlainText(preview?.content ?? '', thread.communityId)
  // Facts that do not apply are falsy and are filtered out before joining, so no stray separator
  // is left. A thread without a last message that is not archived shows just its reply count.
  const facts = [
    t('row.replies', { count: messageCount }),
    lastMessageAt && formatRelativeTime(Date.parse(lastMessageAt), now, locale),
    archived && t('state.archived'),
  ]
  // The follow button stands beside the opening button, not inside it: HTML does not allow nested
  // buttons, and a click on it would bubble up and open the thread too.
  return (
    <li className="thr-row">
      <button type="button" className="thr-open" onClick={() => onOpen(thread)}>
        <span className="thr-title">
          <Icon name={type === 'THREAD_PRIVATE' ? 'lock' : 'thread'} size={16} />
          <b className="qv-truncate">{name}</b>
          {locked && (
            <span role="img" aria-label={t('state.locked')} title={t('state.locked')}>
              <Icon name="lock" size={14} />
            </span>
          )}
        </span>
        <span className="thr-preview">
          {preview?.author && <Avatar person={toBasicPersonView(preview.author)} size={16} decorative />}
          <span className="qv-truncate">
            {text ? (
              <>
                {preview?.author && `${preview.author.displayName}: `}
                {text}
              </>
            ) : (
              t(preview ? 'row.attachment' : 'row.noPreview')
            )}
          </span>
        </span>
        <span className="thr-facts">{facts.filter(Boolean).join(' · ')}</span>
      </button>
      {thread.me && <FollowButton thread={thread} joined={thread.me.joined} />}
    </li>
  )
}

/**
 * Being a component of its own lets it call `useAction` only for rows that show the button, which
 * a condition inside the row could not do.
 */
function FollowButton({ thread: { id, name }, joined }: { thread: Thread; joined: boolean }) {
  const { t } = useTranslation('threads')
  const { run } = useAction(t('follow.failed'))
  // The actions are read without subscribing. The label changes when the parent passes a thread
  // with a new `joined`.
  const { join, leave } = useThreadStore.getState()
  // The spoken label includes the thread's name, because the visible text is the same in row after
  // row.
  return (
    <Button
      size="sm"
      variant={joined ? 'ghost' : 'secondary'}
      aria-label={t(joined ? 'follow.leaveLabel' : 'follow.joinLabel', { name })}
      onClick={() => void run(() => (joined ? leave(id) : join(id)))}
    >
      {t(joined ? 'follow.leave' : 'follow.join')}
    </Button>
  )
}
