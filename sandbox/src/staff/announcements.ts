/** Announcements of the platform: whom each one is for, and how it reaches them as a notification in their own language. */

import { DAY_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { AnnouncementContent } from '@kelva/contract/staff/announcements'
import type { AnnouncementSegment } from '@kelva/contract/staff/choices'
import type { Platform } from '../platform'
import type { Account } from '../state'
import type { AnnouncementState } from './state'
import { userStateOf } from './userState'

/** How many people are notified at every tick of the platform's clock. */
const BATCH = 12

/**
 * Decides who belongs to a segment. The Record type makes a segment without a rule a compile
 * error. The Turkish rule takes each locale other than 'en', so the two locale segments split the
 * audience with no gap and no overlap.
 */
const belongs: Record<AnnouncementSegment, (account: Account, platform: Platform) => boolean> = {
  all: () => true,
  'locale-tr': ({ settings }) => settings.locale !== 'en',
  'locale-en': ({ settings }) => settings.locale === 'en',
  'active-7': (account, platform) => wasThere(platform, account, 7),
  'active-30': (account, platform) => wasThere(platform, account, 30),
  // Reads the live communities only, so an owner whose single community is suspended is not
  // counted here.
  owners: ({ user }, { world }) => [...world.communities.values()].some(({ ownerId }) => ownerId === user.id),
  staff: ({ user }) => Boolean(user.staffRole),
}

/**
 * Someone with no recorded activity does not count as active. The comparison is strict: with 7
 * days, a last visit exactly 7 × DAY_MS ago is already too old.
 */
function wasThere(platform: Platform, { user }: Account, days: number): boolean {
  const last = platform.staff.lastActiveAt(user.id)
  return last !== null && Date.parse(last) > platform.now() - days * DAY_MS
}

/**
 * Bots and accounts that are not active are dropped before the segment's own rule is asked. It
 * runs twice for an announcement: once for the size shown at creation, and again when delivery
 * starts, which fixes the real recipients.
 */
export const audienceOf = (platform: Platform, segment: AnnouncementSegment): Snowflake[] =>
  [...platform.world.accounts.values()]
    .filter((account) => !account.user.bot && userStateOf(account, platform.now()) === 'active')
    .filter((account) => belongs[segment](account, platform))
    .map(({ user }) => user.id)

/** Sends to the team at once, and to everybody else once a second person has agreed. */
export function announce(platform: Platform, author: Account, content: AnnouncementContent, reason: string) {
  const { world, staff } = platform
  const announcement: AnnouncementState = {
    ...content,
    id: world.newId(),
    audience: audienceOf(platform, content.segment).length,
    delivered: 0,
    status: 'QUEUED',
    createdBy: author.user.id,
    createdAt: world.iso(),
    sentAt: null,
    waiting: [],
  }
  world.staff.announcements.set(announcement.id, announcement)
  const target = { type: 'ANNOUNCEMENT', id: announcement.id, label: content.title.tr } as const
  // Sending means no more than queuing and logging. The notifications themselves go out from
  // deliverAnnouncements on later calls.
  const send = () => {
    announcement.status = 'QUEUED'
    staff.log(author, 'ANNOUNCEMENT_SEND', target, { reason, segment: content.segment })
  }
  if (content.segment === 'staff') {
    send()
    return announcementView(platform, announcement)
  }
  // PENDING matches neither branch of deliverAnnouncements, so nothing goes out until the send
  // callback sets QUEUED.
  announcement.status = 'PENDING'
  return staff.hold(author, {
    action: 'ANNOUNCEMENT_SEND',
    target,
    payload: { segment: content.segment },
    reason,
    carryOut: send,
    dropped: () => {
      announcement.status = 'CANCELLED'
    },
  })
}

/**
 * Leaves the list of waiting recipients out of the view and replaces the author's id with the
 * person.
 */
export function announcementView(platform: Platform, { waiting: _, createdBy, ...plain }: AnnouncementState) {
  return { ...plain, createdBy: platform.staff.person(createdBy)! }
}

/** Takes every announcement that is on its way a step further. */
export function deliverAnnouncements(platform: Platform) {
  for (const announcement of platform.world.staff.announcements.values()) {
    if (announcement.status === 'QUEUED') {
      // This step only fixes the recipients, and sending begins with the next call. The audience
      // is counted afresh because people may have joined or left since the announcement was
      // written.
      const waiting = audienceOf(platform, announcement.segment)
      Object.assign(announcement, {
        status: 'SENDING',
        sentAt: platform.world.iso(),
        audience: waiting.length,
        waiting,
      })
    } else if (announcement.status === 'SENDING') {
      // splice also removes the batch from the list, so nobody is notified twice. With 30
      // recipients, the first call fills the list, the next three send 12, 12 and 6, and the last
      // of them sets SENT. An empty audience reaches SENT on its second call with nothing
      // delivered.
      for (const userId of announcement.waiting.splice(0, BATCH)) {
        notify(platform, userId, announcement)
        announcement.delivered += 1
      }
      if (announcement.waiting.length === 0) announcement.status = 'SENT'
    }
  }
}

function notify(platform: Platform, userId: Snowflake, { title, body, url }: AnnouncementState) {
  // Turkish is the fallback for any locale but 'en', as in the segments, and also for an account
  // that no longer exists.
  const language = platform.world.accounts.get(userId)?.settings.locale === 'en' ? 'en' : 'tr'
  const extra = { title: title[language], body: body[language], ...(url && { url }) }
  platform.notify(userId, { type: 'SYSTEM', tab: 'system', extra })
}
