/*
 * Decides what a salon's address shows: a redirect to its channel, a waiting page, the room or the
 * threshold. The state of the door and the callbacks come from useSalonDoor, and the room and the
 * threshold hand their events back to it. The checks run in that order, so a salon closed by age
 * is left before its door matters.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Skeleton, Topbar } from '@kelva/ui'
import { Navigate, useParams } from 'react-router'
import { isClosedByAge } from '../../core/communities/ageRestriction'
import { useGatewayStore } from '../../core/realtime/store'
import { useAnsweredSwitch, usePlatformConfig } from '../../core/server/platformConfig'
import { useI18nNamespace } from '../../core/texts/i18n'
import { NotificationBell } from '../../shell/NotificationBell'
import { channelPath } from './channelPath'
import { SalonRoom } from './room/SalonRoom'
import { SalonThreshold } from './SalonThreshold'
import { useSalonStore } from './salonStore'
import { useSalonDoor } from './useSalonDoor'
import './salonPage.css'

/** A cinema salon: its door, and inside it the film and the people. */
export function SalonPage() {
  const { salonId = '' } = useParams()
  const meId = useGatewayStore((state) => state.me?.id ?? null)
  // Another user or salon changes the key, so React mounts a new child and no local state of the
  // previous one is carried over.
  return <OpenedSalon key={`${meId} ${salonId}`} salonId={salonId} meId={meId} />
}

function OpenedSalon({ salonId, meId }: { salonId: Snowflake; meId: Snowflake | null }) {
  const { t } = useI18nNamespace('cinema')
  const cinema = useAnsweredSwitch(usePlatformConfig((config) => config.features.cinema))
  const salon = useSalonStore((state) => state.salon)
  const { door, receive, join, leave } = useSalonDoor(salonId, meId)

  // The channel's page asks, or says why.
  if (salon && isClosedByAge(salon.channelId)) return <Navigate to={channelPath(salon)} replace />
  // An unknown switch has to wait here: below, everything but 'on' is shown as switched off.
  if (door.kind === 'loading' || cinema === 'unknown') {
    return (
      <main className="qv-panel qv-panel--content qv-main cin-door" aria-busy="true" aria-label={t('gate.loading')}>
        <Topbar icon="film" title={t('gate.title')} actions={<NotificationBell />} />
        <div className="cin-door-wait">
          <Skeleton w="100%" h={420} r="var(--radius-lg)" />
        </div>
      </main>
    )
  }
  if (cinema === 'on' && door.kind === 'room') return <SalonRoom salonId={salonId} onView={receive} onLeave={leave} />
  return <SalonThreshold door={cinema === 'on' ? door : null} onJoin={join} />
}
