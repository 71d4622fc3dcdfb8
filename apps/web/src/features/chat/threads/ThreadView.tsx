/*
 * Shows one thread as a conversation, in a side panel or as the main content. The route gives only
 * an identifier, so useEnsuredThread has the store load the record, while the view reads that
 * record from the store and picks between the missing page, a skeleton and ChatView. The record
 * may come from a list or an event before that request answers, and is then shown at once. Header
 * and welcome receive the same record, so a change in the store reaches them together.
 */
import type { Channel, Snowflake } from '@kelva/contract/records'
import { Button, EmptyState, Skeleton } from '@kelva/ui/index'
import { type ReactNode, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { saveLastChannel } from '../../../core/frame/uiPrefs'
import { useAfterConnect } from '../../../core/gateway/useReady'
import { useGatewayStore } from '../../../core/realtime/store'
import { useCloseTo } from '../../../core/routes/useAddress'
import { ChatView } from '../lazyViews'
import { useHandedMessage } from '../view/useHandedMessage'
import { ThreadHeader } from './ThreadHeader'
import { ThreadWelcome } from './ThreadWelcome'
import { useThreadStore } from './threadStore'
import './threads.css'

/** `panel` beside its channel, `full` in the channel's place, `post` as a page of a forum. */
export type ThreadMode = 'panel' | 'full' | 'post'

export interface ThreadViewProps {
  communityId: Snowflake
  /** The channel that the thread belongs to. */
  parent: Channel
  threadId: Snowflake
  messageId?: Snowflake | null
  mode: ThreadMode
}

export function ThreadView({ communityId, parent, threadId, messageId = null, mode }: ThreadViewProps) {
  const { t } = useTranslation('threads')
  const thread = useThreadStore((state) => state.byId[threadId])
  // Deletion also takes the record out of `byId`, so the view needs this separate mark to tell a
  // deleted thread from one that is still loading.
  const isDeleted = useThreadStore((state) => threadId in state.deleted)
  const isMissing = useEnsuredThread(threadId)
  const handedMessage = useHandedMessage()
  const waiting = { mode, parent, communityId }

  // Must come before the check for a missing record: a deleted or unknown thread has none either
  // and would stay a skeleton.
  if (isDeleted || isMissing) return <MissingThread {...waiting} isDeleted={isDeleted} />
  if (!thread) {
    return (
      <Frame mode={mode} label={t('loading')}>
        <ThreadSkeleton />
      </Frame>
    )
  }
  const parts = { communityId, parent, thread, mode }
  // A thread is handed to the chat as if it were a channel. It has no topic, hence the empty one
  // below.
  const { id, type, name, rateLimitPerUser } = thread
  return (
    <ChatView
      key={id}
      channel={{ id, type, name, topic: '', rateLimitPerUser }}
      communityId={communityId}
      jumpTo={messageId ?? handedMessage}
      thread={thread}
      variant={mode === 'panel' ? 'panel' : 'main'}
      header={<ThreadHeader {...parts} />}
      welcome={<ThreadWelcome {...parts} />}
      placeholder={
        <Frame mode={mode} label={name}>
          <ThreadSkeleton />
        </Frame>
      }
    />
  )
}

/**
 * Loads the thread unless it is known, and again after each new session, which forgets threads. A missing thread may
 * have been created while the connection was down.
 */
function useEnsuredThread(threadId: Snowflake): boolean {
  // A record from a list can lack the viewer's membership. It is enough to show the thread, but
  // the full record is still requested.
  const isKnown = useThreadStore((state) => Boolean(state.byId[threadId]?.me))
  const sessionId = useGatewayStore((state) => state.sessionId)
  const [missing, setMissing] = useState<string | null>(null)
  const [connections, setConnections] = useState(0)
  // Names one attempt. Thread 7 in session s with one connection counted gives "7 s 1". After the
  // next connection it is "7 s 2", so an earlier "missing" no longer matches and the view goes
  // back to loading.
  const request = `${threadId} ${sessionId} ${connections}`
  useAfterConnect(() => setConnections((count) => count + 1))
  useEffect(() => {
    if (isKnown) return
    let isCurrent = true
    void useThreadStore
      .getState()
      .ensure(threadId)
      .then((found) => isCurrent && setMissing(found ? null : request))
    // An answer for a thread or an attempt that has been replaced must not mark the present one as
    // missing.
    return () => {
      isCurrent = false
    }
  }, [threadId, isKnown, request])
  // A record with membership that arrives later by another way wins over an attempt that found
  // nothing.
  return !isKnown && missing === request
}

/** The frame of the thread while there is no conversation to show in it. */
function Frame({ mode, label, children }: { mode: ThreadMode; label: string; children: ReactNode }) {
  // Beside a channel the thread is an aside; in the other two modes it is the main landmark of the
  // page.
  if (mode === 'panel') {
    return (
      <aside className="qv-panel qv-panel--content qv-thread-panel" aria-label={label}>
        {children}
      </aside>
    )
  }
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={label}>
      {children}
    </main>
  )
}

/**
 * The remainder varies the widths of the bars without randomness, so they stay put between
 * renders: 40, 57, 74, 51 and 68 percent for rows 0 to 4.
 */
function ThreadSkeleton() {
  const { t } = useTranslation('threads')
  return (
    <div className="thread-loading" role="group" aria-busy="true" aria-label={t('loading')}>
      <Skeleton w="60%" h={18} />
      {Array.from({ length: 5 }, (_, row) => (
        <div key={row}>
          <Skeleton circle w={32} h={32} />
          <Skeleton w={`${40 + ((17 * row) % 40)}%`} h={12} />
        </div>
      ))}
    </div>
  )
}

function MissingThread({
  mode,
  parent,
  communityId,
  isDeleted,
}: Pick<ThreadViewProps, 'mode' | 'parent' | 'communityId'> & { isDeleted: boolean }) {
  const { t } = useTranslation('threads')
  const closeTo = useCloseTo()
  const title = t(isDeleted ? 'missing.deleted' : 'missing.title')
  const parentPath = `/c/${communityId}/${parent.id}`
  // Otherwise the community's icon would lead back to this page.
  useEffect(() => saveLastChannel(communityId, parentPath), [communityId, parentPath])
  return (
    <Frame mode={mode} label={title}>
      <div className="thread-missing">
        <EmptyState
          kind="no-threads"
          size={110}
          title={title}
          description={t('missing.body')}
          action={
            <Button variant="secondary" onClick={() => closeTo(parentPath)}>
              {t('missing.back', { name: parent.name })}
            </Button>
          }
        />
      </div>
    </Frame>
  )
}
