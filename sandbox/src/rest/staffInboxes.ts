/** What people write to the platform: feedback, the contact form, and whether the help centre's articles help. */
import { DAY_MS } from '@kelva/contract/durations'
import type { ContactMessage, FeedbackItem, HelpVoteTally } from '@kelva/contract/staff/inboxes'
import {
  ContactQuery,
  ContactStatusRequest,
  FeedbackQuery,
  FeedbackStatusRequest,
  RangeQuery,
} from '@kelva/contract/staff/requests'
import { body, type Family, newestPage, param, query } from '../http'
import { Refusal } from '../refusals'
import type { ContactState, FeedbackState } from '../staff/state'
import { attachmentView } from '../views'

const unknownItem = () => new Refusal(404, 'NOT_FOUND', 'Bulunamadı.')

/**
 * Both inboxes work alike: a list filtered by status and then paged, and a PATCH that sets the
 * status. Reading needs feedback.view, changing needs feedback.manage.
 */
export const staffInboxes: Family = (app, platform) => {
  const { staff } = platform

  const feedbackView = ({ userId, attachmentId, ...fields }: FeedbackState): FeedbackItem => {
    // The id may point to an attachment that is no longer in the map; the view then shows null,
    // just as for feedback sent without one.
    const attachment = attachmentId ? platform.world.attachments.get(attachmentId) : undefined
    return {
      ...fields,
      user: staff.person(userId),
      attachment: attachment ? attachmentView(attachment) : null,
    }
  }
  // handledBy is stored as an id and shown as a person, so it must come after the spread to
  // replace the raw value.
  const contactView = (message: ContactState): ContactMessage => ({
    ...message,
    handledBy: staff.person(message.handledBy),
  })

  app.get('/staff/feedback', (c) => {
    staff.enter(c, 'feedback.view')
    const { status, ...page } = query(c, FeedbackQuery)
    // Without a status each item is kept. The filter runs before paging, so a page isn't left
    // short by items dropped later.
    const items = [...platform.world.staff.feedback.values()].filter((item) => !status || item.status === status)
    return c.json(newestPage(items, page, feedbackView))
  })

  app.patch('/staff/feedback/:id', async (c) => {
    const actor = staff.enter(c, 'feedback.manage')
    const { status } = await body(c, FeedbackStatusRequest)
    const item = platform.world.staff.feedback.get(param(c, 'id'))
    if (!item) throw unknownItem()
    const target = { type: 'FEEDBACK', id: item.id, label: item.kind } as const
    // Must run before the assignment below, since item.status is still the old value here. Saving
    // the same status again leaves no log entry.
    if (status !== item.status) staff.log(actor, 'FEEDBACK_UPDATE', target, { old: item.status, new: status })
    item.status = status
    return c.json(feedbackView(item))
  })

  app.get('/staff/contact', (c) => {
    staff.enter(c, 'feedback.view')
    const { status, ...page } = query(c, ContactQuery)
    const messages = [...platform.world.staff.contact.values()].filter((one) => !status || one.status === status)
    return c.json(newestPage(messages, page, contactView))
  })

  app.patch('/staff/contact/:id', async (c) => {
    const actor = staff.enter(c, 'feedback.manage')
    const { status } = await body(c, ContactStatusRequest)
    const message = platform.world.staff.contact.get(param(c, 'id'))
    if (!message) throw unknownItem()
    const target = { type: 'CONTACT', id: message.id, label: message.name } as const
    if (status !== message.status) staff.log(actor, 'CONTACT_UPDATE', target, { old: message.status, new: status })
    // handledBy is set even if the status stays the same, so the last one to save stands as the
    // handler.
    Object.assign(message, { status, handledBy: actor.user.id })
    return c.body(null, 204)
  })

  app.get('/staff/help-votes', (c) => {
    staff.enter(c, 'feedback.view')
    const since = platform.now() - query(c, RangeQuery).days * DAY_MS
    const tallies = new Map<string, HelpVoteTally>()
    for (const { day, article, lang, yes, no } of platform.world.staff.helpVotes) {
      // A row has one instant for its whole day, so its votes count in full or not at all.
      if (Date.parse(day) < since) continue
      // Language is part of the key, so one article read in two languages gets two tallies. Rows
      // of 3 yes, 1 no and 2 yes, 0 no under the same key add up to 5 yes, 1 no.
      const key = `${lang} ${article}`
      const sum = tallies.get(key) ?? { article, lang, yes: 0, no: 0 }
      tallies.set(key, { ...sum, yes: sum.yes + yes, no: sum.no + no })
    }
    // An article without rows in the range is absent rather than listed with zeros.
    return c.json({ items: [...tallies.values()] })
  })
}
