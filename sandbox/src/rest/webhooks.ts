/** Addresses through which other services write in channels, and the channels that bring each other's announcements. */

import {
  CreateWebhookRequest,
  ExecuteWebhookQuery,
  ExecuteWebhookRequest,
  WebhookPatch,
} from '@kelva/contract/integrationRequests'
import type { Snowflake } from '@kelva/contract/records'
import { WEBHOOK_LIMITS } from '@kelva/contract/webhooks'
import { addWebhook } from '../founding'
import { body, type Family, me, param, query } from '../http'
import { newSecret } from '../passwords'
import type { Platform } from '../platform'
import { postMessage } from '../posting'
import { invalid, limitReached, Refusal, tooFast, unknown } from '../refusals'
import { requireCommunity, requireListedPlace } from '../rights'
import type { WebhookState, World } from '../state'
import { messageView, userView } from '../views'
import { readyAttachment } from './attachments'

/** Tells everybody with an open list of webhooks to load it again. */
export function webhooksChanged(platform: Platform, communityId: Snowflake) {
  // A community that is already gone has nobody left to tell, so this does nothing.
  const community = platform.world.communities.get(communityId)
  if (community) platform.toCommunity(community, 'WEBHOOKS_UPDATE', { communityId })
}

/** Webhooks go with the channel that they write to, and with the one whose announcements they bring. */
export function dropWebhooksOf(platform: Platform, channelId: Snowflake) {
  const { webhooks } = platform.world
  for (const webhook of [...webhooks.values()]) {
    // Either end counts: a webhook stays only if the channel is neither its target nor its source.
    if (webhook.channelId !== channelId && webhook.sourceId !== channelId) continue
    webhooks.delete(webhook.id)
    // The notice goes to the community that holds the webhook, which need not be the one whose
    // channel was dropped.
    webhooksChanged(platform, webhook.communityId)
  }
}

function webhookView(world: World, webhook: WebhookState) {
  // Taking `token` out here keeps the secret from every list and answer built on this view;
  // `viewWithAddress` puts it back on purpose.
  const { token: _, communityId: __, creatorId, sourceId, ...view } = webhook
  // A followed channel may no longer be found. The webhook still shows as FOLLOWER then, because
  // the type depends on `sourceId` and not on the channel.
  const source = sourceId ? world.channels.get(sourceId) : undefined
  return {
    ...view,
    type: sourceId ? 'FOLLOWER' : 'INCOMING',
    creator: world.accounts.has(creatorId) ? userView(world, creatorId) : null,
    source: source && {
      communityName: world.communities.get(source.communityId)?.name ?? '',
      channelName: source.name,
    },
  }
}

/**
 * Registers the routes that manage webhooks, which need a signed-in person with MANAGE_WEBHOOKS,
 * and the one that writes through a webhook, which needs only its token. The `require…` helpers
 * build on each other: `requireTarget` checks the channel, `requireWebhook` adds the lookup by id,
 * and `requireIncoming` shuts out followers.
 */
export const webhooks: Family = (app, platform) => {
  const view = (webhook: WebhookState) => webhookView(platform.world, webhook)
  /** Includes the secret address. Only the person who has just made it gets this, once. */
  const viewWithAddress = (webhook: WebhookState) => ({
    ...view(webhook),
    token: webhook.token,
    url: `${platform.origin}/api/v1/webhooks/${webhook.id}/${webhook.token}`,
  })
  const all = () => [...platform.world.webhooks.values()]

  /** The channel, as far as the person may change its webhooks. */
  function requireTarget(channelId: Snowflake, userId: Snowflake) {
    // Uses the listed place, without the age check, because this concerns the channel and not what
    // is written in it. A thread would come back with its parent as `channel`, hence the refusal
    // of threads below.
    const { channel, community, thread } = requireListedPlace(platform.world, channelId, userId, 'MANAGE_WEBHOOKS')
    if (!channel || !community || thread) throw unknown('CHANNEL')
    return { channel, community }
  }

  // Checks that a channel can take one more incoming webhook, and returns its community. Used both
  // for creating and for moving.
  function requireRoom(channelId: Snowflake, userId: Snowflake) {
    const { channel, community } = requireTarget(channelId, userId)
    if (!['TEXT', 'ANNOUNCEMENT'].includes(channel.type)) throw invalid('Bu kanala webhook eklenemez.', 'channelId')
    // Followers do not use up the channel's places for incoming webhooks, though they do count
    // towards the limit of the community.
    const incoming = all().filter((webhook) => webhook.channelId === channelId && !webhook.sourceId)
    if (incoming.length >= WEBHOOK_LIMITS.perChannel) throw limitReached(WEBHOOK_LIMITS.perChannel)
    return community
  }

  function requireWebhook(webhookId: Snowflake, userId: Snowflake) {
    const webhook = platform.world.webhooks.get(webhookId)
    // People outside the community do not learn which webhooks it has.
    if (!webhook || !platform.world.communities.get(webhook.communityId)?.members.has(userId)) throw unknown('WEBHOOK')
    // Membership alone is not enough: the right is then checked in the webhook's present channel,
    // where overwrites may give or take it.
    return { webhook, community: requireTarget(webhook.channelId, userId).community }
  }

  // For changes to name, avatar, channel or token. Deleting uses `requireWebhook` instead, so that
  // followed channels can still be removed.
  function requireIncoming(webhookId: Snowflake, userId: Snowflake) {
    const found = requireWebhook(webhookId, userId)
    if (found.webhook.sourceId) throw invalid('Takip edilen kanallar düzenlenemez.')
    return found
  }

  function avatarOf(attachmentId: Snowflake, userId: Snowflake): string | null {
    const { url } = readyAttachment(platform, attachmentId, userId)
    // The file must have been uploaded as an avatar; being ready and available to this person does
    // not make another attachment usable here.
    if (platform.world.attachments.get(attachmentId)?.purpose !== 'avatar') {
      throw new Refusal(415, 'UNSUPPORTED_TYPE', 'Bu dosya türü burada desteklenmiyor.')
    }
    return url
  }

  // Copies the values, so that a `before` taken ahead of a change keeps the old ones. The token is
  // left out and so never gets into the log.
  const loggedFields = ({ name, channelId }: WebhookState) => ({ name, channelId })

  app.get('/communities/:id/webhooks', (c) => {
    // Needs the right in the community as a whole, while the list for one channel below goes by
    // the rights in that channel.
    const { community } = requireCommunity(platform.world, param(c, 'id'), me(c).user.id, 'MANAGE_WEBHOOKS')
    return c.json(
      all()
        .filter((webhook) => webhook.communityId === community.id)
        .map(view),
    )
  })

  app.get('/channels/:id/webhooks', (c) => {
    const { channel } = requireTarget(param(c, 'id'), me(c).user.id)
    return c.json(
      all()
        .filter((webhook) => webhook.channelId === channel.id)
        .map(view),
    )
  })

  app.post('/channels/:id/webhooks', async (c) => {
    const { id: userId } = me(c).user
    const channelId = param(c, 'id')
    // The body is awaited before the limits are counted. From there to `addWebhook` nothing waits,
    // so two requests at once cannot both take the last place.
    const given = await body(c, CreateWebhookRequest)
    const community = requireRoom(channelId, userId)
    const ofCommunity = all().filter((webhook) => webhook.communityId === community.id)
    if (ofCommunity.length >= WEBHOOK_LIMITS.perCommunity) throw limitReached(WEBHOOK_LIMITS.perCommunity)
    const webhook = addWebhook(platform.world, community.id, {
      channelId,
      name: given.name,
      avatarUrl: given.avatarAttachmentId ? avatarOf(given.avatarAttachmentId, userId) : null,
      creatorId: userId,
      token: newSecret(),
    })
    webhooksChanged(platform, community.id)
    platform.log(community, userId, 'WEBHOOK_CREATE', webhook.id, { after: loggedFields(webhook) })
    return c.json(viewWithAddress(webhook))
  })

  app.patch('/webhooks/:id', async (c) => {
    const { id: userId } = me(c).user
    const { webhook, community } = requireIncoming(param(c, 'id'), userId)
    const given = await body(c, WebhookPatch)
    const before = loggedFields(webhook)
    // Naming the present channel is not a move. Without this test a webhook in a full channel
    // would be refused for its own place, as `requireRoom` counts it too.
    if (given.channelId && given.channelId !== webhook.channelId) {
      // Both sides are the same object from `world.communities` when the community is the same, so
      // a webhook can move only within its community, even if the person has the right elsewhere.
      if (requireRoom(given.channelId, userId) !== community) throw unknown('CHANNEL')
    }
    const { avatarAttachmentId } = given
    // Undefined keeps the avatar, null removes it, and an id replaces it. `avatarOf` may refuse,
    // so it runs before anything on the webhook is changed.
    if (avatarAttachmentId !== undefined) {
      webhook.avatarUrl = avatarAttachmentId && avatarOf(avatarAttachmentId, userId)
    }
    webhook.channelId = given.channelId ?? webhook.channelId
    webhook.name = given.name ?? webhook.name
    webhooksChanged(platform, community.id)
    platform.log(community, userId, 'WEBHOOK_UPDATE', webhook.id, { before, after: loggedFields(webhook) })
    return c.json(view(webhook))
  })

  app.post('/webhooks/:id/token/regenerate', (c) => {
    const { id: userId } = me(c).user
    const { webhook, community } = requireIncoming(param(c, 'id'), userId)
    // The old address stops working at once, since writing compares against this field.
    webhook.token = newSecret()
    platform.log(community, userId, 'WEBHOOK_UPDATE', webhook.id, { before: loggedFields(webhook), after: {} })
    return c.json(viewWithAddress(webhook))
  })

  app.delete('/webhooks/:id', (c) => {
    const { id: userId } = me(c).user
    const { webhook, community } = requireWebhook(param(c, 'id'), userId)
    platform.world.webhooks.delete(webhook.id)
    webhooksChanged(platform, community.id)
    // The entry is gone from the map, but the object is still held here and can be logged.
    platform.log(community, userId, 'WEBHOOK_DELETE', webhook.id, { before: loggedFields(webhook) })
    return c.body(null, 204)
  })

  // ── Writing ─────────────────────────────────────────────────────────────────────────────────────────────────────

  /** When something was sent lately, by webhook and by channel. */
  const sent = new Map<Snowflake, number[]>()

  // Allows `max` sendings within any `windowMs`. With 5 per 2000 ms and sendings at 1000, 1100,
  // 1200, 1300 and 1400, one at 2500 is refused for (1000 + 2000 - 2500) / 1000 = 0.5 seconds; at
  // 3000 the first has dropped out and it passes. Times are appended in order, so `recent[0]` is
  // the oldest. Refused attempts are not recorded and do not lengthen the wait.
  function slowDown(sender: Snowflake, max: number, windowMs: number) {
    const now = platform.now()
    const recent = (sent.get(sender) ?? []).filter((at) => at > now - windowMs)
    if (recent.length >= max) throw tooFast((recent[0]! + windowMs - now) / 1000)
    sent.set(sender, [...recent, now])
  }

  // Nobody is signed in here: the address itself is the permission.
  app.post('/webhooks/:id/:token', async (c) => {
    const webhook = platform.world.webhooks.get(param(c, 'id'))
    // A wrong token gets the same answer as an unknown id, and a webhook without a token cannot be
    // written through at all.
    if (!webhook?.token || webhook.token !== param(c, 'token')) throw unknown('WEBHOOK')
    const { wait } = query(c, ExecuteWebhookQuery)
    const {
      username: name = webhook.name,
      avatarUrl: avatar = webhook.avatarUrl,
      ...post
    } = await body(c, ExecuteWebhookRequest)
    slowDown(webhook.id, WEBHOOK_LIMITS.executePer2s, 2000)
    // Shared by all webhooks that write to the channel, so adding more of them does not raise what
    // the channel receives.
    slowDown(webhook.channelId, WEBHOOK_LIMITS.executePerChannelPerMinute, 60_000)
    // Name and avatar given with the message hold for that message only; the webhook keeps its
    // own.
    const sender = { id: webhook.id, name, avatar }
    const message = postMessage(platform, webhook.channelId, null, { ...post, webhook: sender })
    // The query value is text, so only the word `true` brings the message back; otherwise the
    // answer is an empty 204.
    return wait === 'true' ? c.json(messageView(platform.world, message, '')) : c.body(null, 204)
  })
}
