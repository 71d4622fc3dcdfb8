import { Icon, Keycap, NavRow, type NavRowProps } from '@kelva/ui'
import { PRIMARY_KEY } from '@kelva/ui/primaryKey'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { openPalette } from '../core/frame/shellStores'
import { countIncomingRequests } from '../core/people/relationships'
import { useGatewayStore } from '../core/realtime/store'
import { hasPage } from '../core/routes/pages'
import { ArenaNavItem } from './ArenaNavItem'
import { ConversationList } from './ConversationList'
import { MarketNavItem } from './MarketNavItem'
import { SidebarUserPanel } from './SidebarUserPanel'

const isWithin = (path: string, page: string) => path === page || path.startsWith(`${page}/`)

/** The sidebar of the personal pages. */
export function HomeSidebar() {
  const { t } = useTranslation('shell')
  const { pathname } = useLocation()
  const requests = useGatewayStore((state) => countIncomingRequests(state.relationships))

  const row = (icon: NavRowProps['icon'], href: string, label: string, more?: Partial<NavRowProps>) =>
    hasPage(href) && <NavRow icon={icon} href={href} label={label} active={isWithin(pathname, href)} {...more} />

  return (
    <aside className="qv-panel shell-sidebar" aria-label={t('nav.home')}>
      <button type="button" className="shell-find" onClick={() => openPalette('@')}>
        <Icon name="search" size={16} />
        <span className="qv-truncate">{t('nav.findPlaceholder')}</span>
        <Keycap keys={[PRIMARY_KEY, 'K']} />
      </button>
      <nav className="shell-sidebar-nav">
        {row('home', '/home', t('nav.home'))}
        {row('friends', '/friends', t('nav.friends'), {
          active: isWithin(pathname, '/friends') || pathname.startsWith('/u/'),
          count: requests,
        })}
        {row('messages', '/messages', t('nav.messages'), { active: pathname === '/messages' })}
        {row('calendar', '/events', t('nav.events'))}
        {row('save', '/saved', t('nav.saved'))}
        {hasPage('/market') && <MarketNavItem active={isWithin(pathname, '/market')} />}
        {hasPage('/arena') && <ArenaNavItem active={isWithin(pathname, '/arena')} />}
      </nav>
      <ConversationList />
      <SidebarUserPanel />
    </aside>
  )
}
