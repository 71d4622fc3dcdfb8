import type { UserNotification } from '@kelva/contract/records'
import { Button, Input, useToast } from '@kelva/ui'
import { type FormEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ApiError } from '../../core/server/api'
import { currentLanguage } from '../../core/texts/i18n'
import { useOwnEscape } from '../../shell/parts/useOwnEscape'
import { sendReply } from './api'
import { useReadActions } from './useReadActions'

const REPLY_LENGTH = 2000

interface NotificationReplyProps {
  notification: UserNotification
  onClose: () => void
}

/** Answers the message that a notification is about, from where it is read. */
export function NotificationReply({ notification, onClose }: NotificationReplyProps) {
  const { t } = useTranslation('notifications')
  const { toast } = useToast()
  const { markRead } = useReadActions()
  const [text, setText] = useState('')
  const [isSending, setSending] = useState(false)
  const form = useRef<HTMLFormElement>(null)
  /** What has failed may have arrived all the same, with only its answer lost. */
  const tried = useRef({ content: '', nonce: '' })
  useOwnEscape(true, form, onClose)
  const label = t('reply.placeholder', { name: notification.actor?.displayName || t('item.someone') })

  async function send(event: FormEvent) {
    event.preventDefault()
    const content = text.trim()
    if (!content || isSending) return
    setSending(true)
    if (tried.current.content !== content) tried.current = { content, nonce: `nc-${Date.now().toString(36)}` }
    try {
      await sendReply(notification, content, tried.current.nonce)
      toast({ id: 'notif-reply', tone: 'success', title: t('reply.sent') })
      // Closed meanwhile, and perhaps opened again for the next answer.
      if (form.current) onClose()
      void markRead(notification)
    } catch (error) {
      const serverText = error instanceof ApiError && currentLanguage() === 'tr' ? error.message : ''
      toast({ tone: 'error', title: serverText || t('reply.failed') })
      setSending(false)
    }
  }

  return (
    <form ref={form} className="nc-reply" onSubmit={send}>
      <Input
        size="sm"
        autoFocus
        aria-label={label}
        placeholder={label}
        maxLength={REPLY_LENGTH}
        readOnly={isSending}
        value={text}
        onChange={(event) => setText(event.target.value)}
      />
      <Button size="sm" type="submit" disabled={!text.trim()} loading={isSending}>
        {t('actions.send')}
      </Button>
    </form>
  )
}
