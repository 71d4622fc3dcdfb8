/** The doors into a community: invites and discovery. */

import { randomBytes } from 'node:crypto'
import { CreateInviteRequest, InviteCode } from '@kelva/contract/communityRequests'
import { WEEK_MS } from '@kelva/contract/durations'
import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { COMMUNITY_CATEGORIES } from '@kelva/contract/tables'
import { toLowerTr } from '@kelva/shared/folding'
import { z } from 'zod'
import { body, type Family, me, pageLimit, pageOf, param, query, text } from '../http'
import { asksForRules, endVisits, joinCommunity } from '../membership'
import { areInvitesPaused } from '../moderation/safety'
import { forbidden, invalid, limitReached, missingPermission, unknown } from '../refusals'
import { allows, communityRights, requireCommunity, requireListedPlace } from '../rights'
import { showcased } from '../staff/showcase'
import type { CommunityState, InviteState } from '../state'
import { communitySummary, countsOf, isOpenToAll, rulesOf, userView } from '../views'

export const invites: Family = (app, platform) => {
  // Runs once, when the family is registered, so that the clock and not a request drives the end
  // of temporary visits.
  platform.watchClock(() => endVisits(platform))
  const { isOnline } = platform
  // Takes inviterId out of the record and puts the inviter's user view in its place.
  const view = ({ inviterId, ...invite }: InviteState) => ({ ...invite, inviter: userView(platform.world, inviterId) })
  // The part of an invite that goes into the community's log, as the after of a creation and the
  // before of a deletion. The use count and the expiry time are left out.
  const logged = ({ code, channelId, maxUses, maxAgeSec, temporary }: InviteState) => {
    return { code, channelId, maxUses, maxAgeSec, temporary }
  }
  // A missing expiry or a maxUses of null or 0 means no limit. With maxUses 5 an invite is alive
  // at 4 uses and dead at 5, and it is dead from the exact millisecond of its expiry. Dead invites
  // stay in the map, so each reader has to apply this test.
  const alive = (invite: InviteState) =>
    (!invite.expiresAt || Date.parse(invite.expiresAt) > platform.now()) &&
    (!invite.maxUses || invite.uses < invite.maxUses)

  app.post('/channels/:id/invites', async (c) => {
    const { id: userId } = me(c).user
    const { channel, community } = requireListedPlace(platform.world, param(c, 'id'), userId, 'CREATE_INVITE')
    if (!channel || !community || channel.type === 'CATEGORY') throw invalid('Bu kanala davet oluşturulamaz.')
    // Checked before the body is read, so a paused community answers INVITES_PAUSED whatever the
    // request contains.
    if (areInvitesPaused(community, platform.now())) {
      throw forbidden('Davetler şu an duraklatıldı.', 'INVITES_PAUSED')
    }
    const given = await body(c, CreateInviteRequest)
    // Only living invites count towards the limit; expired and used-up ones take no room.
    const live = [...platform.world.invites.values()].filter((one) => one.communityId === community.id && alive(one))
    if (live.length >= LIMITS.activeInvitesPerCommunity) throw limitReached(LIMITS.activeInvitesPerCommunity)
    // The given fields are spread first so that the server's own values win. Six random bytes make
    // 12 hex digits, of which 10 are kept as the code. A maxAgeSec of 3600 puts the expiry
    // 3,600,000 ms from now, and 0 or null leaves it without one.
    const invite: InviteState = {
      ...given,
      code: randomBytes(6).toString('hex').slice(0, 10),
      channelId: channel.id,
      communityId: community.id,
      inviterId: userId,
      uses: 0,
      createdAt: platform.world.iso(),
      expiresAt: given.maxAgeSec ? platform.world.iso(platform.now() + given.maxAgeSec * 1000) : null,
    }
    platform.world.invites.set(invite.code, invite)
    platform.toCommunity(community, 'INVITE_CREATE', { communityId: community.id, code: invite.code })
    platform.log(community, userId, 'INVITE_CREATE', null, { after: logged(invite) })
    return c.json(view(invite))
  })

  app.get('/communities/:id/invites', (c) => {
    const { id: userId } = me(c).user
    const { community, rights } = requireCommunity(platform.world, param(c, 'id'), userId)
    // Those who manage the community see each living invite, other members only the ones they
    // made.
    const manages = allows(rights, 'MANAGE_COMMUNITY')
    const live = [...platform.world.invites.values()].filter((one) => one.communityId === community.id && alive(one))
    const paused = areInvitesPaused(community, platform.now())
    const shown = live.filter((invite) => manages || invite.inviterId === userId)
    return c.json(shown.map((invite) => ({ ...view(invite), paused })))
  })

  // A malformed code is refused as invalid with the schema's first message. A code that is not
  // found, has lost its community or is no longer alive gets the same unknown answer, so the
  // caller cannot tell these cases apart.
  const requireInvite = (code: string) => {
    const { error } = InviteCode.safeParse(code)
    if (error) throw invalid(error.issues[0]!.message)
    const invite = platform.world.invites.get(code)
    const community = invite && platform.world.communities.get(invite.communityId)
    if (!invite || !community || !alive(invite)) throw unknown('INVITE')
    return { invite, community }
  }
  // Without a user the list is empty, which lets the invite preview call this for a visitor who is
  // not signed in.
  const friendsIn = (community: CommunityState, userId: Snowflake | undefined) =>
    (userId ? platform.world.friendIds(userId) : []).filter((friendId) => community.members.has(friendId))

  app.get('/invites/:code', (c) => {
    const { invite, community } = requireInvite(param(c, 'code'))
    // Read directly instead of through me, since the account may be absent here. The preview then
    // shows member as false and no mutual friends.
    const userId = c.get('account')?.user.id
    const friends = friendsIn(community, userId)
    // The channel may have been deleted since the invite was made; the preview then carries null
    // and the invite still works.
    const channel = platform.world.channels.get(invite.channelId)
    return c.json({
      code: invite.code,
      community: communitySummary(platform.world, community, isOnline),
      channel: channel ? { id: channel.id, name: channel.name, type: channel.type } : null,
      inviter: userView(platform.world, invite.inviterId),
      ...countsOf(platform.world, community, isOnline),
      member: Boolean(userId && community.members.has(userId)),
      temporary: invite.temporary,
      expiresAt: invite.expiresAt,
      mutualFriends: friends.slice(0, 5).map((friendId) => userView(platform.world, friendId)),
      mutualFriendsCount: friends.length,
    })
  })

  app.post('/invites/:code/accept', (c) => {
    const account = me(c)
    const { invite, community } = requireInvite(param(c, 'code'))
    // Must be read before joinCommunity, which makes the account a member. Someone who is already
    // inside can accept again without using up the invite or counting as a new invitation.
    const isNew = !community.members.has(account.user.id)
    const joined = joinCommunity(platform, community, account)
    if (isNew) {
      invite.uses += 1
      // Relies on joinCommunity having added the member just above. The mark is set only for
      // newcomers, so a lasting member who opens a temporary invite keeps their membership as it
      // is.
      if (invite.temporary) community.members.get(account.user.id)!.temporary = 'awaited'
      platform.economy.invitations.accepted(invite.inviterId, account)
    }
    return c.json(joined)
  })

  app.delete('/invites/:code', (c) => {
    const { id: userId } = me(c).user
    const { invite, community } = requireInvite(param(c, 'code'))
    // The inviter may withdraw their own invite without this permission; anyone else needs it.
    const manages = allows(communityRights(platform.world, community, userId), 'MANAGE_COMMUNITY')
    if (invite.inviterId !== userId && !manages) throw missingPermission('MANAGE_COMMUNITY')
    platform.world.invites.delete(invite.code)
    platform.toCommunity(community, 'INVITE_DELETE', { communityId: community.id, code: invite.code })
    platform.log(community, userId, 'INVITE_DELETE', null, { before: logged(invite) })
    return c.body(null, 204)
  })

  // ── Discovery ───────────────────────────────────────────────────────────────────────────────────────────────────

  const listed = () =>
    [...platform.world.communities.values()]
      .filter((community) => community.discoverable)
      .map((community) => ({ community, summary: communitySummary(platform.world, community, isOnline) }))
      .sort((a, b) => b.summary.memberCount - a.summary.memberCount)

  app.get('/discovery', (c) => {
    me(c)
    const all = listed()
    // Counted over the whole listing, before the showcase is split off, so a featured community
    // still counts in its category. Categories with no community are dropped from the answer.
    const categories = COMMUNITY_CATEGORIES.map((category) => ({
      id: category,
      count: all.filter(({ community }) => community.category === category).length,
    }))
    const picked = showcased(platform.world)
    // Compares by object identity, so showcased has to return the very objects held in the world.
    // The rest is split by verified: those join the showcase under featured and the others become
    // trending, which keeps a community from appearing twice.
    const others = all.filter(({ community }) => !picked.includes(community))
    return c.json({
      featured: [
        ...picked.map((community) => communitySummary(platform.world, community, isOnline)),
        ...others.filter(({ community }) => community.verified).map(({ summary }) => summary),
      ],
      trending: others.filter(({ community }) => !community.verified).map(({ summary }) => summary),
      categories: categories.filter(({ count }) => count > 0),
    })
  })

  app.get('/discovery/search', (c) => {
    me(c)
    const asked = query(
      c,
      z.object({
        q: text(100).default(''),
        category: z.enum(COMMUNITY_CATEGORIES).optional(),
        locale: z.enum(['tr', 'en']).optional(),
        cursor: z.string().optional(),
        limit: pageLimit(24),
      }),
    )
    // Both sides are folded by the same function. An empty search matches every community, and the
    // fields are joined by line breaks so that a one-line search cannot match across the end of
    // one field and the start of the next.
    const words = toLowerTr(asked.q)
    const found = listed()
      .filter(({ community }) => !asked.category || community.category === asked.category)
      .filter(({ community }) => !asked.locale || community.preferredLocale === asked.locale)
      .filter(({ community: { name, description, tags } }) =>
        toLowerTr([name, description, ...tags].join('\n')).includes(words),
      )
      .map(({ summary }) => summary)
    // The total is taken from all matches, not from the page.
    const { items, next } = pageOf(found, asked.cursor, asked.limit)
    return c.json({ communities: items, total: found.length, nextCursor: next })
  })

  // An unlisted community gets the same answer as a slug that does not exist.
  const requireListed = (slug: string) => {
    const community = platform.world.communityBySlug(slug)
    if (!community?.discoverable) throw unknown('COMMUNITY')
    return community
  }

  app.get('/discovery/communities/:slug', (c) => {
    const { id: userId } = me(c).user
    const community = requireListed(param(c, 'slug'))
    const { world } = platform
    // The message figures and channel lists below are drawn from these channels alone, so activity
    // in restricted channels does not show in the public numbers.
    const open = world.channelsOf(community.id).filter(isOpenToAll)
    // Keeps messages less than a week old. Three of them by one author give messages7d 3 and
    // activeMembers7d 1.
    const recent = open.flatMap((channel) =>
      world.messagesOf(channel.id).filter((message) => Date.parse(message.createdAt) > platform.now() - WEEK_MS),
    )
    const friends = friendsIn(community, userId)
    const { longDescription, ownerId, preferredLocale, createdAt, links } = community
    return c.json({
      community: {
        ...communitySummary(world, community, isOnline),
        longDescription,
        ownerId,
        preferredLocale,
        createdAt,
      },
      ...countsOf(world, community, isOnline),
      stats: {
        newMembers7d: [...community.members.values()].filter(
          (member) => Date.parse(member.joinedAt) > platform.now() - WEEK_MS,
        ).length,
        messages7d: recent.length,
        activeMembers7d: new Set(recent.map((message) => message.authorId)).size,
      },
      rulesScreening: asksForRules(community),
      featuredChannels: open
        .filter((channel) => channel.type === 'TEXT')
        .slice(0, 3)
        .map(({ id, name, type, topic }) => ({ id, name, type, topic })),
      rules: rulesOf(world, community),
      events: [...world.events.values()]
        .filter((event) => event.communityId === community.id && ['SCHEDULED', 'ACTIVE'].includes(event.status))
        .map(({ id, name, startsAt, status, interested }) => ({
          id,
          name,
          startsAt,
          status,
          interestedCount: interested.size,
        })),
      mutualFriends: friends.slice(0, 5).map((friendId) => userView(world, friendId)),
      mutualFriendsCount: friends.length,
      channels: open.filter((channel) => channel.type !== 'CATEGORY').map(({ id, name, type }) => ({ id, name, type })),
      links,
    })
  })

  app.post('/discovery/communities/:slug/join', (c) => {
    const account = me(c)
    // Joining through discovery needs no invite, so no use is counted, nobody is credited as
    // inviter and the membership is not marked temporary.
    return c.json(joinCommunity(platform, requireListed(param(c, 'slug')), account))
  })
}
