import { Avatar, BottomNav, type BottomNavItem, type BottomNavProps } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { useShallow } from 'zustand/react/shallow'
import { useSessionStore } from '../core/account/session'
import { MOBILE_TAB_MATCHERS } from '../core/frame/layoutState'
import { usePerson } from '../core/people/usePerson'
import { type GatewayState, useGatewayStore } from '../core/realtime/store'
import { selectCommunityUnread, selectUnreadDmCount } from '../core/realtime/views'
import { hasPage } from '../core/routes/pages'

function selectTabBadges(state: GatewayState) {
  const communities = state.communityOrder.map((id) => selectCommunityUnread(state, id))
  return {
    mentions: communities.reduce((sum, { mentions }) => sum + mentions, 0),
    unread: communities.some(({ unread }) => unread),
    messages: selectUnreadDmCount(state),
    notifications: state.unreadNotifications.all,
  }
}

/** The tabs at the bottom of phone layouts. */
export function MobileTabBar({ inert }: { inert: boolean }) {
  const { t } = useTranslation('mobile')
  const { pathname } = useLocation()
  const me = useSessionStore((state) => state.me)
  const badges = useGatewayStore(useShallow(selectTabBadges))
  const person = usePerson(me)
  const activeTab = MOBILE_TAB_MATCHERS.find(({ matches }) => matches(pathname, me?.username))?.tab

  const tab = (
    id: NonNullable<typeof activeTab>,
    href: string,
    icon: BottomNavItem['icon'],
    mark: Pick<BottomNavItem, 'count' | 'dot' | 'avatar'> = {},
  ): BottomNavItem => {
    const label = t(`nav.${id}`)
    const spoken = mark.count ? t('nav.unread', { label, count: mark.count }) : t('nav.unreadDot', { label })
    return {
      ...{ id, href, icon, label, active: id === activeTab, ...mark },
      ariaLabel: mark.count || mark.dot ? spoken : label,
    }
  }
  const items: BottomNavProps['items'] = [
    tab('home', '/home', 'home'),
    tab('communities', '/communities', 'communities', { count: badges.mentions, dot: badges.unread }),
    tab('messages', '/messages', 'messages', { count: badges.messages }),
    tab('notifications', '/notifications', 'bell', { count: badges.notifications }),
    tab('profile', me ? `/u/${me.username}` : '/settings', 'profile', {
      avatar: me && <Avatar person={person} size={24} decorative />,
    }),
  ]

  return (
    <div className="shell-tabs-wrap" inert={inert}>
      <BottomNav label={t('nav.label')} items={items.filter(({ href }) => hasPage(href))} />
    </div>
  )
}
