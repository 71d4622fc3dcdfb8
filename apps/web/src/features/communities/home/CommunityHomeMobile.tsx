/*
 * Turns a community into a single phone page with four tabs under a compact bar. The address holds
 * the chosen tab, and just that tab's content is mounted, so switching away discards the local
 * state of the one left behind. Home content is handed in as children; the other tabs reuse the
 * sidebar, the event browser and the member list. The bar is exported as well and can stand
 * without the tabs.
 */
import type { Snowflake } from '@kelva/contract/records'
import { CommunityIcon, IconButton, Menu, Tabs, useTopbarContext, Verified } from '@kelva/ui'
import { useFormatCount } from '@kelva/ui/counts'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useSearchParams } from 'react-router'
import { eventPath } from '../../../core/events/eventLook'
import { useGatewayStore } from '../../../core/realtime/store'
import { toCommunityView } from '../../../core/realtime/views'
import { communityMenuItems } from '../../../shell/menus/communityMenu'
import { EventBrowser, type EventBrowserProps } from '../../events'
import { MemberAside } from '../members/MemberAside'
import { CommunitySidebar } from '../sidebar/CommunitySidebar'

/**
 * The order here is the order of the tabs. Each value also serves as a text key, as the tab value
 * in the address and as the ending of the panel's ids, so renaming one affects all of these.
 */
const COMMUNITY_MOBILE_TABS = ['home', 'channels', 'events', 'members'] as const

/** On phones the community is one page with tabs. */
export function CommunityHomeMobile({ communityId, children }: { communityId: Snowflake; children: ReactNode }) {
  const { t } = useTranslation('mobile')
  const [query, setQuery] = useSearchParams()
  // Checked against the list, so an absent or unknown value falls back: ?tab=abc opens 'home'.
  const tab = COMMUNITY_MOBILE_TABS.find((one) => one === query.get('tab')) ?? 'home'
  // Home is written as an empty query, which keeps the plain address for it, and setting a tab
  // replaces the other query values too. Because of replace, moving between tabs adds no history
  // entries, so going back leaves the page. The panel's ids start with the same prefix that Tabs
  // receives, and the two have to stay equal for the labels to connect.
  return (
    <>
      <CommunityTopbar communityId={communityId} />
      <div className="chome-tabs">
        <Tabs
          items={COMMUNITY_MOBILE_TABS.map((value) => ({ value, label: t(`community.${value}`) }))}
          value={tab}
          onValueChange={(next) => setQuery(next === 'home' ? {} : { tab: next }, { replace: true })}
          label={t('community.tabs')}
          idPrefix="community"
        />
      </div>
      <div
        className="chome-panel"
        role="tabpanel"
        id={`community-panel-${tab}`}
        aria-labelledby={`community-tab-${tab}`}
      >
        {tab === 'home' && children}
        {tab === 'channels' && (
          <div className="chome-scroll">
            <CommunitySidebar communityId={communityId} variant="page" />
          </div>
        )}
        {tab === 'events' && <CommunityEventList communityId={communityId} />}
        {tab === 'members' && <MemberAside communityId={communityId} />}
      </div>
    </>
  )
}

/** The tab keeps its own list and view, because the address names the tabs of the page. */
function CommunityEventList({ communityId }: { communityId: Snowflake }) {
  const navigate = useNavigate()
  // Held in component state and not in the query, where 'tab' is already taken. Leaving the events
  // tab unmounts this list, so it starts again at 'upcoming' in list view.
  const [tab, setTab] = useState<EventBrowserProps['tab']>('upcoming')
  const [view, setView] = useState<EventBrowserProps['view']>('list')
  return (
    <EventBrowser
      communityId={communityId}
      tab={tab}
      view={view}
      onTab={setTab}
      onView={setView}
      onSelect={(event) => navigate(eventPath(event))}
    />
  )
}

/** The bar with the community's name and the way to the navigation, wherever that is hidden. */
export function CommunityTopbar({ communityId }: { communityId: Snowflake }) {
  const { t } = useTranslation('mobile')
  const formatCount = useFormatCount()
  // A second namespace, needed because the menu builder takes its texts from 'community' while the
  // bar itself reads from 'mobile'.
  const { t: communityText } = useTranslation('community')
  const navigate = useNavigate()
  const { leading } = useTopbarContext()
  // The community has to be in the store before this bar renders: the assertion satisfies the type
  // checker and tests nothing at run time.
  const community = useGatewayStore((state) => toCommunityView(state.communities[communityId]!))
  const { name, verified, memberCount, onlineCount } = community
  // The leading slot is drawn when the topbar context supplies something for it. Menu items come
  // from a function that reads the store when called, so they reflect the state at that moment and
  // not at the last render.
  return (
    <header className="qv-topbar is-compact chome-topbar">
      {leading && <div className="qv-topbar-lead">{leading}</div>}
      <CommunityIcon community={community} size={32} radius={10} />
      <div className="chome-topbar-text">
        <div className="chome-topbar-name">
          <span className="qv-t-label qv-truncate">{name}</span>
          {verified && <Verified size={14} />}
        </div>
        <div className="qv-t-caption qv-c-3 qv-truncate">
          {t('communities.members', { value: formatCount(memberCount) })} ·{' '}
          {t('communities.online', { value: formatCount(onlineCount) })}
        </div>
      </div>
      <Menu
        items={() => communityMenuItems(useGatewayStore.getState(), communityId, communityText, navigate, 'header')}
        align="end"
        label={t('community.menu')}
      >
        <IconButton icon="more" label={t('community.menu')} />
      </Menu>
    </header>
  )
}
