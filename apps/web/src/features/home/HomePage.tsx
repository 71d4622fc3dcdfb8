/*
 * Puts the home page together from one request for its data, which the parts below receive as
 * props. The page shows the sections, a failure with a retry button, or a skeleton. The friends'
 * activity stands beside the page or at its end, depending on the width. Data that is already
 * there is kept on screen when the connection is lost, with a banner that says so.
 */
import type { HomeData } from '@kelva/contract/home'
import { Banner, Button, EmptyState, useMediaQuery } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useGatewayStore } from '../../core/realtime/store'
import { OfflineState, StatusPageLink } from '../../core/routes/errorPages'
import { NotificationPermissionBanner } from '../../shell/NotificationPermissionBanner'
import { useHomeData } from './api'
import { HomeActiveFriends } from './HomeActiveFriends'
import { HomeAside } from './HomeAside'
import { HomeConversations } from './HomeConversations'
import { HomeHeader } from './HomeHeader'
import { HomeFriendFinder, HomeOnlineFriends } from './HomeOnlineFriends'
import { HomeAsideSkeleton, HomeSkeleton } from './HomeSkeletons'
import { HomeSuggestedCommunities } from './HomeSuggestedCommunities'
import { HomeUpcomingEvents } from './HomeUpcomingEvents'
import { useHomeLiveRefresh } from './liveRefresh'
import { useIsOffline } from './useIsOffline'
import { VerifyEmailBanner } from './VerifyEmailBanner'
import './home.css'

/** From this width on, the friends' activity is beside the page, otherwise at its end. */
const ASIDE_FROM_PX = 1181

/** The first page of the application: who is online, what is new and what comes next. */
export function HomePage() {
  const { t } = useTranslation('home')
  const home = useHomeData()
  useHomeLiveRefresh()
  const isOffline = useIsOffline()
  // An enlarged page has less room in the same window.
  const zoom = useGatewayStore((state) => state.settings?.zoom ?? 100) / 100
  // The limit grows with the zoom: at 100 percent it is 1181px, at 125 percent 1476.25px. Before
  // the settings arrive, 100 is assumed.
  const hasAside = useMediaQuery(`(min-width: ${ASIDE_FROM_PX * zoom}px)`)
  // Data outranks a failure. With data, a failed refresh changes nothing here, and being offline
  // only adds the banner.
  const { data } = home
  // After a failed request, the message stays while the next one runs.
  const hasFailed = !data && (isOffline || home.errorUpdateCount > 0)
  // `HomeAside` has two places, and `hasAside` picks one of them, so it is never drawn twice.
  // After a failure without data the side panel is left out as well, so that no skeleton waits
  // beside the message.
  return (
    <>
      <main className="qv-panel qv-panel--content qv-main home" aria-label={t('title')}>
        <div className="home-body">
          <VerifyEmailBanner />
          <NotificationPermissionBanner />
          {isOffline && data && (
            <Banner tone="warning" icon="wifi">
              {t('offlineStale')}
            </Banner>
          )}
          <HomeHeader data={data} isLoading={!data && !hasFailed} />
          {data ? (
            <HomeSections data={data} />
          ) : hasFailed ? (
            <HomeFailed isOffline={isOffline} isRetrying={home.isFetching} onRetry={() => void home.refetch()} />
          ) : (
            <HomeSkeleton />
          )}
          {data && !hasAside && <HomeAside data={data} />}
        </div>
      </main>
      {hasAside && !hasFailed && (
        <aside className="qv-panel home-aside" aria-label={t('aside.label')}>
          {data ? <HomeAside data={data} /> : <HomeAsideSkeleton />}
        </aside>
      )}
    </>
  )
}

function HomeSections({ data }: { data: HomeData }) {
  const { t } = useTranslation('home')
  const { state, conversations, active, upcomingEvents, suggestedCommunities } = data
  // True only if all four lists are empty. The events section is still drawn then, with its own
  // empty state, and the quiet line follows unless the person has no friends; they see the friend
  // finder instead.
  const isQuiet = [conversations, active, upcomingEvents, suggestedCommunities].every((list) => list.length === 0)
  return (
    <>
      {state.noFriends ? <HomeFriendFinder /> : <HomeOnlineFriends data={data} />}
      {conversations.length > 0 && <HomeConversations list={conversations} />}
      {active.length > 0 && <HomeActiveFriends data={data} />}
      <HomeUpcomingEvents list={upcomingEvents} />
      {suggestedCommunities.length > 0 && <HomeSuggestedCommunities data={data} />}
      {isQuiet && !state.noFriends && <p className="home-quiet qv-t-sm qv-c-3">{t('quiet')}</p>}
    </>
  )
}

interface HomeFailedProps {
  isOffline: boolean
  /**
   * True during any running request. It turns the button into its loading state.
   */
  isRetrying: boolean
  onRetry: () => void
}

function HomeFailed({ isOffline, isRetrying, onRetry }: HomeFailedProps) {
  const { t } = useTranslation('home')
  // Made once, because both messages below offer the same button.
  const retry = (
    <Button variant="secondary" icon="refresh" loading={isRetrying} onClick={onRetry}>
      {t('retry')}
    </Button>
  )
  // Being offline is checked first, so a server error is named only while there is a connection.
  if (isOffline) return <OfflineState action={retry} />
  return (
    <EmptyState
      kind="server-error"
      action={
        <>
          {retry}
          <StatusPageLink />
        </>
      }
    />
  )
}
