/*
 * Shows a community's members in groups beside its pages, with a profile popover on click and a
 * user menu on right-click. Mounting subscribes to the member list over the gateway; the answers
 * reach the store, and a selector turns them into groups. A single context menu serves all rows:
 * capture handlers on the aside first remember the row under the pointer, and the menu's items are
 * then built from that row.
 */
import { GatewayOp } from '@kelva/contract/protocol'
import type { Snowflake } from '@kelva/contract/records'
import { ContextMenu, EmptyState, MemberList, type PersonEvent, Skeleton } from '@kelva/ui'
import { isOwnEvent } from '@kelva/ui/ownEvent'
import type { PersonView } from '@kelva/ui/views'
import { type SyntheticEvent, useCallback, useEffect, useMemo, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { toggleProfilePopover } from '../../../core/frame/shellStores'
import { gateway } from '../../../core/gateway/gateway'
import { useAfterConnect } from '../../../core/gateway/useReady'
import { useOpenConversation } from '../../../core/people/useOpenConversation'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useUserMenu } from '../../../shell/menus/useUserMenu'
import { memberGroupsSelector } from './memberGroups'
import './members.css'

/**
 * Only this many members are requested; the selector adds the others to the group counts from the
 * community's totals.
 */
const FIRST_MEMBERS = 100

/** The people of a community, beside its pages. */
export function MemberAside({ communityId }: { communityId: Snowflake }) {
  const { t } = useTranslation('shell')
  const { t: communityText } = useI18nNamespace('community')
  useMemberSubscription(communityId)
  // The selector keeps its rows and last result between calls, so it has to survive renders. A new
  // one in each render would build every row again and return a new array each time. It is
  // replaced when the community or the translated labels change.
  const groups = useGatewayStore(
    useMemo(
      () => memberGroupsSelector(communityId, { online: t('members.online'), offline: t('members.offline') }),
      [communityId, t],
    ),
  )
  const openProfile = useCallback(
    (person: PersonView, event: PersonEvent) =>
      toggleProfilePopover(person.id, event.currentTarget, communityId, 'left'),
    [communityId],
  )
  const openConversation = useOpenConversation()
  const message = useCallback((person: PersonView) => void openConversation(person.id), [openConversation])
  const ownId = useGatewayStore((state) => state.me?.id)

  const userMenu = useUserMenu()
  // A ref, because remembering a row need not render anything; memberMenu reads it when items are
  // asked for.
  const pointed = useRef<HTMLElement | null>(null)
  // Runs in the capture phase, before the handlers of the elements inside, so the row is known by
  // the time the context menu reacts.
  function rememberRow(event: SyntheticEvent) {
    // A click in the open menu is not a click on a row.
    if (!isOwnEvent(event)) return
    pointed.current = (event.target as Element).closest<HTMLElement>('.qv-member')
    if (pointed.current || event.type !== 'contextmenu') return
    // A right-click beside the rows, such as on a group's heading, has no member to act on.
    // Stopping it here keeps it from the ContextMenu below, and the browser's own menu stays
    // closed, too.
    event.preventDefault()
    event.stopPropagation()
  }
  function memberMenu() {
    const anchor = pointed.current
    const userId = anchor?.dataset.userId
    if (!userId) return []
    // Read at the moment of the call instead of subscribed to, so the menu gets the current record
    // without more renders. The member's own user record comes first, the shared one second.
    const { members, users } = useGatewayStore.getState()
    return userMenu(userId, { user: members[communityId]?.[userId]?.user ?? users[userId], communityId, anchor })
  }

  return (
    <aside
      className="qv-panel qv-aside shell-aside"
      aria-label={t('members.title')}
      onPointerDownCapture={rememberRow}
      onContextMenuCapture={rememberRow}
    >
      <div className="members-scroll" aria-busy={groups === null || undefined}>
        {groups === null && <MemberSkeletons />}
        {groups?.length === 0 && <EmptyState kind="no-online-members" size={120} headingLevel={3} />}
        {groups && groups.length > 0 && (
          <ContextMenu items={memberMenu} label={communityText('member.roles')}>
            <div>
              <MemberList groups={groups} onMemberClick={openProfile} onMessage={message} ownId={ownId} />
            </div>
          </ContextMenu>
        )}
      </div>
    </aside>
  )
}

/**
 * The widths vary so that the rows look like names: index 0 gives 90, index 3 gives 90 + 69 = 159,
 * and index 4 wraps around to 90 + 12 = 102.
 */
const MemberSkeletons = () =>
  Array.from({ length: 8 }, (_, index) => (
    <div key={index} className="members-skeleton">
      <Skeleton circle w={32} h={32} />
      <Skeleton w={90 + ((23 * index) % 80)} h={12} />
    </div>
  ))

/** Subscribes to this community's members and their changes while the list is shown. */
function useMemberSubscription(communityId: Snowflake) {
  const subscribe = () => {
    gateway.send(GatewayOp.SUBSCRIBE_CHANNEL_VIEW, { communityId, memberList: true })
    gateway.send(GatewayOp.REQUEST_MEMBERS, { communityId, limit: FIRST_MEMBERS })
  }
  // The effect below runs only on mounting and for another community, so a new connection needs
  // the messages sent from here.
  useAfterConnect(subscribe)
  // biome-ignore lint/correctness/useExhaustiveDependencies: one subscription for each community.
  useEffect(() => {
    subscribe()
    // The cleanup still holds the earlier id: going from community 5 to 6 first ends the
    // subscription to 5, then starts the one to 6.
    return () => gateway.send(GatewayOp.SUBSCRIBE_CHANNEL_VIEW, { communityId, memberList: false })
  }, [communityId])
}
