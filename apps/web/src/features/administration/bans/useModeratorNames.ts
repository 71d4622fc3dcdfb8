/*
 * Builds a lookup from a moderator's id to a name that can be shown, out of the gateway store and,
 * where that is not enough, the audit log. The returned function always yields a text, since its
 * last resort is a translated label containing the id.
 */
import type { CommunityBan } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { useAuditLog } from '../../../core/communities/communities'
import { useHasCommunityPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'

/** Names the moderators behind the bans, also some who have left: the audit log still knows them. */
export function useModeratorNames(communityId: Snowflake, bans: readonly CommunityBan[]): (id: Snowflake) => string {
  const { t } = useCommunitySettingsI18n()
  const users = useGatewayStore((state) => state.users)
  const members = useGatewayStore((state) => state.members[communityId])
  const me = useGatewayStore((state) => state.me)
  const maySeeLog = useHasCommunityPermission(communityId, 'VIEW_AUDIT_LOG')
  // Looks at the users and the viewer only. A moderator found just among the members still counts
  // as unknown here.
  const isUnknown = ({ moderatorId }: CommunityBan) => !users[moderatorId] && moderatorId !== me?.id
  // The last argument is true only if the viewer may see the log and at least one loaded ban has
  // an unknown moderator.
  const log = useAuditLog(communityId, { action: 'MEMBER_BAN_ADD' }, maySeeLog && bans.some(isUnknown))
  // Just the first page of the log is consulted. Until it has arrived the list is empty and the
  // later fallbacks apply.
  const named = log.data?.pages[0]?.users ?? []
  // Sources in order: stored user, log, member, viewer, id. A member's nickname is therefore used
  // only if the first two know nobody by that id, and an empty nickname gives way to the display
  // name.
  return (id) => {
    const member = members?.[id]
    return (
      users[id]?.displayName ??
      named.find((user) => user.id === id)?.displayName ??
      (member && (member.nickname || member.user.displayName)) ??
      (me?.id === id ? me.displayName : t('bans.moderatorId', { id }))
    )
  }
}
