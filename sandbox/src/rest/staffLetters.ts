/** What the staff write to people: announcements, and the templates of e-mails. */

import type { LocaleCode } from '@kelva/contract/records'
import type { Announcement, EmailPreview, EmailTemplates } from '@kelva/contract/staff/announcements'
import type { StaffPage } from '@kelva/contract/staff/governance'
import { AnnouncementsQuery, AudienceQuery, announcementSchema, EmailLocale } from '@kelva/contract/staff/requests'
import { body, type Family, newestPage, param, query } from '../http'
import { Refusal } from '../refusals'
import { announce, announcementView, audienceOf } from '../staff/announcements'
import { emailTemplates, renderEmail } from '../staff/emails'

export const staffLetters: Family = (app, platform) => {
  app.get('/staff/announcements', (c) => {
    platform.staff.enter(c, 'announcements.send')
    const announcements = platform.world.staff.announcements.values()
    // Paging comes first and the view is passed as a callback, which needs platform and so is
    // wrapped in a closure.
    const page = newestPage(announcements, query(c, AnnouncementsQuery), (one) => announcementView(platform, one))
    return c.json(page satisfies StaffPage<Announcement>)
  })

  app.get('/staff/announcements/audience', (c) => {
    platform.staff.enter(c, 'announcements.send')
    // Answers with the number of people alone, so who they are doesn't leave the server. It lets
    // the sender see the reach of a segment before sending.
    return c.json({ audience: audienceOf(platform, query(c, AudienceQuery).segment).length })
  })

  app.post('/staff/announcements', async (c) => {
    const author = platform.staff.change(c, 'announcements.send')
    // The reason is split off so that it isn't part of the content that goes out; announce
    // receives it separately.
    const { reason, ...content } = await body(c, announcementSchema)
    return c.json(announce(platform, author, content, reason))
  })

  // Shared by the preview and the test, so both refuse an unknown template in the same way.
  const rendered = (name: string, locale: LocaleCode): EmailPreview => {
    const email = renderEmail(name, locale, platform.siteAddress)
    if (!email) throw new Refusal(404, 'NOT_FOUND', 'Böyle bir şablon yok.')
    return email
  }

  app.get('/staff/emails', (c) => {
    const { email } = platform.staff.enter(c, 'settings.view')
    // testAddress is the viewer's own address, the same one the test route sends to.
    return c.json({ templates: [...emailTemplates], testAddress: email } satisfies EmailTemplates)
  })

  app.get('/staff/emails/:name/preview', (c) => {
    platform.staff.enter(c, 'settings.view')
    return c.json(rendered(param(c, 'name'), query(c, EmailLocale).locale))
  })

  app.post('/staff/emails/:name/test', async (c) => {
    const account = platform.staff.enter(c, 'settings.view')
    const { locale } = await body(c, EmailLocale)
    const name = param(c, 'name')
    // Rendering comes before posting and logging, so an unknown template leaves neither a mail nor
    // a log entry. Only the subject is used from the result.
    const { subject } = rendered(name, locale)
    // The recipient is taken from the signed-in account and never from the request, so a test
    // can't be sent to somebody else.
    platform.postMail({ to: account.email, kind: 'template-test', token: '', link: '', subject })
    platform.staff.log(account, 'EMAIL_TEST', null, { template: name, locale })
    return c.json({ to: account.email })
  })
}
