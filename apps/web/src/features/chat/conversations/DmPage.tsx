/*
 * Turns the address into a shown conversation. The page waits until the store is ready, then
 * either draws the conversation found there or lets a lookup ask the server for it. A successful
 * lookup puts the conversation into the store, which makes the page render again and find it. The
 * page also remembers which visit has already shown its conversation, so that closing a DM does
 * not bring it straight back.
 */
import type { Snowflake } from '@kelva/contract/records'
import { EmptyState, Skeleton } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useLocation, useParams } from 'react-router'
import { nextChance } from '../../../core/gateway/nextChance'
import { openDm } from '../../../core/people/conversations'
import { useGatewayStore } from '../../../core/realtime/store'
import { isPassing } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { fetchPlace, isConversation } from './api'
import { DmConversation } from './DmConversation'
import './conversations.css'

/**
 * Accepts 1 to 20 digits and narrows the type, so "42" passes while an empty text, "12a" and
 * undefined do not.
 */
const isId = (text: unknown): text is Snowflake => typeof text === 'string' && /^\d{1,20}$/.test(text)

/** One direct or group conversation, found by its address. */
export function DmPage() {
  const { channelId = '', messageId } = useParams()
  // The key differs for each navigation, even to the same path, which is how opening an address
  // again is recognised.
  const { key: visit, state } = useLocation()
  const isReady = useGatewayStore((store) => store.ready)
  const conversation = useGatewayStore((store) => store.privateChannels[channelId])

  // A conversation that disappears while it is shown was closed, perhaps on another device. It is reopened only when
  // its address is opened again.
  const [seen, setSeen] = useState<string | null>(null)
  const address = `${channelId} ${visit}`
  // Set while rendering, so React renders again at once. The comparison ends this after one round,
  // because the address is then the one seen.
  if (conversation && seen !== address) setSeen(address)

  // Before the store is ready, a conversation absent from it may still arrive, so nothing is
  // looked up yet.
  if (!isReady) return <LoadingConversation />
  if (!conversation) {
    // False once this very visit has shown the conversation, which means that it was closed
    // meanwhile. The key below starts the lookup afresh for every visit.
    const mayReopen = seen !== address
    return <UnknownConversation key={`${address} ${mayReopen}`} channelId={channelId} mayReopen={mayReopen} />
  }
  // The message in the path goes before the one in the navigation state, and whatever is not an id
  // is skipped.
  const jumpTo = [messageId, (state as { jumpTo?: unknown } | null)?.jumpTo].find(isId)
  // The key gives each conversation its own component, so no state is carried from one to the
  // next.
  return <DmConversation key={conversation.id} conversation={conversation} jumpTo={jumpTo} />
}

interface UnknownConversationProps {
  channelId: string
  mayReopen: boolean
}

/** Looks for a conversation that is missing in the user's lists. Finding it adds it to them again. */
function UnknownConversation({ channelId, mayReopen }: UnknownConversationProps) {
  // A malformed id counts as missing from the start, and the effect sends no request for it.
  const [isMissing, setIsMissing] = useState(!isId(channelId))
  useEffect(() => {
    if (!isId(channelId)) return
    const leaving = new AbortController()
    const { signal } = leaving
    // Calls itself after a passing failure, with the same signal for each attempt. The page goes
    // on showing the loading state meanwhile.
    const find = (): Promise<void> =>
      findConversation(channelId, mayReopen, signal).then(
        (isFound) => void (!isFound && !signal.aborted && setIsMissing(true)),
        (error) => {
          // Leaving must neither mark the conversation as missing nor arrange another attempt.
          if (signal.aborted) return
          // Without an answer nobody knows whether it is missing.
          if (isPassing(error)) void nextChance().then(find)
          else setIsMissing(true)
        },
      )
    void find()
    return () => leaving.abort()
  }, [channelId, mayReopen])
  return isMissing ? <MissingConversation /> : <LoadingConversation />
}

/** Adds the conversation to the realtime store; false when there is none to show. */
async function findConversation(channelId: Snowflake, mayReopen: boolean, signal: AbortSignal): Promise<boolean> {
  const found = await fetchPlace(channelId, signal)
  // False after an abort does not mean missing; the caller checks the signal before it believes
  // the answer.
  if (signal.aborted || !isConversation(found)) return false
  const [other] = found.recipients
  // A DM closed during this visit stays closed. Groups are not held back by mayReopen.
  if (found.type === 'DM' && !mayReopen) return false
  // A failure to reopen is swallowed, since the fetched record can still be shown.
  const reopened = found.type === 'DM' && other ? await openDm(other.id).catch(() => null) : null
  // Skipped when openDm gave back this same conversation. In the other cases (a group, no
  // recipient, a failed call or a different id) the fetched record is added itself. The signal is
  // checked again because openDm does not receive it.
  if (reopened?.id !== found.id && !signal.aborted) useGatewayStore.getState().apply('CHANNEL_CREATE', found)
  return true
}

/**
 * The text bars are 40, 53, 66, 79 and 52 percent wide: uneven like real rows, yet the same on
 * every render.
 */
function LoadingConversation() {
  const { t } = useI18nNamespace('social')
  return (
    <main className="qv-panel qv-panel--content qv-main dm-loading" aria-busy="true" aria-label={t('dm.loading')}>
      <Skeleton w={220} h={18} />
      {Array.from({ length: 5 }, (_, i) => (
        <div key={i} className="dm-loading-row">
          <Skeleton circle w={40} h={40} />
          <Skeleton w={`${40 + ((i * 13) % 40)}%`} h={12} />
        </div>
      ))}
    </main>
  )
}

function MissingConversation() {
  const { t } = useI18nNamespace('social')
  return (
    <main className="qv-panel qv-panel--content qv-main dm-missing">
      <EmptyState kind="not-found" headingLevel={1} title={t('dm.missingTitle')} description={t('dm.missingBody')} />
    </main>
  )
}
