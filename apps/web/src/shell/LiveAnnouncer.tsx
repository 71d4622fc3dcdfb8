import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { useSessionStore } from '../core/account/session'
import { channelIdFromPath } from '../core/communities/communityLinks'

import { onEvents } from '../core/gateway/gateway'
import { knownPlainText } from '../core/markup/knownText'
import { HIDDEN } from '../core/markup/plainText'

import { useGatewayStore } from '../core/realtime/store'

const ANNOUNCED_LENGTH = 200
/** A text that is set again unchanged is not read again; this character is silent and invisible. */
const REPEAT_MARK = '\u200B'

/** Announces new messages in the open conversation to screen readers. */
export function LiveAnnouncer() {
  const { t } = useTranslation('shell')
  const { pathname } = useLocation()
  const channelId = channelIdFromPath(pathname)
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
        const next = readsMessages ? t('announcer.message', { name, body }) : t('announcer.brief', { name })
        setText((shown) => (shown === next ? next + REPEAT_MARK : next))
      },
    })
  }, [channelId, readsMessages, t])

  return (
    <div className="qv-sr" role="status" aria-live="polite" aria-atomic="true">
      {text}
    </div>
  )
}
