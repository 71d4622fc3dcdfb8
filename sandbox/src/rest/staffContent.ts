/** The staff look into what people have written and shown. Every look is written down. */

import type { Snowflake } from '@kelva/contract/records'
import {
  CONTEXT_WINDOW,
  type ContentAccessGrant,
  type ContentContext,
  type ContentMessage,
  GRANT_WINDOW,
  type PrivateConversation,
} from '@kelva/contract/staff/content'
import {
  CommunityClearRequest,
  ContentSearchQuery,
  ConversationsQuery,
  GrantCloseRequest,
  GrantNoticeRequest,
  GrantRequest,
  GrantsQuery,
  ProfileClearRequest,
  RemovalRequest,
} from '@kelva/contract/staff/contentRequests'
import type { StaffPage } from '@kelva/contract/staff/governance'
import { body, type Family, newestPage, param, query } from '../http'
import { removeForEverybody } from '../moderation/moderation'
import { forbidden, notFound, unknown } from '../refusals'
import { anyCommunity } from '../staff/communities'
import {
  accountOf,
  clearCommunity,
  clearProfile,
  findWritten,
  isPublicPlace,
  messagesAround,
  placeOf,
  removeFile,
  searchContent,
  shownPictures,
} from '../staff/content'
import {
  askForAccess,
  closeGrant,
  conversationsOf,
  grantTarget,
  grantView,
  recordNotice,
  requireOpenGrant,
} from '../staff/grants'
import type { Account } from '../state'

/**
 * Lets staff search, read and remove what people have written, and clear profiles and communities.
 * Content in public places needs only the permission. Private messages also need an open grant,
 * which covers a limited window around one anchor message. Grants are asked for, used, closed and
 * given a notice here, while their rules are kept in the grants module. Searches, views and
 * removals are logged under the acting account.
 */
export const staffContent: Family = (app, platform) => {
  const { staff } = platform

  /** Private places open with a grant that covers the message, and not otherwise. */
  const requireOpen = (channelId: Snowflake, messageId: Snowflake, actor: Account, grantId?: Snowflake) => {
    const { world } = platform
    // Public places need no grant, so one that was sent is not even looked at.
    if (isPublicPlace(world, channelId)) return
    if (!grantId) throw forbidden('Bu içerik özel bir konuşmada.', 'CONTENT_PRIVATE')
    const grant = requireOpenGrant(platform, grantId, actor)
    const anchor = findWritten(world, grant.anchorId)
    // The window is drawn around the grant's anchor, not around the requested message. Another
    // message of the same conversation is refused once it lies outside. If the anchor can no
    // longer be found the window is empty, and every message is refused.
    const shown = anchor ? messagesAround(world, anchor, GRANT_WINDOW) : []
    if (!shown.some(({ id }) => id === messageId)) throw forbidden('Bu mesaj bu erişimin dışında.', 'CONTENT_PRIVATE')
  }

  app.get('/staff/content/search', (c) => {
    const viewer = staff.enter(c, 'content.view')
    const filters = query(c, ContentSearchQuery)
    // The limit says nothing about what was looked for, so it is kept out of the log entry.
    const { limit: _, ...asked } = filters
    // Written before the search runs, so a search that finds nothing is on record too.
    staff.log(viewer, 'CONTENT_SEARCH', null, asked)
    return c.json(searchContent(platform, filters))
  })

  // ── Public messages ─────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/staff/content/messages/:id', (c) => {
    const viewer = staff.enter(c, 'content.view')
    const { world } = platform
    const message = findWritten(world, param(c, 'id'))
    if (!message) throw notFound('Mesaj bulunamadı.')
    // No grant is passed, so a private message is refused here. Those are read through the grant's
    // own messages route.
    requireOpen(message.channelId, message.id, viewer)
    // Comes after the check, so the entry stands for a message that was found and could be opened.
    staff.log(viewer, 'CONTENT_VIEW', { type: 'MESSAGE', id: message.id })
    return c.json({
      place: placeOf(world, message.channelId),
      messages: messagesAround(world, message, CONTEXT_WINDOW),
    } satisfies ContentContext)
  })

  app.post('/staff/content/messages/:id/remove', async (c) => {
    const actor = staff.change(c, 'content.remove')
    const { reason, grantId } = await body(c, RemovalRequest)
    const message = platform.world.findMessage(param(c, 'id'))
    if (!message) throw notFound('Mesaj bulunamadı.')
    // Must come before the removal. Here a grant may be sent along, so a private message inside
    // its window can be removed.
    requireOpen(message.channelId, message.id, actor, grantId)
    removeForEverybody(platform, message)
    // The grantId is added only if one was sent, so the entry shows which grant the request named.
    staff.log(actor, 'MESSAGE_REMOVE', { type: 'MESSAGE', id: message.id }, { reason, ...(grantId && { grantId }) })
    return c.body(null, 204)
  })

  // ── Files and profiles ──────────────────────────────────────────────────────────────────────────────────────────

  app.post('/staff/content/attachments/:id/remove', async (c) => {
    const actor = staff.change(c, 'content.remove')
    const { reason } = await body(c, RemovalRequest)
    const file = platform.world.attachments.get(param(c, 'id'))
    if (!file) throw notFound('Dosya bulunamadı.')
    // Not every file belongs to a message; pictures of profiles, for instance, can stand alone.
    const message = file.messageId ? platform.world.findMessage(file.messageId) : undefined
    // A file in a message follows the rule for that message. A file without one can be removed
    // only if it is among the pictures on show; otherwise the answer is the same as for a file
    // that does not exist.
    if (message) requireOpen(message.channelId, message.id, actor)
    else if (!shownPictures(platform.world).includes(file)) throw notFound('Dosya bulunamadı.')
    removeFile(platform, file)
    staff.log(actor, 'ATTACHMENT_REMOVE', { type: 'ATTACHMENT', id: file.id, label: file.filename }, { reason })
    return c.body(null, 204)
  })

  app.post('/staff/content/users/:id/clear', async (c) => {
    const actor = staff.change(c, 'content.remove')
    const { fields, reason } = await body(c, ProfileClearRequest)
    const account = platform.world.accounts.get(param(c, 'id'))
    if (!account) throw unknown('USER')
    // Taken before clearing, so the log entry carries the name as it was when the request came in.
    const { id, username } = account.user
    clearProfile(platform, account, fields)
    staff.log(actor, 'PROFILE_CONTENT_REMOVE', { type: 'USER', id, label: `@${username}` }, { reason, fields })
    return c.body(null, 204)
  })

  app.post('/staff/content/communities/:id/clear', async (c) => {
    const actor = staff.change(c, 'content.remove')
    const { fields, reason } = await body(c, CommunityClearRequest)
    const community = anyCommunity(platform.world, param(c, 'id'))
    if (!community) throw notFound('Topluluk bulunamadı.')
    // The name is read first for the same reason: should clearing replace it, the log still says
    // which community was meant.
    const { id, name } = community
    clearCommunity(platform, community, fields)
    staff.log(actor, 'COMMUNITY_CONTENT_REMOVE', { type: 'COMMUNITY', id, label: name }, { reason, fields })
    return c.body(null, 204)
  })

  // ── Private conversations ───────────────────────────────────────────────────────────────────────────────────────

  app.get('/staff/content/conversations', (c) => {
    const viewer = staff.enter(c, 'content.private')
    const account = accountOf(platform.world, query(c, ConversationsQuery).user)
    if (!account) throw unknown('USER')
    const { id, username } = account.user
    // Listing somebody's conversations counts as a search about that person, so it is logged with
    // the user as its target.
    staff.log(viewer, 'CONTENT_SEARCH', { type: 'USER', id, label: `@${username}` }, { kind: 'conversations' })
    return c.json({ items: conversationsOf(platform.world, account) } satisfies { items: PrivateConversation[] })
  })

  app.get('/staff/content/grants', (c) => {
    const viewer = staff.enter(c, 'content.private')
    const { grants } = platform.world.staff
    const page = newestPage(grants.values(), query(c, GrantsQuery), (grant) => grantView(platform, grant, viewer))
    return c.json(page satisfies StaffPage<ContentAccessGrant>)
  })

  app.post('/staff/content/grants', async (c) => {
    const actor = staff.change(c, 'content.private')
    return c.json(askForAccess(platform, actor, await body(c, GrantRequest)))
  })

  app.get('/staff/content/grants/:id/messages', (c) => {
    const viewer = staff.enter(c, 'content.private')
    const { world } = platform
    // Fails unless the grant is open to this viewer, so nothing below runs for a closed one.
    const grant = requireOpenGrant(platform, param(c, 'id'), viewer)
    const anchor = findWritten(world, grant.anchorId)
    staff.log(viewer, 'CONTENT_VIEW', grantTarget(world, grant))
    // Uses the same window as requireOpen, so the messages shown under a grant are the ones that
    // can be removed with it. A missing anchor gives an empty list and no error, and the look has
    // been logged by then.
    return c.json({ messages: anchor ? messagesAround(world, anchor, GRANT_WINDOW) : [] } satisfies {
      messages: ContentMessage[]
    })
  })

  app.post('/staff/content/grants/:id/close', async (c) => {
    const actor = staff.enter(c, 'content.private')
    const { note } = await body(c, GrantCloseRequest)
    // An empty note is handed on as null, so a grant closed without remark is told apart from one
    // with text.
    closeGrant(platform, actor, param(c, 'id'), note || null)
    return c.body(null, 204)
  })

  app.post('/staff/content/grants/:id/notice', async (c) => {
    const actor = staff.enter(c, 'content.private')
    const { notice, note } = await body(c, GrantNoticeRequest)
    recordNotice(platform, actor, param(c, 'id'), notice, note)
    return c.body(null, 204)
  })
}
