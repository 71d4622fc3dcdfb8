/** The common parts of all sections of the staff console: codes, requests to a second person, and the settings. */

import type { ApprovalRequest, StaffPage } from '@kelva/contract/staff/governance'
import { ApprovalsQuery, DecisionRequest, SudoRequest } from '@kelva/contract/staff/requests'
import type { StaffPermission } from '@kelva/contract/staff/roles'
import { SettingRegistry } from '@kelva/contract/staff/settingRegistry'
import type { SettingKey, SettingValues, StaffSettingsAnswer } from '@kelva/contract/staff/settings'
import { z } from 'zod'
import { body, type Family, newestPage, param, query } from '../http'
import { Refusal } from '../refusals'
import { isSettingKey, MAIL_FROM, saveSetting, settingView } from '../staff/settings'
import { requireSecondStep } from './auth'

/**
 * Serves the requests that the sections of the staff console share: confirming a sign-in with a
 * code, deciding on approvals, and reading or saving settings. The handlers get the acting account
 * from platform.staff and hand the decision or the value on to it or to the settings module.
 * Approvals and stored settings live in platform.world.staff.
 */
export const staff: Family = (app, platform) => {
  app.post('/staff/sudo', async (c) => {
    const account = platform.staff.enter(c, null)
    const { code } = await body(c, SudoRequest)
    // Must come before confirm, which marks this sign-in only after the code has been checked.
    requireSecondStep(platform, account, code)
    platform.staff.confirm(c.get('signIn')!.id)
    platform.staff.log(account, 'STAFF_SUDO')
    return c.json({ id: account.user.id, role: account.user.staffRole })
  })

  app.get('/staff/approvals', (c) => {
    const viewer = platform.staff.enter(c, null)
    const { view, ...place } = query(c, ApprovalsQuery)
    // Splits approvals in two: the pending view holds those with status PENDING, and the other
    // view holds every other status.
    const approvals = [...platform.world.staff.approvals.values()].filter(
      ({ status }) => (status === 'PENDING') === (view === 'pending'),
    )
    const page = newestPage(approvals, place, (approval) => platform.staff.approvalView(approval, viewer))
    return c.json(page satisfies StaffPage<ApprovalRequest>)
  })

  // The three verdicts differ only in the word passed to decide, so one handler is registered
  // under three paths.
  for (const verdict of ['approve', 'reject', 'cancel'] as const) {
    app.post(`/staff/approvals/:id/${verdict}`, async (c) => {
      const actor = platform.staff.change(c, null)
      const { note } = await body(c, DecisionRequest)
      // An empty note is passed on as null, so "no note" has one form.
      platform.staff.decide(param(c, 'id'), actor, verdict, note || null)
      return c.body(null, 204)
    })
  }

  app.get('/staff/settings', (c) => {
    platform.staff.enter(c, 'settings.view')
    return c.json({
      settings: [...platform.world.staff.stored.keys()].map((key) => settingView(platform, key)),
      feedbackEnvDisabled: false,
      mailFrom: MAIL_FROM,
      sponsoredQuestsSiteReady: platform.sponsoredQuestsSiteReady,
    } satisfies StaffSettingsAnswer)
  })

  app.put('/staff/settings/:key', async (c) => {
    const key = param(c, 'key')
    // Comes first because both the permission and the schema below are looked up by this key.
    if (!isSettingKey(key)) throw new Refusal(404, 'NOT_FOUND', 'Böyle bir ayar yok.')
    // A key with its own section needs that section's permission: "economy" asks for
    // economy.manage, a key without an entry for settings.manage. EDITED_BY is declared further
    // down, which works because it is read only when a request comes in.
    const actor = platform.staff.change(c, EDITED_BY[key] ?? 'settings.manage')
    const { value } = await body(c, z.object({ value: SettingRegistry[key] as z.ZodType<SettingValues[SettingKey]> }))
    return c.json(saveSetting(platform, actor, key, value))
  })
}

/** Settings that have a section of their own, and so its permission. */
const EDITED_BY: Partial<Record<SettingKey, StaffPermission>> = {
  globalAutomod: 'automod.manage',
  discoveryShowcase: 'communities.moderate',
  economy: 'economy.manage',
  arena: 'arena.manage',
}
