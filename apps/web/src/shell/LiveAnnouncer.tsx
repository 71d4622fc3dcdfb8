import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { useSessionStore } from '../core/account/session'
import { useAgeBarrier } from '../core/communities/ageRestriction'
import { channelIdFromPath } from '../core/communities/communityLinks'
import { onEvents } from '../core/gateway/gateway'
import { knownPlainText } from '../core/markup/knownText'
import { HIDDEN } from '../core/markup/plainText'
import { useGatewayStore } from '../core/realtime/store'

const ANNOUNCED_LENGTH = 200
/** A text that is set again unchanged is not read again; this character is silent and invisible. */
const REPEAT_MARK = '\u200B'
/** For how long a new page may still take the focus, which then says where one is. */
const FOCUS_MS = 100

/** Tells screen readers of new messages in the open conversation, and of a page that opens beside the focus. */
export function LiveAnnouncer() {
  const { t } = useTranslation('shell')
  const { pathname } = useLocation()
  const openId = channelIdFromPath(pathname)
  const isClosed = useAgeBarrier(openId ?? '') !== null
  const channelId = isClosed ? null : openId
  const readsMessages = useGatewayStore((state) => state.settings?.accessibility.announceMessages ?? false)
  const [text, setText] = useState('')

  useEffect(() => {
    if (!channelId) return
    return onEvents({
      MESSAGE_CREATE(message) {
        const { author, authorName, communityId, content } = message
        const isOwn = author?.id === useSessionStore.getState().me?.id
        if (message.channelId !== channelId || message.type.startsWith('SYSTEM_') || isOwn) return

        const name = author?.displayName || authorName || t('announcer.someone')
        const words = knownPlainText(content, communityId).replaceAll(HIDDEN, t('announcer.hidden'))
        const body = words.replace(/\s+/g, ' ').trim().slice(0, ANNOUNCED_LENGTH) || t('announcer.attachment')
        setText(saying(readsMessages ? t('announcer.message', { name, body }) : t('announcer.brief', { name })))
      },
    })
  }, [channelId, readsMessages, t])

  usePageNames((name) => setText(saying(name)))

  return (
    <div className="qv-sr" role="status" aria-live="polite" aria-atomic="true">
      {text}
    </div>
  )
}

const saying = (next: string) => (shown: string) => (shown === next ? next + REPEAT_MARK : next)

/**
 * Tells the name of each page that opens while the focus stays elsewhere, as on the link to it. Without a network the page
 * comes later at the same address, so this waits for its name as long as it takes.
 */
function usePageNames(tell: (name: string) => void) {
  const { pathname } = useLocation()
  const latest = useRef(tell)
  latest.current = tell
  const place = useRef<{ pathname: string; opener?: Element | null }>({ pathname })
  // While rendering, since the page may take the focus as soon as it is mounted.
  if (place.current.pathname !== pathname) place.current = { pathname, opener: document.activeElement }

  // biome-ignore lint/correctness/useExhaustiveDependencies: every address opens a page
  useEffect(() => {
    const { opener } = place.current
    // The browser itself tells of the page with which a visit begins.
    if (!opener) return
    let timer: ReturnType<typeof setTimeout>
    const look = (known: Element | null, before: Element | null) => {
      timer = setTimeout(() => {
        const page = document.querySelector('main:not([aria-busy="true"])')
        const name = page?.getAttribute('aria-label') ?? document.querySelector('h1, [aria-level="1"]')?.textContent
        const focused = document.activeElement
        if (!name || page !== known || focused !== before) return look(page, focused)
        const isTold = focused !== opener && focused?.textContent === name
        if (!isTold && !focused?.closest('main, [role="dialog"]')) latest.current(name)
      }, FOCUS_MS)
    }
    look(null, null)
    return () => clearTimeout(timer)
  }, [pathname])
}
