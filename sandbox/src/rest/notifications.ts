/** The notification centre, and how loud each community and channel may be. */

import type { NotificationSetting } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { NOTIFICATION_TABS } from '@kelva/contract/tables'
import { z } from 'zod'
import { body, type Family, id, me, pageLimit, param, query } from '../http'
import { unknown } from '../refusals'
import { notificationCounts } from '../views'

/**
 * Built from the shared tab list, so listing and marking as read accept the same names. Both add
 * 'all' as the default, which skips the tab comparison.
 */
const tab = z.enum(NOTIFICATION_TABS)

export const notifications: Family = (app, platform) => {
  app.get('/users/@me/notifications', (c) => {
    const own = me(c)
    const asked = query(c, z.object({ tab: tab.default('all'), before: id.optional(), limit: pageLimit(20) }))
    // The filters already build a new array, so turning it round leaves the stored order alone.
    // `before` is exclusive: only smaller ids stay.
    const list = own.notifications
      .filter((notification) => asked.tab === 'all' || notification.tab === asked.tab)
      .filter((notification) => !asked.before || compareIdStrings(notification.id, asked.before) < 0)
      .toReversed()
    const page = list.slice(0, asked.limit)
    // With 45 matches and a limit of 20, the first answer names the 20th id as `next`. Sent back
    // as `before`, it leaves 25, then 5; that last page holds the whole list, so `next` is null.
    const next = list.length > page.length ? page.at(-1)?.id : null
    return c.json({ notifications: page, next, unread: notificationCounts(own) })
  })

  app.post('/users/@me/notifications/read-all', async (c) => {
    const own = me(c)
    const asked = await body(c, z.object({ tab: tab.default('all'), upToId: id.nullish() }))
    for (const notification of own.notifications) {
      const hit = asked.tab === 'all' || notification.tab === asked.tab
      // Unlike `before`, `upToId` is inclusive: the notification it names is marked too. Without
      // it, or with null, the whole tab is marked.
      if (hit && (!asked.upToId || compareIdStrings(notification.id, asked.upToId) <= 0)) {
        notification.readAt ??= platform.world.iso()
      }
    }
    return c.json(platform.notificationsRead(own, asked))
  })

  app.post('/users/@me/notifications/:id/read', (c) => {
    const own = me(c)
    const notification = own.notifications.find((one) => one.id === param(c, 'id'))
    if (!notification) throw unknown('NOTIFICATION')
    // `??=` keeps the time of the first reading, so a repeated request does not move it.
    notification.readAt ??= platform.world.iso()
    return c.json(platform.notificationsRead(own, { ids: [notification.id] }))
  })

  app.delete('/users/@me/notifications/:id', (c) => {
    const own = me(c)
    own.notifications = own.notifications.filter((one) => one.id !== param(c, 'id'))
    // Counted after the removal, so the event and the answer carry the same new numbers.
    const unread = notificationCounts(own)
    platform.toUser(own.user.id, 'NOTIFICATION_DELETE', { id: param(c, 'id'), unread })
    return c.json({ unread })
  })

  const settingPatch = z.object({
    scope: z.enum(['GLOBAL', 'COMMUNITY', 'CHANNEL']),
    level: z.enum(['INHERIT', 'ALL', 'MENTIONS', 'NONE']).optional(),
    muted: z.boolean().optional(),
    muteMinutes: z.number().int().positive().nullish(),
    muteUntil: z.iso.datetime({ offset: true }).nullish(),
    suppressEveryone: z.boolean().optional(),
    suppressRoles: z.boolean().optional(),
    mobilePush: z.boolean().optional(),
  })
  app.put('/users/@me/notification-settings/:targetId', async (c) => {
    const own = me(c)
    const targetId = param(c, 'targetId')
    // `muteMinutes` is no field of a setting and `muted` has to be applied last, so neither may be
    // part of the spread below.
    const { muteMinutes, muted, ...patch } = await body(c, settingPatch)
    const { world } = platform
    const current: NotificationSetting = own.notificationSettings.get(targetId) ?? {
      targetId,
      scope: patch.scope,
      communityId: world.communities.has(targetId) ? targetId : (world.channels.get(targetId)?.communityId ?? null),
      level: 'INHERIT',
      muted: false,
      muteUntil: null,
      suppressEveryone: false,
      suppressRoles: false,
      mobilePush: true,
    }
    // Fields left out of the request keep their stored value. `muteUntil` is merged by hand
    // because a null in the patch would otherwise wipe the stored end.
    const setting = { ...current, ...patch, muteUntil: patch.muteUntil ?? current.muteUntil }
    if (patch.muteUntil) setting.muted = true
    // Missing and null differ here: missing leaves the mute alone, null mutes without an end, and
    // 30 mutes until 30 * 60,000 = 1,800,000 ms from now.
    if (muteMinutes !== undefined) {
      setting.muted = true
      setting.muteUntil = muteMinutes ? world.iso(platform.now() + muteMinutes * 60_000) : null
    }
    // Runs last so that an explicit `muted` wins: `muteMinutes` 30 together with `muted` false
    // ends unmuted, with no end time left behind.
    if (muted !== undefined) {
      setting.muted = muted
      if (!muted) setting.muteUntil = null
    }
    own.notificationSettings.set(targetId, setting)
    platform.toUser(own.user.id, 'NOTIFICATION_SETTINGS_UPDATE', { targetId, setting })
    return c.json(setting)
  })

  app.delete('/users/@me/notification-settings/:targetId', (c) => {
    const own = me(c)
    const targetId = param(c, 'targetId')
    own.notificationSettings.delete(targetId)
    // A null setting tells clients that the entry is gone; the next change to this target starts
    // again from the defaults above.
    platform.toUser(own.user.id, 'NOTIFICATION_SETTINGS_UPDATE', { targetId, setting: null })
    return c.body(null, 204)
  })
}
