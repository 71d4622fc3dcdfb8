/*
 * Handles requests about the members, bans and roles of a community, all of which live in maps on
 * the community's state. Every route enters through requireCommunity, which gives the community
 * and the caller's standing and can demand permissions. Where a member or role is the target of a
 * change, the caller's rank is then compared with it, since holding a permission does not allow
 * acting on someone higher. Role and nickname changes run inside platform.changingRights, and
 * clients are told afterwards by events. Kicks, bans and timeouts are handed to the moderation
 * functions.
 */
import {
  BanListQuery,
  BanRequest,
  CreateRoleRequest,
  KickRequest,
  MemberListQuery,
  MemberPatch,
  RolePatch,
  RolePositionUpdate,
} from '@kelva/contract/communityRequests'
import { LIMITS, MAX_TIMEOUT_MS } from '@kelva/contract/limits'
import {
  canGrantPermissions,
  hasPermission,
  outranksRole,
  PERMISSION_FLAGS,
  PERMISSION_NAMES,
  type PermissionName,
  parsePermissions,
} from '@kelva/contract/permissions'
import type { Role, Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { MoveMemberRequest } from '@kelva/contract/voiceRequests'
import { toLowerTr } from '@kelva/shared/folding'
import { createRole } from '../founding'
import { body, type Family, me, param, query } from '../http'
import { banUser, kickMember, liftBan, timeOutMember } from '../moderation/moderation'
import { forbidden, hierarchy, invalid, limitReached, missingPermission, unknown } from '../refusals'
import {
  allows,
  communityRights,
  findPlace,
  hierarchyOf,
  requireCommunity,
  requireListedPlace,
  requireLowerMember,
  requirePlace,
} from '../rights'
import type { CommunityState } from '../state'
import { communityBrief, memberView, userView } from '../views'
import { VOICE_CHANNEL_TYPES } from '../voice/voice'
import { readyAttachment } from './attachments'

export const members: Family = (app, platform) => {
  // The names are the permissions the caller must hold; without names, entering the community is
  // all that is asked.
  const enter = (communityId: Snowflake, userId: Snowflake, ...names: PermissionName[]) =>
    requireCommunity(platform.world, communityId, userId, ...names)

  app.get('/communities/:id/members', (c) => {
    const { community } = enter(param(c, 'id'), me(c).user.id)
    const asked = query(c, MemberListQuery)
    const words = toLowerTr(asked.query ?? '')
    const userIds = asked.userIds?.split(',')
    // The order by user id is what makes paging work: after keeps only higher ids, and next is the
    // last id shown. The community's own id used as roleId matches every member, as the role of
    // everyone does. An empty search matches everybody too.
    const found = [...community.members.values()]
      .sort((a, b) => compareIdStrings(a.userId, b.userId))
      .filter((member) => !asked.roleId || member.roleIds.includes(asked.roleId) || asked.roleId === community.id)
      .filter((member) => !userIds || userIds.includes(member.userId))
      .filter((member) => !asked.after || compareIdStrings(member.userId, asked.after) > 0)
      .filter((member) => {
        const { username, displayName } = userView(platform.world, member.userId)
        return [username, displayName, member.nickname ?? ''].some((name) => toLowerTr(name).includes(words))
      })
    const page = found.slice(0, asked.limit)
    return c.json({
      members: page.map((member) => memberView(platform.world, community, member.userId)),
      next: found.length > page.length ? page.at(-1)?.userId : null,
    })
  })

  const idOf = (given: string, userId: Snowflake) => (given === '@me' ? userId : given)

  app.get('/communities/:id/members/:userId', (c) => {
    const { id: userId } = me(c).user
    const { community } = enter(param(c, 'id'), userId)
    const targetId = idOf(param(c, 'userId'), userId)
    if (!community.members.has(targetId)) throw unknown('USER')
    return c.json(memberView(platform.world, community, targetId))
  })

  app.patch('/communities/:id/members/:userId', async (c) => {
    const { id: userId } = me(c).user
    const { community, rights, member: actor } = enter(param(c, 'id'), userId)
    const targetId = idOf(param(c, 'userId'), userId)
    const patch = await body(c, MemberPatch)
    const own = targetId === userId
    const target = community.members.get(targetId)
    if (!target) throw unknown('USER')
    // Permission first, then rank. It makes no exception for the caller's own membership, so
    // callers that allow self-service have to test own before using it.
    const may = (name: PermissionName) => {
      if (!allows(rights, name)) throw missingPermission(name)
      requireLowerMember(community, userId, targetId)
    }

    // For one's own nickname either of the two permissions is enough and no rank is compared; for
    // somebody else's, MANAGE_NICKNAMES and a higher rank are both needed.
    if (patch.nickname !== undefined) {
      if (!own) may('MANAGE_NICKNAMES')
      else if (!allows(rights, 'CHANGE_NICKNAME') && !allows(rights, 'MANAGE_NICKNAMES')) {
        throw missingPermission('CHANGE_NICKNAME')
      }
    }
    if (patch.timeoutUntil !== undefined) {
      may('MODERATE_MEMBERS')
      // Null, which lifts a timeout, counts as length 0 and passes. Only the upper bound is
      // checked here.
      const length = patch.timeoutUntil ? Date.parse(patch.timeoutUntil) - platform.now() : 0
      if (length > MAX_TIMEOUT_MS) throw invalid('Susturma en fazla 28 gün sürebilir.', 'timeoutUntil')
    }
    // The roles that differ between the request and the member. If the member holds A and B and
    // the request names B and C, the result is C and A. Untouched roles are left out, so sending
    // back a role the caller could not assign does no harm.
    const changedRoles = patch.roleIds
      ? [...new Set([...patch.roleIds, ...target.roleIds])].filter(
          (roleId) => patch.roleIds?.includes(roleId) !== target.roleIds.includes(roleId),
        )
      : []
    if (changedRoles.length) {
      if (!allows(rights, 'MANAGE_ROLES')) throw missingPermission('MANAGE_ROLES')
      // Nobody ranks below themselves, so this test is skipped for one's own roles. The rank of
      // each changed role is still checked below.
      if (!own) requireLowerMember(community, userId, targetId)
      for (const roleId of changedRoles) {
        const role = community.roles.get(roleId)
        // The role of everyone and managed roles can be neither given nor taken by hand, and they
        // answer like a role that does not exist.
        if (!role || role.isEveryone || role.managed) throw unknown('ROLE')
        if (!outranksRole(hierarchyOf(community), actor, role)) throw hierarchy()
      }
    }

    // What remains in fields, such as the nickname and the voice flags, goes into the log as it
    // was sent; roles and the timeout are recorded in their own way.
    const { reason: why, roleIds: _roleIds, timeoutUntil, ...fields } = patch
    const voice = platform.voice.stateOf(targetId)
    // Taken before anything is changed, because target is the live record and is altered in place
    // below.
    const before = { nickname: target.nickname, mute: voice?.serverMute, deaf: voice?.serverDeaf }
    // Splits the changed roles by direction. In the example of A, B against B, C this puts C in
    // $add and A in $remove.
    const [$add, $remove] = [true, false].map((isAdded) =>
      changedRoles.filter((roleId) => patch.roleIds?.includes(roleId) === isAdded),
    )
    if (timeoutUntil !== undefined) {
      timeOutMember(platform, community, userId, targetId, timeoutUntil, { reason: why })
      // A request that holds nothing but a timeout, with or without a reason, ends here, so no
      // general member update is logged on top of it.
      const isAll = !patch.roleIds && Object.keys(fields).length === 0
      if (isAll) return c.json(memberView(platform.world, community, targetId))
    }
    // Both changes happen inside the callback so that the platform can deal with their effect on
    // rights. An empty nickname is stored as null, and repeated role ids are reduced to one.
    platform.changingRights(community, () => {
      if (patch.nickname !== undefined) target.nickname = patch.nickname || null
      if (patch.roleIds) target.roleIds = [...new Set(patch.roleIds)]
    })
    if (patch.mute !== undefined || patch.deaf !== undefined) changeVoice(community, userId, targetId, patch)
    platform.memberChanged(community, targetId)
    const action = changedRoles.length ? 'MEMBER_ROLE_UPDATE' : 'MEMBER_UPDATE'
    // Changes to oneself are neither logged nor notified.
    if (!own) {
      // Spreading the 0 of an empty list adds nothing, so $add and $remove appear only when they
      // hold roles.
      const after = { ...fields, ...($add?.length && { $add }), ...($remove?.length && { $remove }) }
      platform.log(community, userId, action, targetId, { reason: why, before, after })
      // The member already has the new list here, so a changed role found in it was granted;
      // removed roles send no notification.
      for (const roleId of changedRoles) if (target.roleIds.includes(roleId)) tellOfRole(community, targetId, roleId)
    }
    return c.json(memberView(platform.world, community, targetId))
  })

  const tellOfRole = (community: CommunityState, userId: Snowflake, roleId: Snowflake) => {
    const extra = { roleName: community.roles.get(roleId)?.name }
    platform.notify(userId, { type: 'ROLE_GRANTED', tab: 'system', community: communityBrief(community), extra })
  }

  const changeVoice = (
    community: CommunityState,
    userId: Snowflake,
    targetId: Snowflake,
    patch: { mute?: boolean; deaf?: boolean },
  ) => {
    const rights = communityRights(platform.world, community, userId)
    if (patch.mute !== undefined && !allows(rights, 'MUTE_MEMBERS')) throw missingPermission('MUTE_MEMBERS')
    if (patch.deaf !== undefined && !allows(rights, 'DEAFEN_MEMBERS')) throw missingPermission('DEAFEN_MEMBERS')
    const state = platform.world.voice.get(targetId)
    // The permissions are checked first, so a caller without them is refused even when the target
    // is not in voice. With the permissions, a target who is not connected is left as is.
    if (!state) return
    // A flag missing from the patch keeps its present value, so muting someone does not lift their
    // deafening.
    const { mute: serverMute = state.serverMute, deaf: serverDeaf = state.serverDeaf } = patch
    platform.voice.change(targetId, { serverMute, serverDeaf })
    platform.voice.rightsChanged(targetId)
  }

  app.patch('/communities/:id/members/:userId/voice', async (c) => {
    const { id: userId } = me(c).user
    const { community } = enter(param(c, 'id'), userId)
    const targetId = param(c, 'userId')
    const { channelId } = await body(c, MoveMemberRequest)
    const state = platform.voice.stateOf(targetId)
    // Also covers a target who is not in voice at all, for whom there is no communityId to
    // compare.
    if (state?.communityId !== community.id) throw unknown('USER')
    // The caller needs MOVE_MEMBERS where the member is now, and for a move also in the
    // destination. A null channelId disconnects the member instead.
    requireListedPlace(platform.world, state.channelId, userId, 'MOVE_MEMBERS')
    if (!channelId) {
      platform.voice.end(targetId, 'removed')
      platform.log(community, userId, 'MEMBER_DISCONNECT', targetId)
    } else {
      // Nobody is moved to a channel that they, or the person who moves them, may not join.
      const place = requirePlace(platform.world, channelId, userId, 'CONNECT', 'MOVE_MEMBERS')
      // The destination must be a voice channel of this same community, so nobody is carried over
      // into another one.
      if (place.community?.id !== community.id || !VOICE_CHANNEL_TYPES.includes(place.channel?.type ?? '')) {
        throw unknown('CHANNEL')
      }
      // The earlier check concerned the caller; this one makes sure that the moved member can see
      // the destination as well.
      if (!findPlace(platform.world, channelId, targetId)) throw forbidden('Bu üye o kanalı göremiyor.')
      platform.voice.move(targetId, channelId, userId)
      platform.log(community, userId, 'MEMBER_MOVE', targetId, { after: { channelId } })
    }
    return c.body(null, 204)
  })

  app.delete('/communities/:id/members/:userId', async (c) => {
    const { id: userId } = me(c).user
    const { community } = enter(param(c, 'id'), userId, 'KICK_MEMBERS')
    // The rank check also yields the member's record, whose userId is then used for the kick.
    const target = requireLowerMember(community, userId, param(c, 'userId'))
    const { reason } = await body(c, KickRequest)
    kickMember(platform, community, userId, target.userId, { reason })
    return c.body(null, 204)
  })

  // ── Bans ────────────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/communities/:id/bans', (c) => {
    const { community } = enter(param(c, 'id'), me(c).user.id, 'BAN_MEMBERS')
    const asked = query(c, BanListQuery)
    // Each entry is a pair of user id and ban. The list is paged by user id, as the member list
    // is.
    const all = [...community.bans]
      .sort(([a], [b]) => compareIdStrings(a, b))
      .filter(([userId]) => !asked.after || compareIdStrings(userId, asked.after) > 0)
    const page = all.slice(0, asked.limit)
    return c.json({
      bans: page.map(([userId, ban]) => ({
        user: userView(platform.world, userId),
        reason: ban.reason,
        moderatorId: ban.actorId,
        createdAt: ban.createdAt,
      })),
      next: all.length > page.length ? page.at(-1)?.[0] : null,
    })
  })

  app.put('/communities/:id/bans/:userId', async (c) => {
    const { id: userId } = me(c).user
    const { community } = enter(param(c, 'id'), userId, 'BAN_MEMBERS')
    const targetId = param(c, 'userId')
    if (!platform.world.accounts.has(targetId)) throw unknown('USER')
    // An account outside the community can be banned beforehand; it has no rank there, so there is
    // nothing to compare.
    if (community.members.has(targetId)) requireLowerMember(community, userId, targetId)
    const given = await body(c, BanRequest)
    banUser(platform, community, userId, targetId, given.deleteMessageSeconds, { reason: given.reason })
    return c.body(null, 204)
  })

  app.delete('/communities/:id/bans/:userId', (c) => {
    const { id: userId } = me(c).user
    const { community } = enter(param(c, 'id'), userId, 'BAN_MEMBERS')
    const targetId = param(c, 'userId')
    if (!community.bans.has(targetId)) throw unknown('USER')
    liftBan(platform, community, userId, targetId)
    return c.body(null, 204)
  })

  // ── Roles ───────────────────────────────────────────────────────────────────────────────────────────────────────

  const requireRole = (communityId: Snowflake, userId: Snowflake, roleId: Snowflake) => {
    // Shared by editing and deleting a role. A missing role, a managed role and one the caller
    // does not outrank are refused in that order, and the caller gets back what enter gave
    // together with the role.
    const entered = enter(communityId, userId, 'MANAGE_ROLES')
    const role = entered.community.roles.get(roleId)
    if (!role) throw unknown('ROLE')
    if (role.managed) throw forbidden('Bu rolü bir entegrasyon yönetiyor.')
    if (!outranksRole(hierarchyOf(entered.community), entered.member, role)) throw hierarchy()
    return { ...entered, role }
  }
  /** Nobody gives or takes a permission that they do not hold; the unchanged part of a role's permissions may stay. */
  const requireGrant = (community: CommunityState, userId: Snowflake, permissions = '0', before = '0') => {
    const rights = communityRights(platform.world, community, userId)
    // The exclusive or leaves the bits that differ. Going from 0110 to 0011 gives 0101, so the bit
    // taken away needs to be held just like the bit added, while the shared 0010 is not
    // questioned.
    const changed = parsePermissions(permissions) ^ parsePermissions(before)
    if (canGrantPermissions(rights, changed, community.ownerId === userId)) return
    // Names the first changed permission that the caller lacks. With rights 0001 in the example
    // above, 0100 is the missing one. The assertion relies on a refusal always leaving at least
    // one such bit.
    throw missingPermission(PERMISSION_NAMES.find((name) => hasPermission(changed & ~rights, PERMISSION_FLAGS[name]))!)
  }
  // Roles at the same position are ordered by id, lowest first, which keeps the order stable.
  const highestFirst = (community: CommunityState) =>
    [...community.roles.values()].sort((a, b) => b.position - a.position || compareIdStrings(a.id, b.id))
  const roleChanged = (
    community: CommunityState,
    role: Role,
    event: 'COMMUNITY_ROLE_CREATE' | 'COMMUNITY_ROLE_UPDATE' = 'COMMUNITY_ROLE_UPDATE',
  ) => platform.toCommunity(community, event, { communityId: community.id, role })

  app.get('/communities/:id/roles', (c) => {
    const { community } = enter(param(c, 'id'), me(c).user.id)
    // Everybody counts for the role of everyone, whether or not it is listed in their roleIds.
    const count = (role: Role) =>
      [...community.members.values()].filter((member) => role.isEveryone || member.roleIds.includes(role.id)).length
    return c.json(highestFirst(community).map((role) => ({ ...role, memberCount: count(role) })))
  })

  app.post('/communities/:id/roles', async (c) => {
    const { id: userId } = me(c).user
    const { community } = enter(param(c, 'id'), userId, 'MANAGE_ROLES')
    const { name, permissions, ...given } = await body(c, CreateRoleRequest)
    // No earlier permissions are passed, so each one asked for counts as changed and must be held
    // by the caller.
    requireGrant(community, userId, permissions)
    if (community.roles.size >= LIMITS.rolesPerCommunity) throw limitReached(LIMITS.rolesPerCommunity)
    // The new role is created at position 1, so the others make room first: 1 becomes 2, 2 becomes
    // 3. The role of everyone keeps its place, and each shifted role is announced.
    for (const role of community.roles.values()) {
      if (role.isEveryone) continue
      role.position += 1
      roleChanged(community, role)
    }
    // The null colour is only a default that a given one replaces. Permissions arrive as a string
    // and are turned into a BigInt, with 0 when they are omitted.
    const plan = { color: null, ...given, name, permissions: BigInt(permissions ?? 0) }
    const role = createRole(platform.world, community, plan, 1)
    roleChanged(community, role, 'COMMUNITY_ROLE_CREATE')
    platform.log(community, userId, 'ROLE_CREATE', role.id, { after: { name, ...given, permissions } })
    return c.json(role)
  })

  app.patch('/communities/:id/roles', async (c) => {
    const { id: userId } = me(c).user
    const { community, member } = enter(param(c, 'id'), userId, 'MANAGE_ROLES')
    const moves = await body(c, RolePositionUpdate)
    const context = hierarchyOf(community)
    // All moves are checked before the first is applied, so one refusal leaves every role in
    // place. The move itself is passed as if it were a role, which tests the new position as well:
    // nobody can lift a role to or above their own rank.
    for (const move of moves) {
      const role = community.roles.get(move.id)
      if (!role || role.isEveryone) throw unknown('ROLE')
      if (!outranksRole(context, member, role) || !outranksRole(context, member, move)) throw hierarchy()
    }
    for (const move of moves) {
      const role = community.roles.get(move.id)
      // A role that is already at the wanted position sends no event.
      if (!role || role.position === move.position) continue
      role.position = move.position
      roleChanged(community, role)
    }
    return c.json(highestFirst(community))
  })

  app.patch('/communities/:id/roles/:roleId', async (c) => {
    const { id: userId } = me(c).user
    const { community, role } = requireRole(param(c, 'id'), userId, param(c, 'roleId'))
    const { iconAttachmentId, ...patch } = await body(c, RolePatch)
    // The present permissions are passed along, so a role may keep ones the caller does not hold
    // as long as they stay unchanged.
    if (patch.permissions !== undefined) requireGrant(community, userId, patch.permissions, role.permissions)
    // A copy, because Object.assign alters the live role and the log needs its earlier values.
    const before = { ...role }
    platform.changingRights(community, () => {
      Object.assign(role, patch)
      // Undefined leaves the icon alone, null removes it, and an id is replaced by the url of that
      // attachment.
      if (iconAttachmentId !== undefined) {
        role.iconUrl = iconAttachmentId && readyAttachment(platform, iconAttachmentId, userId).url
      }
    })
    roleChanged(community, role)
    platform.log(community, userId, 'ROLE_UPDATE', role.id, { before, after: patch })
    return c.json(role)
  })

  app.delete('/communities/:id/roles/:roleId', (c) => {
    const { id: userId } = me(c).user
    const { community, role } = requireRole(param(c, 'id'), userId, param(c, 'roleId'))
    // requireRole lets the role of everyone through, since it may be edited; only its deletion is
    // refused.
    if (role.isEveryone) throw forbidden('Bu rol silinemez.')
    // The role and the references to it go in one step, so no member is left with the id of a role
    // that no longer exists.
    platform.changingRights(community, () => {
      community.roles.delete(role.id)
      for (const member of community.members.values()) {
        member.roleIds = member.roleIds.filter((roleId) => roleId !== role.id)
      }
    })
    platform.toCommunity(community, 'COMMUNITY_ROLE_DELETE', { communityId: community.id, roleId: role.id })
    platform.log(community, userId, 'ROLE_DELETE', role.id, { before: { name: role.name } })
    return c.body(null, 204)
  })
}
