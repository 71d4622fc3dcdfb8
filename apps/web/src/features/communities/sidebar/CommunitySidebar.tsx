/*
 * Builds the navigation of one community, either as the sidebar or as the content of a page. Both
 * forms show page links above the channel tree; the sidebar adds the header, a banner for members
 * who are still pending, and the user panel. The parts get only the community's id and read what
 * they need from the gateway store themselves. Until the store knows the community, an empty busy
 * panel stands in, and the header relies on that.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Banner, Button, CommunityHeader, NavRow } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { openModal } from '../../../core/frame/shellStores'
import { useGatewayStore } from '../../../core/realtime/store'
import { toCommunityView } from '../../../core/realtime/views'
import { hasPage } from '../../../core/routes/pages'
import { usePlatformConfig } from '../../../core/server/platformConfig'
import { useVoiceMemberRequests } from '../../../core/voice/memberRequests'
import { communityMenuItems } from '../../../shell/menus/communityMenu'
import { SidebarUserPanel } from '../../../shell/SidebarUserPanel'
import { ChannelTree } from './ChannelTree'
import './sidebar.css'

interface CommunitySidebarProps {
  communityId: Snowflake
  /** `page` is the list alone, as the content of a page. */
  variant?: 'sidebar' | 'page'
}

/** The navigation of a community: its pages and its channels. */
export function CommunitySidebar({ communityId, variant = 'sidebar' }: CommunitySidebarProps) {
  const { t } = useTranslation('community')
  // Only the name is selected, so other changes of the community do not render the whole sidebar
  // again.
  const name = useGatewayStore((state) => state.communities[communityId]?.name)
  useVoiceMemberRequests(communityId)
  // Has to stay above both forms, because `Header` reads the community without checking that it
  // exists. It also stays below the hooks, whose order must not change.
  if (name === undefined) return <aside className="qv-panel shell-sidebar csb" aria-busy="true" />
  if (variant === 'page') {
    return (
      <nav className="csb csb--page" aria-label={t('sidebar.navLabel')}>
        <PageLinks communityId={communityId} isShort />
        <ChannelTree communityId={communityId} />
      </nav>
    )
  }
  return (
    <aside className="qv-panel shell-sidebar csb" aria-label={name}>
      <Header communityId={communityId} />
      <nav className="csb-nav" aria-label={t('sidebar.navLabel')}>
        <PageLinks communityId={communityId} />
      </nav>
      <hr className="qv-hr csb-line" />
      <PendingBanner communityId={communityId} />
      <ChannelTree communityId={communityId} />
      <SidebarUserPanel />
    </aside>
  )
}

function Header({ communityId }: { communityId: Snowflake }) {
  // The `!` holds because the parent renders this only once the community has a name in the store.
  const community = useGatewayStore((state) => toCommunityView(state.communities[communityId]!))
  const { t } = useTranslation('community')
  const navigate = useNavigate()
  // The menu items are built by a function from the store's state at the time of the call, not
  // from that of the last render.
  return (
    <CommunityHeader
      community={community}
      menuItems={() => communityMenuItems(useGatewayStore.getState(), communityId, t, navigate, 'header')}
    />
  )
}

/** The pages of the community that are no channels. Pages that are missing in a build are left out. */
function PageLinks({ communityId, isShort = false }: { communityId: Snowflake; isShort?: boolean }) {
  const { t } = useTranslation('shell')
  const { pathname } = useLocation()
  // Boards need both: the page in this build and the feature in the platform's configuration.
  const hasBoards = usePlatformConfig((config) => config.features.boards)
  const home = `/c/${communityId}`
  // Looked up once per mount. The answer is used for whichever community is shown, so the 0 only
  // fills the place of an id.
  const [pages] = useState(() => ({ events: hasPage('/c/0/events'), boards: hasPage('/c/0/boards') }))
  // Events and boards match by prefix, so `/c/5/events/8` still marks the events row. Home must
  // match exactly, as the other paths begin with it, and so must the channel list, as
  // `/c/5/channels/7` belongs to a channel.
  return (
    <>
      {!isShort && <NavRow icon="home" label={t('nav.communityHome')} href={home} active={pathname === home} />}
      {!isShort && pages.events && (
        <NavRow
          icon="calendar"
          label={t('nav.events')}
          href={`${home}/events`}
          active={pathname.startsWith(`${home}/events`)}
          meta={<EventCounts communityId={communityId} />}
        />
      )}
      {pages.boards && hasBoards && (
        <NavRow
          icon="grid"
          label={t('nav.boards')}
          href={`${home}/boards`}
          active={pathname.startsWith(`${home}/boards`)}
        />
      )}
      <NavRow
        icon="list"
        label={t('nav.browseChannels')}
        href={`${home}/channels`}
        active={pathname === `${home}/channels`}
      />
    </>
  )
}

function EventCounts({ communityId }: { communityId: Snowflake }) {
  const { t } = useTranslation('shell')
  const active = useGatewayStore((state) => state.communities[communityId]?.activeEventsCount) ?? 0
  const upcoming = useGatewayStore((state) => state.communities[communityId]?.upcomingEventsCount) ?? 0
  // With no events the row has no note at all. Running events take precedence: 2 active and 5
  // upcoming show only the 2.
  if (active === 0 && upcoming === 0) return null
  return (
    <span className="qv-t-caption qv-c-3">
      {active > 0 ? t('nav.eventsLive', { count: active }) : t('nav.eventsSoon', { count: upcoming })}
    </span>
  )
}

/** Members can write only after they have accepted the rules. */
function PendingBanner({ communityId }: { communityId: Snowflake }) {
  const { t } = useTranslation('community')
  const isPending = useGatewayStore((state) => state.communities[communityId]?.member.pending)
  // Also covers a community that is missing from the store, where the value is undefined.
  if (!isPending) return null
  // The button only opens the rules; the banner goes away when the store no longer has the member
  // as pending.
  return (
    <Banner
      tone="accent"
      icon="shield"
      className="csb-pending"
      action={
        <Button size="sm" onClick={() => openModal({ kind: 'rules', communityId })}>
          {t('rules.review')}
        </Button>
      }
    >
      {t('rules.pendingShort')}
    </Banner>
  )
}
