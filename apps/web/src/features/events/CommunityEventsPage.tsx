/*
 * Shows one community's events at an address that names the community and, if one is open, the
 * event. The outer component resolves the community from the gateway store and falls back to a
 * busy or no-access page while it is not there. The inner one joins the browser and the aside
 * through the address: selecting an event navigates, the new `eventId` comes back as a parameter,
 * and both parts follow it. No selection is kept in component state.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, EmptyState, Topbar } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { Link, useLocation, useNavigate, useParams } from 'react-router'
import { openEventModal } from '../../core/frame/shellStores'
import { hasCommunityPermission } from '../../core/realtime/permissions'
import { type GatewayState, useGatewayStore } from '../../core/realtime/store'
import { useCloseTo } from '../../core/routes/useAddress'
import { NotificationBell } from '../../shell/NotificationBell'
import { EventBrowser } from './browser/EventBrowser'
import { useEventViews } from './browser/eventViews'
import { EventAside } from './EventAside'
import '@kelva/ui/components/Button/Button.css'
import '../../shell/shell.css'

/**
 * Membership must be known and no longer pending: for an unknown community the optional chain
 * gives undefined, which is not `false`, so the answer is no. After that either of the two
 * permissions is enough.
 */
const canCreateEvents = (state: GatewayState, communityId: Snowflake): boolean =>
  state.communities[communityId]?.member.pending === false &&
  (hasCommunityPermission(state, communityId, 'CREATE_EVENTS') ||
    hasCommunityPermission(state, communityId, 'MANAGE_EVENTS'))

/** The events of one community; the address names the one that is open beside them. */
export function CommunityEventsPage() {
  // Without an event in the address `eventId` is null, which keeps the aside closed.
  const { communityId = '', eventId = null } = useParams()
  const name = useGatewayStore((state) => state.communities[communityId]?.name)
  if (name === undefined) return <NoEventsHere />
  // The key remounts everything on a change of community, so the chosen types and other local
  // state do not carry over.
  return <CommunityEvents key={communityId} communityId={communityId} name={name} eventId={eventId} />
}

/** Shown while the community is unknown: it is still loading, or this person has no access. */
function NoEventsHere() {
  const { t } = useTranslation('events')
  // Before the gateway is ready a missing community proves nothing, so the page stays busy instead
  // of denying access.
  const isReady = useGatewayStore((state) => state.ready)
  if (!isReady) return <main className="qv-panel qv-panel--content qv-main" aria-busy="true" />
  return (
    <main className="qv-panel qv-panel--content qv-main shell-center">
      <EmptyState
        kind="no-permission"
        headingLevel={1}
        action={
          <Link to="/events" className="qv-btn qv-btn--secondary">
            {t('title')}
          </Link>
        }
      />
    </main>
  )
}

interface CommunityEventsProps {
  communityId: Snowflake
  name: string
  eventId: Snowflake | null
}

/**
 * Opening the first event adds a history entry, while going from one open event to another
 * replaces it, so Back does not step through each event looked at. Selecting the event that is
 * already open does nothing.
 */
function CommunityEvents({ communityId, name, eventId }: CommunityEventsProps) {
  const { t } = useTranslation('events')
  const navigate = useNavigate()
  const { search } = useLocation()
  const canCreate = useGatewayStore((state) => canCreateEvents(state, communityId))
  const page = `/c/${communityId}/events`
  const closeTo = useCloseTo()
  // The query string is kept on closing, as it is on selecting. Closing and deleting both end
  // here.
  const close = () => closeTo(page + search)
  const title = t('communityTitle', { name })
  return (
    <>
      <main className="qv-panel qv-panel--content qv-main" aria-label={title}>
        <Topbar icon="calendar" title={title} description={t('communityLead')} actions={<NotificationBell />} />
        <EventBrowser
          {...useEventViews()}
          communityId={communityId}
          selectedId={eventId}
          onSelect={({ id }) => id !== eventId && navigate(`${page}/${id}${search}`, { replace: eventId !== null })}
          extra={
            canCreate && (
              <Button size="sm" icon="plus" onClick={() => openEventModal({ kind: 'create', communityId })}>
                {t('create')}
              </Button>
            )
          }
        />
      </main>
      <EventAside eventId={eventId} onClose={close} onDeleted={close} />
    </>
  )
}
