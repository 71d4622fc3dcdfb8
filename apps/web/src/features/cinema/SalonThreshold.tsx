/*
 * Draws what stands in front of a salon while its room is not shown. The kind of the door selects
 * a notice, and all notices share one frame with the top bar. Only a gate offers to join; it runs
 * the callback handed in by the page and shows a failure in place of the description. Doors that
 * belong to a known salon offer a way back to its channel instead.
 */
import { CINEMA_LIMITS, type Salon, type SalonView } from '@kelva/contract/cinema'
import type { LocaleCode } from '@kelva/contract/records'
import { Button, EmptyState, type EmptyStateProps, Topbar } from '@kelva/ui'
import { useNavigate } from 'react-router'
import { useEventZone } from '../../core/events/eventTime'
import { actionErrorText } from '../../core/server/actionErrorText'
import { localeTag } from '../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../core/texts/i18n'
import { NotificationBell } from '../../shell/NotificationBell'
import { useSubmission } from '../../shell/parts/useSubmission'
import { channelPath } from './channelPath'
import { useSalonStore } from './salonStore'
import type { SalonDoor } from './useSalonDoor'

interface SalonThresholdProps {
  /** null while cinema salons are switched off. */
  door: SalonDoor | null
  onJoin: () => Promise<void>
}

/** What people see of a salon before they join, and the button to join where that is possible. */
export function SalonThreshold({ door, onJoin }: SalonThresholdProps) {
  const { t } = useI18nNamespace('cinema')
  const language = useLanguage()
  const zone = useEventZone()
  // Used for the way back when an ended door has no view of its own.
  const held = useSalonStore((state) => state.salon)

  switch (door?.kind) {
    // A null door, meaning that cinema is switched off, arrives here through the optional
    // chaining. Kinds not named in this switch end in the default case.
    case undefined:
      return <Notice kind="not-found" title={t('gate.offTitle')} description={t('gate.offBody')} />
    case 'ended': {
      const salon = door.view ?? held
      // Without a salon there is no channel to return to, so the notice has no button.
      const back = salon && <BackButton salon={salon} />
      return <Notice kind="no-events" title={t('gate.endedTitle')} description={t('gate.endedBody')} action={back} />
    }
    case 'scheduled':
      return (
        <Notice
          kind="no-events"
          title={door.view.name || t('gate.title')}
          description={t('gate.scheduled', { when: openingTime(door.view, language, zone) })}
          action={<BackButton salon={door.view} />}
        />
      )
    case 'gate':
      return <Gate view={door.view} onJoin={onJoin} />
    default:
      return <Notice kind="not-found" title={t('gate.missingTitle')} description={t('gate.missingBody')} />
  }
}

/**
 * The props are spread after the class name, so a `className` among them would replace the one set
 * here.
 */
function Notice(props: EmptyStateProps) {
  const { t } = useI18nNamespace('cinema')
  return (
    <main className="qv-panel qv-panel--content qv-main cin-door" aria-label={t('gate.title')}>
      <Topbar icon="film" title={t('gate.title')} actions={<NotificationBell />} />
      <EmptyState className="cin-door-notice" {...props} />
    </main>
  )
}

function BackButton({ salon }: { salon: Pick<Salon, 'communityId' | 'channelId'> }) {
  const { t } = useI18nNamespace('cinema')
  const navigate = useNavigate()
  return (
    <Button variant="secondary" onClick={() => navigate(channelPath(salon))}>
      {t('gate.back')}
    </Button>
  )
}

/** When the lobby of a planned showing opens; empty for one without an event. */
function openingTime({ event }: SalonView, language: LocaleCode, timeZone: string): string {
  if (!event) return ''
  // The lobby opens before the film by the lead in milliseconds. If the lead were 1800000, a start
  // at 20:00 would give 19:30.
  const opensAt = Date.parse(event.startsAt) - CINEMA_LIMITS.showingLobbyLeadMs
  // The text has a weekday but no date. With h23 midnight reads 00:00, and the zone is passed in
  // so that it need not be the browser's.
  const format = { weekday: 'long', hour: '2-digit', minute: '2-digit', hourCycle: 'h23', timeZone } as const
  return new Date(opensAt).toLocaleString(localeTag(language), format)
}

function Gate({ view, onJoin }: { view: SalonView; onJoin: () => Promise<void> }) {
  const { t } = useI18nNamespace('cinema')
  const { isSending, error, submit } = useSubmission((reason) => actionErrorText(reason, t('gate.failed')))
  // Full from equality on: 8 members of 8 disable the button, and so does a count above the limit.
  // An error from joining is shown before the text for a full salon.
  const isFull = view.memberCount >= view.maxMembers

  return (
    <Notice
      kind="no-events"
      title={view.name || t('gate.title')}
      description={error ?? (isFull ? t('gate.full') : t('gate.body', { count: view.memberCount }))}
      action={
        <Button icon="film" loading={isSending} disabled={isFull} onClick={() => void submit(onJoin)}>
          {t('gate.join')}
        </Button>
      }
    />
  )
}
