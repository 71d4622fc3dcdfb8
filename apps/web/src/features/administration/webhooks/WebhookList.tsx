import type { Webhook } from '@kelva/contract/integrations'
import type { Snowflake } from '@kelva/contract/records'
import { WEBHOOK_LIMITS } from '@kelva/contract/webhooks'
import { Avatar, Badge, Button, Icon, IconButton, Tooltip } from '@kelva/ui'
import { channelIcon } from '../../../core/communities/channelIcons'
import { useGatewayStore } from '../../../core/realtime/store'
import { RelativeTime } from '../../../shell/parts/dates'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { SettingsBlock } from '../../../shell/settingsKit'
import type { WebhookAction } from './WebhookConfirmDialog'
import { groupWebhooks, type WebhookGroup } from './webhookLists'
import '../lists.css'
import './webhooks.css'

interface WebhookActions {
  onEdit: (webhook: Webhook) => void
  onAction: (webhook: Webhook, action: WebhookAction) => void
}

interface WebhookListProps extends WebhookActions {
  webhooks: readonly Webhook[]
  channelOrder: readonly Snowflake[]
  /** The channels whose webhooks the user may change. */
  manageable: ReadonlySet<Snowflake>
}

export function WebhookList({ webhooks, channelOrder, manageable, ...actions }: WebhookListProps) {
  const { t } = useCommunitySettingsI18n()
  return (
    <div role="group" aria-label={t('webhooks.listLabel')}>
      {groupWebhooks(webhooks, channelOrder).map((group) => (
        <ChannelWebhooks key={group.channelId} {...group} {...actions} canManage={manageable.has(group.channelId)} />
      ))}
    </div>
  )
}

function ChannelWebhooks({
  channelId,
  webhooks,
  incoming,
  ...row
}: WebhookGroup & WebhookActions & { canManage: boolean }) {
  const { t } = useCommunitySettingsI18n()
  const channel = useGatewayStore((state) => state.channels[channelId])
  const count = { count: incoming, max: WEBHOOK_LIMITS.perChannel }
  return (
    <SettingsBlock
      id={`webhooks-${channelId}`}
      title={
        <span className="adm-hook-channel">
          <Icon name={channelIcon(channel?.type ?? '')} size={18} />
          {channel?.name || t('webhooks.hiddenChannel')}
        </span>
      }
      actions={
        <span className="qv-t-sm qv-c-3">
          <span aria-hidden="true">{t('webhooks.groupCount', count)}</span>
          <span className="qv-sr">{t('webhooks.groupCountLabel', count)}</span>
        </span>
      }
    >
      <ul className="adm-rows">
        {webhooks.map((webhook) => (
          <WebhookRow key={webhook.id} webhook={webhook} {...row} />
        ))}
      </ul>
    </SettingsBlock>
  )
}

interface WebhookRowProps extends WebhookActions {
  webhook: Webhook
  canManage: boolean
}

function WebhookRow({ webhook, canManage, ...actions }: WebhookRowProps) {
  const { t } = useCommunitySettingsI18n()
  const { type, name, avatarUrl, creator, createdAt, source } = webhook
  const isFollower = type === 'FOLLOWER'
  return (
    <li className="adm-row">
      <Avatar src={avatarUrl} name={name} size={36} decorative />
      <div className="adm-row-text">
        <div className="adm-hook-name">
          <span className="qv-t-label">{name}</span>
          {isFollower && (
            <Tooltip content={t('webhooks.followerHelp')}>
              {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reaches its explanation. */}
              <span tabIndex={0}>
                <Badge tone="accent" icon="announcement">
                  {t('webhooks.follower')}
                </Badge>
              </span>
            </Tooltip>
          )}
        </div>
        {isFollower && source && (
          <div className="qv-t-sm">
            {t('webhooks.followerSource', { community: source.communityName, channel: source.channelName })}
          </div>
        )}
        <div className="qv-t-caption qv-c-3">
          {creator ? t('webhooks.createdBy', { name: creator.displayName }) : t('webhooks.unknownCreator')} ·{' '}
          <RelativeTime date={createdAt} />
        </div>
      </div>
      {canManage ? (
        <WebhookButtons webhook={webhook} {...actions} />
      ) : (
        <Tooltip content={t('webhooks.noPermission')}>
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reaches its explanation. */}
          <span tabIndex={0}>
            <Badge icon="lock">{t('webhooks.readOnly')}</Badge>
          </span>
        </Tooltip>
      )}
    </li>
  )
}

function WebhookButtons({ webhook, onEdit, onAction }: WebhookActions & { webhook: Webhook }) {
  const { t } = useCommunitySettingsI18n()
  const { type, name } = webhook
  if (type === 'FOLLOWER') {
    return (
      <Button
        size="sm"
        variant="danger-ghost"
        aria-label={t('webhooks.unfollowLabel', { name })}
        onClick={() => onAction(webhook, 'delete')}
      >
        {t('webhooks.unfollow')}
      </Button>
    )
  }
  return (
    <div className="adm-hook-buttons">
      <Button
        size="sm"
        variant="secondary"
        icon="edit"
        aria-label={t('webhooks.editLabel', { name })}
        onClick={() => onEdit(webhook)}
      >
        {t('webhooks.edit')}
      </Button>
      <Tooltip content={t('webhooks.regenerateConfirm')}>
        <IconButton
          icon="refresh"
          nativeTitle={false}
          label={t('webhooks.regenerateLabel', { name })}
          onClick={() => onAction(webhook, 'regenerate')}
        />
      </Tooltip>
      <Tooltip content={t('webhooks.deleteConfirm')}>
        <IconButton
          icon="delete"
          danger
          nativeTitle={false}
          label={t('webhooks.deleteLabel', { name })}
          onClick={() => onAction(webhook, 'delete')}
        />
      </Tooltip>
    </div>
  )
}
