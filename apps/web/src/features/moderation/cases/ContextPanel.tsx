import type { ReportContext } from '@kelva/contract/moderation'
import type { ServerMessage, Snowflake } from '@kelva/contract/records'
import { Badge } from '@kelva/ui'
import { Link } from 'react-router'
import { SystemRow } from '../../chat'
import { ModerationMarkdownScope } from '../parts/ModerationMarkdownScope'
import { ModerationMessagePreview } from '../parts/ModerationMessagePreview'
import { ModerationPanel } from '../parts/ModerationPanel'
import { type ModerationNames, messageAuthorRef } from '../parts/people'
import { useModerationI18n } from '../parts/texts'
import { messageState } from './messageState'

interface ContextPanelProps {
  communityId: Snowflake
  context: ReportContext
  name: ModerationNames['name']
}

/** The reported message in its present state, with the messages around it. */
export function ContextPanel({ communityId, context, name }: ContextPanelProps) {
  const { t } = useModerationI18n()
  const { report, channel, messages } = context
  const channelName = channel?.name ?? report.snapshot.message?.channelName
  const state = messageState(context)
  const isThere = state === 'same' || state === 'edited'
  return (
    <ModerationPanel
      id="mod-context"
      title={channelName ? t('case.contextIn', { channel: channelName }) : t('case.context')}
      actions={
        channel &&
        isThere && (
          <Link className="qv-btn qv-btn--ghost qv-btn--sm" to={`/c/${communityId}/${channel.id}/${report.targetId}`}>
            {t('case.jump')}
          </Link>
        )
      }
    >
      {messages.length === 0 ? (
        <p className="qv-t-sm qv-c-3">{t('case.noContext')}</p>
      ) : (
        <ModerationMarkdownScope communityId={communityId}>
          <ol className="mod-context" aria-label={t('case.contextLabel')}>
            {messages.map((message) => (
              <li key={message.id}>
                <ContextMessage message={message} isReported={message.id === report.targetId} name={name} />
              </li>
            ))}
          </ol>
        </ModerationMarkdownScope>
      )}
    </ModerationPanel>
  )
}

interface ContextMessageProps {
  message: ServerMessage
  isReported: boolean
  name: ModerationNames['name']
}

function ContextMessage({ message, isReported, name }: ContextMessageProps) {
  const { t } = useModerationI18n()
  const { author, type, deleted, embeds } = message
  // Who joined, or what was pinned, is nothing that anybody has said.
  const writer = messageAuthorRef(message, t('preview.webhook'))
  if (type.startsWith('SYSTEM_') && !deleted) return <SystemRow message={message} name={writer.name} />
  const badge = author ? author.bot && t('preview.bot') : t('preview.webhook')
  return (
    <ModerationMessagePreview
      {...message}
      author={writer}
      authorBadge={badge || undefined}
      embeds={embeds.length}
      deletedText={
        deleted ? (deleted.by ? t('case.deletedBy', { name: name(deleted.by) }) : t('case.deleted')) : undefined
      }
      compact={!isReported}
      highlight={isReported}
      label={isReported ? t('case.reportedMessage') : undefined}
      tag={
        isReported && (
          <Badge tone="warning" icon="report">
            {t('case.reportedBadge')}
          </Badge>
        )
      }
    />
  )
}
