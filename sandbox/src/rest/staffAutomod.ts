/** The platform's own list of blocked words, and how much it has blocked. It is saved like every other setting. */
import { DAY_MS } from '@kelva/contract/durations'
import type { GlobalAutomodAnswer } from '@kelva/contract/staff/settings'
import { dayOf } from '../economy/calendar'
import type { Family } from '../http'
import { settingView } from '../staff/settings'

export const staffAutomod: Family = (app, platform) => {
  app.get('/staff/automod', (c) => {
    platform.staff.enter(c, 'automod.manage')
    const { blockedOn } = platform.world.staff
    const on = (at: number) => blockedOn.get(dayOf(at)) ?? 0
    return c.json({
      setting: settingView(platform, 'globalAutomod') as GlobalAutomodAnswer['setting'],
      blocked: { today: on(platform.now()), yesterday: on(platform.now() - DAY_MS) },
    } satisfies GlobalAutomodAnswer)
  })
}
