/** The signed-in person's own record: profile, settings, rail, push devices, and what they may know of others. */

import {
  profilePatchSchema,
  railFolderPatchSchema,
  railLayoutSchema,
  userSettingsPatchSchema,
} from '@kelva/contract/accountRequests'
import { normalizeRailLayout } from '@kelva/contract/railLayout'
import { CommunityPrivacyPatch } from '@kelva/contract/socialRequests'
import { mergeSettingsPatch } from '@kelva/contract/userSettings'
import { z } from 'zod'
import { body, type Family, me, param } from '../http'
import { unknown } from '../refusals'
import { requireCommunity } from '../rights'
import type { Account } from '../state'
import { communitySummary, ownUserView, railOf } from '../views'
import { readyAttachment } from './attachments'

export const account: Family = (app, platform) => {
  // Custom statuses end by the platform's clock and not by a request. One without an expiry is
  // skipped and stays; one whose time is exactly now is already removed. Both events follow, as
  // they do when the person edits the profile.
  platform.watchClock(() => {
    for (const own of platform.world.accounts.values()) {
      const { expiresAt } = own.customStatus ?? {}
      if (!expiresAt || Date.parse(expiresAt) > platform.now()) continue
      own.customStatus = null
      platform.userChanged(own)
      platform.presenceChanged(own.user.id)
    }
  })

  app.get('/users/@me', (c) => c.json(ownUserView(me(c))))

  app.patch('/users/@me', async (c) => {
    const own = me(c)
    // The fields named here need work of their own; what remains in fields is copied onto the user
    // record as it is, so a new field in the schema lands there too unless it is named here.
    const { status, customStatus, avatarAttachmentId, bannerAttachmentId, ...fields } = await body(
      c,
      profilePatchSchema,
    )
    // Fields that were left out must not overwrite stored values, so undefined is filtered. A null
    // is kept and clears the field.
    Object.assign(own.user, Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)))
    // A null passes straight through and removes the picture; an id is exchanged for the URL of
    // the person's attachment.
    const picture = (attachmentId: string | null) =>
      attachmentId && readyAttachment(platform, attachmentId, own.user.id).url
    if (avatarAttachmentId !== undefined) own.user.avatarUrl = picture(avatarAttachmentId)
    // A generated banner replaces an uploaded one.
    if (fields.bannerArt) own.user.bannerUrl = null
    // Runs after the generated banner has cleared the URL, so a request that brings both ends with
    // the uploaded picture.
    if (bannerAttachmentId !== undefined) own.user.bannerUrl = picture(bannerAttachmentId)
    // The locale lives in two records: the copy above has set it on the user, and this keeps the
    // settings in step.
    if (fields.locale) own.settings.locale = fields.locale
    if (status) own.status = status
    // Undefined leaves the status alone and null removes it. A new one starts from empty defaults,
    // so omitting expiresAt means that it does not expire, even if the previous one did.
    if (customStatus !== undefined) {
      own.customStatus = customStatus && { emoji: null, expiresAt: null, ...customStatus }
    }
    platform.userChanged(own)
    platform.presenceChanged(own.user.id)
    return c.json(ownUserView(own))
  })

  // ── Settings and rail ───────────────────────────────────────────────────────────────────────────────────────────

  app.get('/users/@me/settings', (c) => c.json(me(c).settings))

  app.patch('/users/@me/settings', async (c) => {
    const own = me(c)
    own.settings = mergeSettingsPatch(own.settings, await body(c, userSettingsPatchSchema))
    platform.settingsChanged(own)
    platform.presenceChanged(own.user.id)
    return c.json(own.settings)
  })

  // Sends the new layout to the person's own connections and returns the same for the response.
  // Callers must change the settings first.
  const railChanged = (own: Account) => {
    platform.toUser(own.user.id, 'RAIL_LAYOUT_UPDATE', railOf(own))
    return railOf(own)
  }

  app.put('/users/@me/rail', async (c) => {
    const own = me(c)
    const layout = await body(c, railLayoutSchema)
    // The layout is normalized against the communities the person is in now, since the client's
    // list may be out of date.
    const known = platform.world.communitiesOf(own.user.id).map((community) => community.id)
    const { order, folders } = normalizeRailLayout(layout, known)
    Object.assign(own.settings, { communityOrder: order, communityFolders: folders })
    return c.json(railChanged(own))
  })

  app.patch('/users/@me/rail/folders/:id', async (c) => {
    const own = me(c)
    const patch = await body(c, railFolderPatchSchema)
    const folder = own.settings.communityFolders.find((one) => one.id === param(c, 'id'))
    if (!folder) throw unknown('FOLDER')
    Object.assign(folder, patch)
    return c.json(railChanged(own))
  })

  app.delete('/users/@me/rail/folders/:id', (c) => {
    const own = me(c)
    const { settings } = own
    // Checked before filtering, so that an unknown folder is refused and no event goes out. Only
    // the folder list changes; communityOrder stays as it was.
    if (!settings.communityFolders.some((one) => one.id === param(c, 'id'))) throw unknown('FOLDER')
    settings.communityFolders = settings.communityFolders.filter((one) => one.id !== param(c, 'id'))
    return c.json(railChanged(own))
  })

  app.get('/users/@me/communities', (c) => {
    const communities = platform.world.communitiesOf(me(c).user.id)
    return c.json(communities.map((community) => communitySummary(platform.world, community, platform.isOnline)))
  })

  // A null in the override means that the person's general setting applies. With dmFrom at
  // 'friends', the default for allowDms is false and locked.dms is true; friend requests are never
  // locked.
  const privacyView = (own: Account, communityId: string) => {
    const { dmFrom, friendRequestsFrom } = own.settings.privacy
    const override = own.communityPrivacy.get(communityId) ?? { allowDms: null, allowFriendRequests: null }
    return {
      ...override,
      defaults: { allowDms: dmFrom !== 'friends', allowFriendRequests: friendRequestsFrom !== 'friends-of-friends' },
      locked: { dms: dmFrom === 'friends', friendRequests: false },
    }
  }
  app.get('/users/@me/community-privacy/:id', (c) => {
    const { community } = requireCommunity(platform.world, param(c, 'id'), me(c).user.id)
    return c.json(privacyView(me(c), community.id))
  })
  app.put('/users/@me/community-privacy/:id', async (c) => {
    const own = me(c)
    const { community } = requireCommunity(platform.world, param(c, 'id'), own.user.id)
    const patch = await body(c, CommunityPrivacyPatch)
    // Starts from the stored answers, so a patch may name just one. With allowFriendRequests
    // stored as false, a patch of allowDms true saves both: true and false.
    const { allowDms, allowFriendRequests } = { ...privacyView(own, community.id), ...patch }
    own.communityPrivacy.set(community.id, { allowDms, allowFriendRequests })
    return c.json(privacyView(own, community.id))
  })

  // ── Push devices ──────────────────────────────────────────────────────────────────────────────────────────────

  const deviceView = (own: Account, signInId: string | undefined) =>
    own.pushDevices.map(({ signInId: owner, endpoint: _, ...entry }) => ({ ...entry, current: owner === signInId }))

  // The view leaves out the device's address and marks as current the entries registered by the
  // sign-in that asks.
  app.get('/users/@me/push-subscriptions', (c) => c.json(deviceView(me(c), c.get('signIn')?.id)))

  const token = z.object({ token: z.string().min(32).max(1024), sandbox: z.boolean().optional() })
  const endpoint = z.object({
    endpoint: z.url().max(2048),
    keys: z.object({ p256dh: z.string(), auth: z.string() }),
    expirationTime: z.number().nullish(),
  })
  // Three kinds of registration share one handler. A browser sends an endpoint and the other two
  // send a token; either one becomes the stored address.
  for (const [path, schema] of [
    ['/users/@me/push-subscriptions', endpoint],
    ['/users/@me/push-subscriptions/apns', token],
    ['/users/@me/push-subscriptions/fcm', token],
  ] as const) {
    app.post(path, async (c) => {
      const own = me(c)
      const given = await body<{ endpoint?: string; token?: string }>(c, schema)
      const address = given.endpoint ?? given.token ?? ''
      const signIn = c.get('signIn')
      // Registering the same address again replaces the old entry, which gets a new id and the
      // current sign-in. Without this the device would be listed twice.
      own.pushDevices = own.pushDevices.filter((entry) => entry.endpoint !== address)
      own.pushDevices.push({
        id: platform.world.newId(),
        endpoint: address,
        deviceName: signIn?.deviceName ?? '',
        lastUsedAt: platform.world.iso(),
        signInId: signIn?.id ?? '',
      })
      // The new entry was pushed last, so the last one in the view is the one just registered.
      return c.json(deviceView(own, signIn?.id).at(-1))
    })
  }
  app.delete('/users/@me/push-subscriptions/:id', (c) => {
    const own = me(c)
    // An id that is not in the list changes nothing and still gets 204, so deleting twice does no
    // harm.
    own.pushDevices = own.pushDevices.filter((entry) => entry.id !== param(c, 'id'))
    return c.body(null, 204)
  })
  app.post('/users/@me/push-subscriptions/:id/test', (c) => {
    if (!me(c).pushDevices.some((entry) => entry.id === param(c, 'id'))) throw unknown('USER')
    return c.body(null, 204)
  })
}
