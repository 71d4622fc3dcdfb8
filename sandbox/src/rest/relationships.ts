/** Friends, requests and blocks, always changed on both sides. */
import { LIMITS } from '@kelva/contract/limits'
import type { RelationshipType, Snowflake } from '@kelva/contract/records'
import { FriendRequest, RelationshipChange } from '@kelva/contract/socialRequests'
import { body, type Family, me, param } from '../http'
import { conflict, invalid, limitReached, Refusal, unknown } from '../refusals'
import type { Account } from '../state'
import { relationshipView, userView } from '../views'

export const relationships: Family = (app, platform) => {
  // Writes one side only, as `own` sees it, and tells only that person. Callers change the other
  // side with a second call.
  const set = (own: Account, other: Account, type: RelationshipType) => {
    own.relations.set(other.user.id, { type, since: platform.world.iso() })
    const view = relationshipView(platform.world, own.user.id, other.user.id)
    if (view) platform.toUser(own.user.id, 'RELATIONSHIP_ADD', view)
    return view
  }
  const unset = (own: Account, otherId: Snowflake) => {
    // `delete` returns false when there was nothing to remove, so no event is sent for a
    // relationship that did not exist.
    if (own.relations.delete(otherId)) platform.toUser(own.user.id, 'RELATIONSHIP_REMOVE', { userId: otherId })
  }

  const befriend = (own: Account, other: Account) => {
    // Both lists are checked before either is changed, so a full one leaves the pending request as
    // it was.
    for (const account of [own, other]) {
      if (platform.world.friendIds(account.user.id).length >= LIMITS.friends) throw limitReached(LIMITS.friends)
    }
    // Setting a relation replaces the pending one on that side, so nothing has to be removed
    // first.
    set(other, own, 'FRIEND')
    const actor = userView(platform.world, own.user.id)
    platform.notify(other.user.id, { type: 'FRIEND_ACCEPTED', tab: 'system', actor })
    const view = set(own, other, 'FRIEND')
    platform.introduce(own.user.id, other.user.id)
    return view
  }

  // The first account is the sender, the second the recipient, whose settings decide.
  const isWelcome = ({ user: { id } }: Account, { user, settings, communityPrivacy }: Account) => {
    const { world } = platform
    const from = settings.privacy.friendRequestsFrom
    const shared = world.sharedCommunities(id, user.id)
    // With a friend in common, only the setting 'community' can still refuse, and then only if the
    // two share no community.
    if (world.friendIds(id).some((friendId) => world.friends(friendId, user.id))) {
      return from !== 'community' || shared.length > 0
    }
    // What a community's own switch says is for people who are only known from there.
    const isOpen = (communityId: Snowflake) =>
      communityPrivacy.get(communityId)?.allowFriendRequests ?? from !== 'friends-of-friends'
    // One open community is enough. With 'friends-of-friends' and two shared communities, one
    // switched on and one without a choice, the results are true and false, so the sender is
    // welcome. Without a shared community only 'everyone' lets strangers in.
    return shared.length ? shared.some((community) => isOpen(community.id)) : from === 'everyone'
  }

  const request = (own: Account, other: Account | undefined) => {
    // A missing, deactivated or blocking account gives the same answer, so the sender does not
    // learn of the block.
    if (!other || other.deactivatedAt || other.relations.get(own.user.id)?.type === 'BLOCKED') throw unknown('USER')
    if (other === own) throw invalid('Kendine arkadaşlık isteği gönderemezsin.', 'username')
    const current = own.relations.get(other.user.id)?.type
    if (current === 'BLOCKED') throw new Refusal(403, 'BLOCKED', 'Bu kişiyi engelledin. Önce engeli kaldır.')
    if (current === 'FRIEND') throw conflict('Zaten arkadaşsınız.', 'ALREADY_FRIENDS')
    if (current === 'PENDING_OUT') throw conflict('Zaten bir istek gönderdin.', 'ALREADY_PENDING')
    // Two requests that cross make a friendship. The privacy settings are not asked, because the
    // other person already made the first step.
    if (current === 'PENDING_IN') return befriend(own, other)
    if (!isWelcome(own, other)) throw unknown('USER')
    set(other, own, 'PENDING_IN')
    const actor = userView(platform.world, own.user.id)
    platform.notify(other.user.id, { type: 'FRIEND_REQUEST', tab: 'system', actor })
    return set(own, other, 'PENDING_OUT')
  }

  app.post('/users/@me/relationships', async (c) => {
    const own = me(c)
    const { username } = await body(c, FriendRequest)
    return c.json(request(own, platform.world.accountByName(username)))
  })

  app.put('/users/@me/relationships/:userId', async (c) => {
    const own = me(c)
    const other = platform.world.accounts.get(param(c, 'userId'))
    const { type } = await body(c, RelationshipChange)
    // Takes the same path as a new request, so this accepts a waiting one or sends one.
    if (type === 'FRIEND') return c.json(request(own, other))
    if (!other || other === own) throw unknown('USER')
    // A block set by the other person must survive; anything else on their side, friendship or
    // request, is removed.
    if (other.relations.get(own.user.id)?.type !== 'BLOCKED') unset(other, own.user.id)
    return c.json(set(own, other, 'BLOCKED'))
  })

  app.delete('/users/@me/relationships/:userId', (c) => {
    const own = me(c)
    const other = platform.world.accounts.get(param(c, 'userId'))
    // Read before the removal, since the type is lost afterwards.
    const wasBlocked = own.relations.get(param(c, 'userId'))?.type === 'BLOCKED'
    unset(own, param(c, 'userId'))
    // Lifting a block changes only the caller's side. Ending a friendship or request clears both,
    // except where the other person holds a block.
    if (other && !wasBlocked && other.relations.get(own.user.id)?.type !== 'BLOCKED') unset(other, own.user.id)
    return c.body(null, 204)
  })
}
