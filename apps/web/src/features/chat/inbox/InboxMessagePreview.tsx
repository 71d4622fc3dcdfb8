/*
 * Turns a server message into the shared Message component for reading in the inbox. The author is
 * put together from the message and that person's current presence; the body is the text or a
 * poll's question, followed by the names of attached files. A deleted message shows a notice in
 * place of both.
 */
import type { ServerMessage } from '@kelva/contract/records'
import { Icon, Message } from '@kelva/ui'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useGatewayStore } from '../../../core/realtime/store'
import { RichText } from '../markdown/RichText'
import { authorView } from './authorView'
import './messagePreview.css'
import { recordRow } from '../../../shell/parts/recordRow'

interface InboxMessagePreviewProps {
  m: ServerMessage
  /** Continues the message above it. */
  cont?: boolean
  mention?: boolean
}

/** A message to read, outside its conversation. */
export const InboxMessagePreview = recordRow(function InboxMessagePreview({
  m,
  cont,
  mention,
}: InboxMessagePreviewProps) {
  const { t } = useTranslation('notifications')
  // Selects the presence of this one author; a message without an author selects none.
  const presence = useGatewayStore(({ presences }) => (m.author ? presences[m.author.id] : undefined))
  const author = useMemo(() => authorView(m, presence), [m, presence])
  // Blank names are dropped so that the joined list has no empty places. If none is left, the file
  // line still appears, with a general label.
  const files = m.attachments.map(({ filename }) => filename).filter(Boolean)
  // A poll has its question in place of a text.
  const content = m.content || m.poll?.question
  // Content is optional: a message that has files and no text shows the file line alone.
  return (
    <Message
      author={author}
      timestamp={new Date(m.createdAt)}
      cont={cont}
      mention={mention}
      edited={Boolean(m.editedAt)}
      bot={Boolean(m.author?.bot)}
      webhook={Boolean(m.webhookId)}
    >
      {m.deleted ? (
        <p className="inbox-gone">{t('inbox.deleted')}</p>
      ) : (
        <>
          {content && <RichText content={content} communityId={m.communityId} />}
          {m.attachments.length > 0 && (
            <p className="inbox-files">
              <Icon name="file" size={14} />
              {files.join(', ') || t('inbox.attachment')}
            </p>
          )}
        </>
      )}
    </Message>
  )
})
