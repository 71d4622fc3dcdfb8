import type { Webhook } from '@kelva/contract/integrations'
import type { Channel, Snowflake } from '@kelva/contract/records'
import { WEBHOOK_LIMITS } from '@kelva/contract/webhooks'
import { Button, EmptyState, Tooltip, useToast } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { useCommunityDetail } from '../../../core/communities/communities'
import { selectHasChannelPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { LoadedData } from '../../../shell/settingsKit'
import { settingsKeys, useChannelWebhooks, useCommunityWebhooks } from '../api'
import { useChannelsOfTypes, WEBHOOK_CHANNEL_TYPES } from '../channels'
import { useInvalidateOnDispatch } from '../realtime'
import { listWebhook, type WebhookScope, type WebhookWithAddress } from './api'
import { type WebhookAction, WebhookConfirmDialog } from './WebhookConfirmDialog'
import { WebhookDialog } from './WebhookDialog'
import { WebhookList } from './WebhookList'
import { WebhookUrlDialog } from './WebhookUrlDialog'
import { hasWebhookRoom } from './webhookLists'
import '../lists.css'

const EVENTS = ['WEBHOOKS_UPDATE'] as const

/** Through which addresses other services may write here: in the whole community, or in one channel. */
export function WebhooksSection({ communityId, channelId }: WebhookScope) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const scope = { communityId, channelId }
  const ofCommunity = useCommunityWebhooks(communityId, !channelId)
  const ofChannel = useChannelWebhooks(communityId, channelId ?? '', !!channelId)
  const query = channelId ? ofChannel : ofCommunity
  useInvalidateOnDispatch(communityId, EVENTS, settingsKeys.webhooks(communityId))
  const channels = useChannelsOfTypes(communityId, WEBHOOK_CHANNEL_TYPES)
  const manageable = useWebhookManageableChannels(channels)
  const targets = channels.filter(({ id }) => manageable.has(id))
  // A channel's own settings make new ones only for that channel. Existing ones can still be moved to another.
  const homes = channelId ? targets.filter(({ id }) => id === channelId) : targets

  const { data: community } = useCommunityDetail(communityId, !channelId)

  // Each has a place of its own: a confirmation that closes must not take along the address that it has just brought.
  const [editing, setEditing] = useState<Webhook | 'new' | null>(null)
  const [confirming, setConfirming] = useState<{ webhook: Webhook; action: WebhookAction } | null>(null)
  const [told, setTold] = useState<{ webhook: WebhookWithAddress; regenerated: boolean } | null>(null)

  const webhooks = query.data
  const hasRoom = homes.some(({ id }) => hasWebhookRoom(webhooks ?? [], id))
  const problem = !webhooks || hasRoom ? null : homes.length > 0 ? 'createFull' : 'createNoChannel'
  return (
    <>
      <div className="adm-toolbar">
        <p className="qv-t-body qv-c-2">{t(channelId ? 'webhooks.channelLead' : 'webhooks.lead')}</p>
        <Tooltip content={problem && t(`webhooks.${problem}`, { max: WEBHOOK_LIMITS.perChannel })} disabled={!problem}>
          <Button
            icon="plus"
            disabled={!webhooks}
            aria-disabled={!!problem || undefined}
            onClick={() => !problem && setEditing('new')}
          >
            {t('webhooks.create')}
          </Button>
        </Tooltip>
      </div>
      <div tabIndex={-1} className="adm-list-area">
        <LoadedData query={query} rows={4} avatars>
          {(list) =>
            list.length > 0 ? (
              <WebhookList
                webhooks={list}
                channelOrder={channels.map(({ id }) => id)}
                manageable={manageable}
                onEdit={setEditing}
                onAction={(webhook, action) => setConfirming({ webhook, action })}
              />
            ) : (
              <EmptyState
                kind="no-messages"
                size={110}
                headingLevel={3}
                title={t('webhooks.emptyTitle')}
                description={t('webhooks.emptyDescription')}
              />
            )
          }
        </LoadedData>
      </div>
      {editing && (
        <WebhookDialog
          webhook={editing === 'new' ? null : editing}
          communityId={communityId}
          listed={webhooks ?? []}
          targets={editing === 'new' ? homes : targets}
          community={community}
          onClose={() => setEditing(null)}
          onCreated={(webhook) => {
            listWebhook(scope, webhook)
            setTold({ webhook, regenerated: false })
          }}
          onSaved={(webhook) => {
            listWebhook(scope, webhook)
            toast({ id: 'cs-webhook-saved', tone: 'success', title: t('webhooks.saved') })
          }}
        />
      )}
      {confirming && (
        <WebhookConfirmDialog
          {...confirming}
          scope={scope}
          onRegenerated={(webhook) => setTold({ webhook, regenerated: true })}
          onClose={() => setConfirming(null)}
        />
      )}
      {told && <WebhookUrlDialog {...told} onClose={() => setTold(null)} />}
    </>
  )
}

/** Those of the channels whose webhooks the user may change. */
function useWebhookManageableChannels(channels: readonly Channel[]): ReadonlySet<Snowflake> {
  const ids = useGatewayStore(
    useShallow((state) =>
      channels.flatMap(({ id }) => (selectHasChannelPermission(state, id, 'MANAGE_WEBHOOKS') ? id : [])),
    ),
  )
  return useMemo(() => new Set(ids), [ids])
}
