/*
 * Runs communities over HTTP, from founding and editing to transfer, leaving and deletion, and
 * serves their rules, home page, audit log and discovery conditions. Requests about an existing
 * community pass through requireCommunity, which yields the live object that handlers change in
 * place. Edits are then announced through platform and logged with the state before and after.
 * Answers are put together from platform.world on request, and the home page does most of this,
 * limited to what the asking member may see. Editing and the requirements page share one
 * calculation of whether a community may be discoverable.
 */
import {
  AuditLogQuery,
  CommunityPatch,
  CreateCommunityRequest,
  DeleteCommunityRequest,
  HomeLayout,
  TransferOwnershipRequest,
} from '@kelva/contract/communityRequests'
import { DAY_MS, WEEK_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { watchBoardRights } from '../boards/boards'
import { foundCommunity, TEMPLATES } from '../founding'
import { body, type Family, me, param, query } from '../http'
import { removeMember } from '../membership'
import { forbidden, invalid, limitReached, unknown } from '../refusals'
import { allows, requireCommunity } from '../rights'
import { requireFeature } from '../staff/settings'
import type { Account, ChannelState, CommunityState, MessageState } from '../state'
import {
  communityDetail,
  communityFields,
  communityView,
  countsOf,
  eventView,
  memberView,
  messageView,
  previewedChannels,
  rulesOf,
  shownText,
  threadView,
  unreadMessages,
  userView,
  visibleChannels,
} from '../views'
import { readyAttachment } from './attachments'
import { requireProof, requireSecondStep } from './auth'
import { dropWebhooksOf } from './webhooks'

export const communities: Family = (app, platform) => {
  const view = (community: CommunityState, account: Account) =>
    communityView(platform.world, community, account.user.id, platform.isOnline)

  app.get('/community-templates', (c) => {
    // The answer is the same for everyone, so the account is not used; the call is there for its
    // check on the caller.
    me(c)
    // Optional channel settings are filled in, so a channel without a type is shown as TEXT and
    // one without flags as neither private nor read-only. Of a role, just the name and colour are
    // sent.
    return c.json(
      TEMPLATES.map(({ categories, roles, ...template }) => ({
        ...template,
        categories: categories.map((category) => ({
          name: category.name,
          channels: category.channels.map((channel) => ({
            name: channel.name,
            type: channel.type ?? 'TEXT',
            private: channel.private ?? false,
            readOnly: channel.readOnly ?? false,
          })),
        })),
        roles: roles.map(({ name, color }) => ({ name, color })),
      })),
    )
  })

  // Judges the object it is given, not the stored community, so a caller can pass a merged copy to
  // test a change before making it. Age is in whole days: 6 days and 23 hours count as 6 and miss
  // a minimum of 7. The safety entry is a constant and cannot fail.
  const discoveryRequirements = (community: CommunityState) => {
    const { minAgeDays, minMembers } = platform.world.staff.setting('discovery')
    const age = Math.floor((platform.now() - Date.parse(community.createdAt)) / DAY_MS)
    const { memberCount } = countsOf(platform.world, community, platform.isOnline)
    return [
      { id: 'age', met: age >= minAgeDays, required: minAgeDays, current: age },
      { id: 'members', met: memberCount >= minMembers, required: minMembers, current: memberCount },
      { id: 'rules', met: community.rulesChannelId !== null },
      { id: 'description', met: community.description !== '' },
      { id: 'safety', met: true, current: 0 },
    ]
  }

  app.post('/communities', async (c) => {
    const account = me(c)
    requireFeature(platform.world, 'communityCreation')
    const given = await body(c, CreateCommunityRequest)
    const { communitiesOwned, communitiesJoined } = platform.world.staff.setting('limits')
    const joined = platform.world.communitiesOf(account.user.id)
    // Owned communities are a subset of the joined ones, so each counts towards both limits. A
    // limit is reached when the count equals it: with a limit of 10, the tenth is accepted and the
    // eleventh refused.
    const owned = joined.filter((community) => community.ownerId === account.user.id)
    if (owned.length >= communitiesOwned) throw limitReached(communitiesOwned)
    if (joined.length >= communitiesJoined) throw limitReached(communitiesJoined)
    const template = TEMPLATES.find((one) => one.id === given.template)
    if (!template) throw invalid('Geçersiz şablon.', 'template')
    // Resolved before the community is founded, so an unusable attachment stops the request while
    // nothing has been created.
    const iconUrl = given.iconAttachmentId
      ? readyAttachment(platform, given.iconAttachmentId, account.user.id).url
      : null
    const { name, description } = given
    const community = foundCommunity(platform.world, account.user.id, { name, description, iconUrl }, template)
    platform.toUser(account.user.id, 'COMMUNITY_CREATE', view(community, account))
    return c.json(view(community, account))
  })

  app.get('/communities/:id', (c) => {
    const { community } = requireCommunity(platform.world, param(c, 'id'), me(c).user.id)
    return c.json(communityDetail(platform.world, community, platform.isOnline))
  })

  app.patch('/communities/:id', async (c) => {
    const { id: userId } = me(c).user
    const { community } = requireCommunity(platform.world, param(c, 'id'), userId, 'MANAGE_COMMUNITY')
    // Pictures arrive as attachment ids but are stored as URLs, so the ids are kept out of the
    // fields that are assigned directly.
    const { iconAttachmentId, bannerAttachmentId, ...fields } = await body(c, CommunityPatch)
    // A channel given a task must belong to this community. Null, which clears the task, and
    // undefined, which leaves it alone, both skip the lookup.
    for (const channelId of [fields.systemChannelId, fields.rulesChannelId, fields.afkChannelId]) {
      if (channelId && platform.world.channels.get(channelId)?.communityId !== community.id) throw unknown('CHANNEL')
    }
    // The block stops a request to be discoverable. Turning it off, or editing other fields, still
    // works.
    if (fields.discoverable && community.discoveryBlocked) {
      throw forbidden('KELVA ekibi bu topluluğu Keşfet’ten kaldırdı.', 'DISCOVERY_BLOCKED')
    }
    // The requirements are tested just on the step from hidden to discoverable, so a community
    // that later falls below them can still be edited.
    const isNewThere = fields.discoverable && !community.discoverable
    // Tested against the community as it would be after the patch. One request can therefore add
    // the missing description or rules channel and switch discovery on.
    if (isNewThere && !discoveryRequirements({ ...community, ...fields }).every(({ met }) => met)) {
      throw forbidden('Topluluk Keşfet şartlarını henüz karşılamıyor.')
    }
    // Copied before the pictures and fields are written, since community itself is about to change
    // and the log needs the old values.
    const before = { ...community }
    // Null passes straight through and removes the picture. Undefined does not get here, as the
    // callers below test for it first.
    const picture = (attachmentId: string | null) => attachmentId && readyAttachment(platform, attachmentId, userId).url
    if (iconAttachmentId !== undefined) community.iconUrl = picture(iconAttachmentId)
    if (bannerAttachmentId !== undefined) community.bannerUrl = picture(bannerAttachmentId)
    Object.assign(community, fields)
    platform.communityChanged(community)
    platform.log(community, userId, 'COMMUNITY_UPDATE', community.id, { before, after: fields })
    return c.json(communityDetail(platform.world, community, platform.isOnline))
  })

  app.delete('/communities/:id', async (c) => {
    const account = me(c)
    const { community } = requireCommunity(platform.world, param(c, 'id'), account.user.id)
    if (community.ownerId !== account.user.id) throw forbidden('Topluluğu yalnızca sahibi silebilir.')
    const given = await body(c, DeleteCommunityRequest)
    // The comparison is exact, including capitals and spaces.
    if (given.name !== community.name) throw invalid('Topluluk adını aynen yaz.', 'name')
    requireSecondStep(platform, account, given.code)
    // Works in two halves: this call comes while the community still exists, and the function it
    // returns is run once it is gone. Swapping the steps would leave no difference in rights to
    // tell the boards about.
    const tellBoards = watchBoardRights(platform, community)
    platform.world.communities.delete(community.id)
    tellBoards()
    // The boards themselves go after tellBoards has run, as it may still need them.
    for (const board of platform.world.boards.values()) {
      if (board.communityId === community.id) platform.world.boards.delete(board.id)
    }
    for (const channel of platform.world.channelsOf(community.id)) {
      platform.world.channels.delete(channel.id)
      dropWebhooksOf(platform, channel.id)
    }
    // The keys are copied first because removing members changes the map being walked. The
    // community has already left the world, so removeMember works from the object held here.
    for (const userId of [...community.members.keys()]) removeMember(platform, community, userId, 'deleted')
    return c.body(null, 204)
  })

  app.post('/communities/:id/transfer', async (c) => {
    const account = me(c)
    const { community } = requireCommunity(platform.world, param(c, 'id'), account.user.id)
    if (community.ownerId !== account.user.id) throw forbidden('Sahipliği yalnızca sahibi devredebilir.')
    const given = await body(c, TransferOwnershipRequest)
    requireProof(platform, account, given)
    // Ownership can pass just to someone who is already a member.
    if (!community.members.has(given.userId)) throw unknown('USER')
    // The change of owner shifts what both people may do, so it is wrapped like other changes to
    // rights.
    platform.changingRights(community, () => {
      community.ownerId = given.userId
    })
    platform.communityChanged(community)
    // Logs the one field that changed instead of two copies of the community.
    const [before, after] = [{ ownerId: account.user.id }, { ownerId: given.userId }]
    platform.log(community, account.user.id, 'COMMUNITY_UPDATE', community.id, { before, after })
    return c.json(communityDetail(platform.world, community, platform.isOnline))
  })

  app.post('/communities/:id/leave', (c) => {
    const { id: userId } = me(c).user
    const { community } = requireCommunity(platform.world, param(c, 'id'), userId)
    // Leaving would strand the community without its owner, so they have to transfer or delete it.
    if (community.ownerId === userId) throw forbidden('Sahibi olduğun topluluktan ayrılamazsın.', 'OWNER')
    removeMember(platform, community, userId, 'left')
    return c.body(null, 204)
  })

  // ── Rules ───────────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/communities/:id/preview', (c) => {
    const { community } = requireCommunity(platform.world, param(c, 'id'), me(c).user.id)
    return c.json({ rules: rulesOf(platform.world, community) })
  })

  app.post('/communities/:id/rules/accept', (c) => {
    const { id: userId } = me(c).user
    const { community, member } = requireCommunity(platform.world, param(c, 'id'), userId)
    // Accepting again is harmless: the flag is already false and the member is simply announced
    // once more.
    member.pending = false
    platform.memberChanged(community, userId)
    return c.body(null, 204)
  })

  // ── Home page ───────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/communities/:id/home', (c) => {
    const account = me(c)
    const { community } = requireCommunity(platform.world, param(c, 'id'), account.user.id)
    // home is a const declared further down. That works because this handler runs on a request, by
    // which time the declaration has been reached.
    return c.json(home(community, account))
  })

  // Uses two sets of channels. Visible ones may be named on the page, while message content is
  // drawn from the previewed ones, so a channel can appear without its latest message.
  const home = (community: CommunityState, account: Account) => {
    const { world } = platform
    const { id: userId } = account.user
    const channels = visibleChannels(world, community.id, userId)
    const previewed = previewedChannels(world, community.id, userId)
    const texts = previewed.filter((channel) => channel.type === 'TEXT')
    // Follows the order of the layout and drops ids that no longer exist or that this member
    // cannot see. If none remain, the first three previewed text channels are featured instead.
    const chosen = community.layout.featuredChannelIds.flatMap((one) => channels.find(({ id }) => id === one) ?? [])
    // System messages are passed over. The empty array for a place without messages lets flatMap
    // drop it.
    const lastWritten = (placeId: Snowflake) =>
      world.messagesOf(placeId).findLast((message) => !message.type.startsWith('SYSTEM_')) ?? []
    // What people write in a forum stands in its posts.
    const latest = ({ id, type }: ChannelState) =>
      (type === 'FORUM' ? [...world.threads.values()].filter(({ parentId }) => parentId === id) : [{ id }])
        .flatMap((place) => lastWritten(place.id))
        .reduce<MessageState | null>((a, b) => (a && compareIdStrings(a.id, b.id) > 0 ? a : b), null)
    // A message may have no author id, and then the author is null. The stored authorName is sent
    // beside it so that the page still has a name to show.
    const author = (message: MessageState) => (message.authorId ? userView(world, message.authorId) : null)
    // Ids grow with time, so an id made for the moment a week ago serves as a cutoff: a message
    // with a greater id is newer.
    const aWeekAgo = world.newId(platform.now() - WEEK_MS)

    // Takes the latest message of each announcement channel and keeps the newest of those.
    // Undefined when nothing has been announced, which becomes null in the answer.
    const announced = previewed
      .filter((channel) => channel.type === 'ANNOUNCEMENT')
      .flatMap((channel) => {
        const message = latest(channel)
        return message ? [{ channel, message }] : []
      })
      .sort((a, b) => compareIdStrings(b.message.id, a.message.id))[0]

    // Just public threads under a previewed channel take part. They are ranked by messages of the
    // last week, not by total: one with 5 recent messages out of 8 comes before one with 2 out of
    // 300.
    const threads = [...world.threads.values()]
      .filter(
        (thread) => thread.type === 'THREAD_PUBLIC' && previewed.some((channel) => channel.id === thread.parentId),
      )
      .map((thread) => {
        const recent = world.messagesOf(thread.id).filter((message) => compareIdStrings(message.id, aWeekAgo) > 0)
        const parent = channels.find((channel) => channel.id === thread.parentId)
        return {
          thread: { id: thread.id, name: thread.name, type: thread.type, parentId: thread.parentId },
          parent: parent ? { id: parent.id, name: parent.name, type: parent.type } : null,
          owner: userView(world, thread.ownerId),
          weekMessageCount: recent.length,
          messageCount: threadView(world, thread, userId).messageCount,
        }
      })
      .sort((a, b) => b.weekMessageCount - a.weekMessageCount)

    // Attachments are read from the message views, and each is given its channelId because an
    // attachment alone does not say where it was posted. Spoilers stay off the home page.
    const images = texts
      .flatMap((channel) => world.messagesOf(channel.id).flatMap((message) => messageView(world, message, userId)))
      .flatMap((message) => message.attachments.map((attachment) => ({ ...attachment, channelId: message.channelId })))
      .filter((attachment) => attachment.contentType.startsWith('image/') && !attachment.spoiler)

    // Finished and cancelled events fall out through the status list. Sorting the start times as
    // text puts the earliest first, and that one is shown as upcoming.
    const events = [...world.events.values()]
      .filter((event) => event.communityId === community.id && ['SCHEDULED', 'ACTIVE'].includes(event.status))
      .sort((a, b) => a.startsAt.localeCompare(b.startsAt))
    // Newest first. The same list gives the count of this week's members and the eight shown.
    const members = [...community.members.values()].sort((a, b) => b.joinedAt.localeCompare(a.joinedAt))
    const { sections, featuredChannelIds, bannerFocus } = community.layout
    return {
      community: communityFields(world, community, platform.isOnline),
      member: memberView(world, community, userId),
      stats: {
        ...countsOf(world, community, platform.isOnline),
        newMembersThisWeek: members.filter((one) => Date.parse(one.joinedAt) > platform.now() - WEEK_MS).length,
      },
      layout: { sections, featuredChannelIds, bannerFocus },
      welcomeText: community.welcomeText,
      featured: (chosen.length ? chosen : texts.slice(0, 3)).map((channel) => {
        // includes compares by identity, so it relies on both channel lists holding the same
        // objects. A channel that is not previewed gets null as its latest message.
        const message = previewed.includes(channel) ? latest(channel) : undefined
        const { id: channelId, name, type, topic } = channel
        return {
          channel: { id: channelId, name, type, topic },
          mentionCount: account.readStates.get(channelId)?.mentionCount ?? 0,
          unreadCount: unreadMessages(world, account, channelId).length,
          latestMessage: message
            ? { author: author(message), authorName: message.authorName, text: shownText(message) }
            : null,
        }
      }),
      announcement: announced
        ? {
            channel: { id: announced.channel.id, name: announced.channel.name },
            message: {
              id: announced.message.id,
              text: shownText(announced.message),
              createdAt: announced.message.createdAt,
              author: author(announced.message),
              authorName: announced.message.authorName,
            },
            attachments: messageView(world, announced.message, userId).attachments,
          }
        : null,
      popular: threads.slice(0, 5),
      voiceRooms: channels.flatMap((channel) => {
        // Rooms with nobody in them are left out, so the list shows just where people are.
        const states = [...world.voice.values()].filter((state) => state.channelId === channel.id)
        const participants = states.map((state) => ({ user: userView(world, state.userId), state }))
        return participants.length ? [{ channel: { id: channel.id, name: channel.name }, participants }] : []
      }),
      upcomingEvent: events[0] ? eventView(world, events[0], userId) : null,
      media: images.slice(-9).toReversed(),
      newMembers: members.slice(0, 8).map((one) => ({ user: userView(world, one.userId), nickname: one.nickname })),
    }
  }

  app.put('/communities/:id/home', async (c) => {
    const { id: userId } = me(c).user
    const { community } = requireCommunity(platform.world, param(c, 'id'), userId, 'MANAGE_COMMUNITY')
    const { sections, featuredChannelIds, welcomeText, bannerFocus } = await body(c, HomeLayout)
    // Keeps a reference to the old layout. This stays correct because the next step puts a new
    // object in its place and does not alter the old one.
    const before = { homeLayout: community.layout, welcomeText: community.welcomeText }
    community.layout = { sections, featuredChannelIds, bannerFocus: bannerFocus ?? community.layout.bannerFocus }
    // With ?? an empty string is a real value and clears the text, while a missing one keeps what
    // was there.
    community.welcomeText = welcomeText ?? community.welcomeText
    platform.communityChanged(community)
    const after = { homeLayout: community.layout, welcomeText: community.welcomeText }
    platform.log(community, userId, 'COMMUNITY_UPDATE', community.id, { before, after })
    return c.json(communityFields(platform.world, community, platform.isOnline))
  })

  // ── Audit log and discovery requirements ────────────────────────────────────────────────────────────────────────

  app.get('/communities/:id/audit-log', (c) => {
    const { community } = requireCommunity(platform.world, param(c, 'id'), me(c).user.id, 'VIEW_AUDIT_LOG')
    const asked = query(c, AuditLogQuery)
    // A filter that was not given lets all entries through, and those given must all match. The
    // log is kept oldest first, so it is reversed at the end, on a new array.
    const entries = community.audit
      .filter((entry) => !asked.actorId || entry.actorId === asked.actorId)
      .filter((entry) => !asked.action || entry.action === asked.action)
      .filter((entry) => !asked.targetId || entry.targetId === asked.targetId)
      .filter((entry) => !asked.before || compareIdStrings(entry.id, asked.before) < 0)
      .toReversed()
    // next is set when entries remain beyond the page. With 120 matches and a limit of 50, it is
    // the id of the fiftieth; sent back as before, which is exclusive, it continues at the
    // fifty-first.
    const page = entries.slice(0, asked.limit)
    // A target can be a channel or a role as well as a person. Testing ids against the accounts
    // drops those, along with the empty strings that stand for a missing id.
    const named = page
      .flatMap((entry) => [entry.actorId ?? '', entry.targetId ?? ''])
      .filter((one) => platform.world.accounts.has(one))
    return c.json({
      entries: page,
      users: [...new Set(named)].map((userId) => userView(platform.world, userId)),
      next: entries.length > page.length ? page.at(-1)?.id : null,
    })
  })

  app.get('/communities/:id/discovery-requirements', (c) => {
    const { community, rights } = requireCommunity(platform.world, param(c, 'id'), me(c).user.id)
    if (!allows(rights, 'MANAGE_COMMUNITY')) throw forbidden()
    const requirements = discoveryRequirements(community)
    // A block by staff does not enter into this. It is sent as a field of its own, so a community
    // can be eligible and blocked at once.
    const eligible = requirements.every(({ met }) => met)
    return c.json({
      discoverable: community.discoverable,
      eligible,
      blockedByStaff: community.discoveryBlocked,
      requirements,
    })
  })
}
