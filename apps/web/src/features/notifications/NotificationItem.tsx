import type { UserNotification } from '@kelva/contract/records'
import { Button, NotificationRow } from '@kelva/ui'
import { useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { summaryToCommunityView } from '../../core/communities/communities'
import { isMessageNotification } from '../../core/notifications/notifications'
import { toPersonView } from '../../core/people/relationships'
import { hasPage } from '../../core/routes/pages'
import { formatDateTimeLong } from '../../core/texts/format'
import { useLanguage } from '../../core/texts/i18n'
import { recordRow } from '../../shell/parts/recordRow'
import { notificationContext, notificationIcon, notificationRoute, notificationTitle } from './kinds'
import { NotificationReply } from './NotificationReply'
import { SwipeToRead } from './SwipeToRead'
import { useReadActions } from './useReadActions'

interface NotificationItemProps {
  notification: UserNotification
  /** How long ago, as a short text. */
  time: string
  canSwipe: boolean
  onClose: () => void
}

/** One notification with its actions. */
export const NotificationItem = recordRow(function NotificationItem({
  notification,
  time,
  canSwipe,
  onClose,
}: NotificationItemProps) {
  const { t } = useTranslation('notifications')
  const language = useLanguage()
  const navigate = useNavigate()
  const { markRead } = useReadActions()
  const [isReplying, setReplying] = useState(false)
  const replyButton = useRef<HTMLButtonElement>(null)
  const { actor, community, message, createdAt } = notification
  const isUnread = !notification.readAt
  const route = notificationRoute(notification)
  const canOpen = useMemo(() => route !== null && hasPage(route), [route])

  function openRoute() {
    void markRead(notification)
    onClose()
    void navigate(route!)
  }
  const open = canOpen ? openRoute : undefined

  function closeReply() {
    const { activeElement, body } = document
    const isHere = activeElement === body || replyButton.current?.closest('article')?.contains(activeElement)
    setReplying(false)
    // A user who has moved on while the answer was being sent keeps the focus where it is.
    if (isHere) replyButton.current?.focus()
  }

  const row = (
    <NotificationRow
      person={actor && toPersonView(actor, null)}
      community={community && summaryToCommunityView(community)}
      icon={notificationIcon(notification)}
      title={notificationTitle(notification, t, language)}
      context={notificationContext(notification, t)}
      preview={message?.preview}
      time={time}
      timeLabel={formatDateTimeLong(new Date(createdAt), language)}
      unread={isUnread}
      onOpen={open}
      actions={
        <>
          {isMessageNotification(notification) && (
            <Button
              ref={replyButton}
              size="sm"
              variant="secondary"
              icon="reply"
              aria-expanded={isReplying}
              onClick={() => setReplying(!isReplying)}
            >
              {t('actions.reply')}
            </Button>
          )}
          {isUnread && (
            <Button size="sm" variant="ghost" icon="check" onClick={() => void markRead(notification)}>
              {t('actions.read')}
            </Button>
          )}
          {open && (
            <Button size="sm" variant="ghost" iconRight="chevron-right" onClick={open}>
              {t('actions.go')}
            </Button>
          )}
        </>
      }
    >
      {isReplying && <NotificationReply notification={notification} onClose={closeReply} />}
    </NotificationRow>
  )
  return canSwipe ? (
    <SwipeToRead unread={isUnread} onRead={() => markRead(notification)}>
      {row}
    </SwipeToRead>
  ) : (
    row
  )
})
