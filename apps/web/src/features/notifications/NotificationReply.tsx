import type { UserNotification } from '@kelva/contract/records'
import { Button, Input } from '@kelva/ui'
import { type FormEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useAction } from '../../shell/parts/useAction'
import { useOwnEscape } from '../../shell/parts/useOwnEscape'
import { useUnsentText } from '../../shell/parts/useUnsentText'
import { sendReply } from './api'
import { useReadActions } from './useReadActions'

const REPLY_LENGTH = 2000

interface NotificationReplyProps {
  notification: UserNotification
  onClose: () => void
}

/** Answers the message of a notification directly in the list. */
export function NotificationReply({ notification, onClose }: NotificationReplyProps) {
  const { t } = useTranslation('notifications')
  const { markRead } = useReadActions()
  // The list closes at any press beside it.
  const [text, setText] = useUnsentText(`reply ${notification.id}`)
  const { isBusy, run } = useAction(t('reply.failed'), true)
  const form = useRef<HTMLFormElement>(null)
  useOwnEscape(true, form, onClose)
  const label = t('reply.placeholder', { name: notification.actor?.displayName || t('item.someone') })

  function send(event: FormEvent) {
    event.preventDefault()
    const content = text.trim()
    if (!content) return
    void run((nonce) => sendReply(notification, content, nonce), {
      asked: [notification.id, content],
      done() {
        setText((current) => (current === text ? '' : current))
        // It may have been closed meanwhile, and opened again for another answer.
        if (form.current) onClose()
        void markRead(notification)
        return t('reply.sent')
      },
    })
  }

  return (
    <form ref={form} className="nc-reply" onSubmit={send}>
      <Input
        size="sm"
        autoFocus
        aria-label={label}
        placeholder={label}
        maxLength={REPLY_LENGTH}
        readOnly={isBusy}
        value={text}
        onChange={(event) => setText(event.target.value)}
      />
      <Button size="sm" type="submit" disabled={!text.trim()} loading={isBusy}>
        {t('actions.send')}
      </Button>
    </form>
  )
}
