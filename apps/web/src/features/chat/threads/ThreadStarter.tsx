/*
 * Renders the message that a thread grew out of, with a link back to it. useStarterMessage answers
 * with 'loading', a message or nothing, and the component turns these into a skeleton, a note or
 * the message itself. useStarterAuthor works out whose name stands above it, preferring the
 * nickname in this community.
 */
import type { ServerMessage, Snowflake } from '@kelva/contract/records'
import { Icon, Message, Skeleton } from '@kelva/ui/index'
import type { PersonView } from '@kelva/ui/views'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useGatewayStore } from '../../../core/realtime/store'
import { toBasicPersonView } from '../../../core/realtime/views'
import { useLanguage } from '../../../core/texts/i18n'
import { MessageAttachments } from '../attachments/MessageAttachments'
import { Markdown } from '../markdown/Markdown'
import { useStarterMessage } from './useStarterMessage'

interface ThreadStarterProps {
  communityId: Snowflake
  parentId: Snowflake
  messageId: Snowflake
}

/** The message of the channel from which a thread was started. */
export function ThreadStarter({ communityId, parentId, messageId }: ThreadStarterProps) {
  const { t } = useTranslation('threads')
  const navigate = useNavigate()
  const locale = useLanguage()
  const message = useStarterMessage(parentId, messageId)
  // Hooks must run in the same order on each render, so this one stands before the early returns.
  // While the message loads it gets null, and its result goes unused.
  const author = useStarterAuthor(communityId, message === 'loading' ? null : message)
  if (message === 'loading') {
    return (
      <div className="thread-starter" aria-busy="true">
        <Skeleton w="70%" h={12} />
        <Skeleton w="45%" h={12} />
      </div>
    )
  }
  // A message that was not found and one marked as deleted get the same note.
  if (!message || message.deleted) {
    return (
      <p className="thread-starter-gone">
        <Icon name="info" size={16} />
        {t('starter.deleted')}
      </p>
    )
  }
  // Serves both the link and a press on an attachment, so media leads to the message in its
  // channel.
  const jump = () => navigate(`/c/${communityId}/${parentId}/${messageId}`)
  return (
    <section className="thread-starter" aria-label={t('starter.label')}>
      <span className="qv-t-caption qv-c-3">{t('starter.label')}</span>
      <Message
        author={author}
        timestamp={new Date(message.createdAt)}
        webhook={!message.author}
        bot={message.author?.bot}
        attachments={
          <MessageAttachments
            attachments={message.attachments}
            embeds={message.embeds}
            poll={message.poll}
            locale={locale}
            onOpenMedia={jump}
          />
        }
      >
        {message.content && <Markdown content={message.content} />}
      </Message>
      <button type="button" className="qv-link qv-t-sm" onClick={jump}>
        {t('starter.jump')}
      </button>
    </section>
  )
}

function useStarterAuthor(
  communityId: Snowflake,
  message: Pick<ServerMessage, 'author' | 'authorName'> | null,
): PersonView {
  const { t } = useTranslation('threads')
  const author = message?.author
  const nickname = useGatewayStore((state) => author && state.members[communityId]?.[author.id]?.nickname)
  // Without an author the message is shown as a webhook's, under the name it carries. An empty
  // name falls through `||` to the translated one.
  if (!author) return { id: 'webhook', name: message?.authorName || t('starter.unknown') }
  return toBasicPersonView(author, nickname || message?.authorName)
}
