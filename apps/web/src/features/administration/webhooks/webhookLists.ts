/** The order of webhooks, the limit of a channel, and the changes of a save. */

import type { Webhook } from '@kelva/contract/integrations'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { WEBHOOK_LIMITS } from '@kelva/contract/webhooks'
import { attachmentOf, type ImageChange } from '../../../shell/parts/useImageUpload'

export interface WebhookGroup {
  channelId: Snowflake
  webhooks: Webhook[]
  /** How many of them count against the channel's limit. */
  incoming: number
}

/** Oldest first; those that only bring announcements come last. */
function compareWebhooks(a: Webhook, b: Webhook): number {
  if (a.type !== b.type) return a.type === 'INCOMING' ? -1 : 1
  return a.createdAt + a.id < b.createdAt + b.id ? -1 : 1
}

/** By channel, in the given order. Channels that it does not name, as the user may not see them, come last. */
export function groupWebhooks(webhooks: readonly Webhook[], channelOrder: readonly Snowflake[]): WebhookGroup[] {
  const places = new Map(channelOrder.map((id, place) => [id, place]))
  const placeOf = (id: Snowflake) => places.get(id) ?? places.size
  const channelIds = [...new Set(webhooks.map(({ channelId }) => channelId))]
  return channelIds
    .sort((a, b) => placeOf(a) - placeOf(b) || compareIdStrings(a, b))
    .map((channelId) => ({
      channelId,
      webhooks: webhooks.filter((webhook) => webhook.channelId === channelId).sort(compareWebhooks),
      incoming: incomingWebhookCount(webhooks, channelId),
    }))
}

/** `exceptId` names a webhook that is not counted, as it is being edited. */
function incomingWebhookCount(webhooks: readonly Webhook[], channelId: Snowflake, exceptId?: Snowflake): number {
  return webhooks.filter(
    (webhook) => webhook.type === 'INCOMING' && webhook.channelId === channelId && webhook.id !== exceptId,
  ).length
}

export function hasWebhookRoom(webhooks: readonly Webhook[], channelId: Snowflake, exceptId?: Snowflake): boolean {
  return incomingWebhookCount(webhooks, channelId, exceptId) < WEBHOOK_LIMITS.perChannel
}

export interface WebhookEdits {
  name: string
  channelId: Snowflake
  avatar: ImageChange | null
}

export interface WebhookPatch {
  name?: string
  channelId?: Snowflake
  avatarAttachmentId?: Snowflake | null
}

/** The changes of a save: only fields that differ from the webhook when its editing began. */
export function webhookPatch(webhook: Webhook, { name, channelId, avatar }: WebhookEdits): WebhookPatch {
  const patch: WebhookPatch = {}
  if (name.trim() !== webhook.name) patch.name = name.trim()
  if (channelId !== webhook.channelId) patch.channelId = channelId
  if (avatar?.kind === 'set' || (avatar && webhook.avatarUrl)) patch.avatarAttachmentId = attachmentOf(avatar)
  return patch
}
