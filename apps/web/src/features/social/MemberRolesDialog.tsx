/*
 * Shows the assignable roles of a community as check rows and changes a member's role as soon as
 * its row is clicked, so the button in the footer merely closes the dialog. The member comes from
 * the gateway store or else from a request, and the rows stay disabled until one of the two has
 * delivered. The ticks are read from that member and not from local state.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Avatar, Badge, Button, Modal } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { useCommunityMember } from '../../core/communities/communities'
import { useSocialErrorText } from '../../core/people/conversations'
import { useGatewayStore } from '../../core/realtime/store'
import { selectPersonView } from '../../core/realtime/views'
import { useI18nNamespace } from '../../core/texts/i18n'
import { assignableRoles, memberOf, useToggleMemberRole } from '../../shell/menus/memberRoles'
import { CheckRow } from './CheckRow'

interface MemberRolesDialogProps {
  userId: Snowflake
  communityId: Snowflake
  onClose: () => void
}

/** Adds roles to a member and removes them, one at a time. */
export function MemberRolesDialog({ userId, communityId, onClose }: MemberRolesDialogProps) {
  const { t } = useI18nNamespace('social')
  const stored = useGatewayStore((state) => memberOf(state, communityId, userId))
  // The request is tied to the store having no such member. If the store gets the member later,
  // its record takes precedence over the fetched one.
  const { data: fetched, error } = useCommunityMember(communityId, userId, !stored)
  const errorText = useSocialErrorText()
  const member = stored ?? fetched
  // Subscribed to only so that the memo below runs again when roles change, since getState() by
  // itself triggers no render.
  const allRoles = useGatewayStore((state) => state.roles)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the result depends on the roles
  const roles = useMemo(() => assignableRoles(useGatewayStore.getState(), communityId), [communityId, allRoles])
  const toggleRole = useToggleMemberRole()
  // A list and not a single id, because several roles can be changing at once; each blocks just
  // its own row.
  const [changing, setChanging] = useState<readonly Snowflake[]>([])

  async function toggle(roleId: Snowflake) {
    if (!member) return
    // Updated with functions here and below, so that toggles that overlap keep each other's ids.
    setChanging((ids) => [...ids, roleId])
    // The last argument is the state wanted: true for a role the member doesn't have yet.
    await toggleRole(member, roleId, !member.roleIds.includes(roleId))
    setChanging((ids) => ids.filter((id) => id !== roleId))
  }

  // The dialog shows no status, so the view is built with empty presences. The nickname is passed
  // along for the name.
  const person = member && selectPersonView({ presences: {} }, member.user, { nickname: member.nickname })
  return (
    <Modal
      open
      size="sm"
      title={t('roles.title')}
      onOpenChange={(open) => !open && onClose()}
      footer={<Button onClick={onClose}>{t('actions.done')}</Button>}
    >
      {person && (
        <div className="social-roles-member">
          <Avatar person={person} size={36} decorative />
          <span className="qv-t-label qv-truncate">{person.name}</span>
        </div>
      )}
      {error && !member && (
        <p className="qv-t-sm qv-c-2" role="alert">
          {errorText(error)}
        </p>
      )}
      {roles.length === 0 ? (
        <p className="qv-t-sm qv-c-3">{t('roles.none')}</p>
      ) : (
        <div className="group-picker-list" role="group" aria-label={t('roles.title')}>
          {roles.map(({ id, name, color }) => (
            <CheckRow
              key={id}
              checked={member?.roleIds.includes(id) ?? false}
              disabled={!member}
              isBusy={changing.includes(id)}
              onToggle={() => void toggle(id)}
            >
              <Badge tone="role" role={color}>
                <span className="qv-truncate">{name}</span>
              </Badge>
            </CheckRow>
          ))}
        </div>
      )}
    </Modal>
  )
}
