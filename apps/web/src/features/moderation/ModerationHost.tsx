/*
 * Listens to gateway news for moderators and turns it into two kinds of notice: a toast for a new
 * report and a stack of cards for raid alerts. Alerts are kept in local state, at most one for
 * each community, and are changed both by events and by the cards' own buttons. While mounted, it
 * also lends the router's navigation to the moderation links.
 */
import type { RaidAlert, Report } from '@kelva/contract/moderation'
import type { IsoTime, Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useCallback, useEffect, useRef, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { moderationPath, setModerationNavigator } from '../../core/communities/moderationLinks'
import { onNews } from '../../core/gateway/gateway'
import { useGatewayStore } from '../../core/realtime/store'
import { queryClient } from '../../core/server/queryClient'
import { useI18nNamespace } from '../../core/texts/i18n'
import { moderationKeys } from './keys'
import { RaidAlertCard } from './RaidAlertCard'
import './moderationHost.css'

/** A community shows at most one notice of new reports in this time. */
const REPORT_TOAST_INTERVAL_MS = 20_000

/** Informs moderators about new reports on every page, and shows raid alerts. */
export function ModerationHost() {
  const navigate = useNavigate()
  const tellOfReport = useReportToast()
  const { alerts, setPause, close } = useRaidAlerts()

  useEffect(() => {
    setModerationNavigator((path, options) => void navigate(path, options))
    return () => setModerationNavigator(null)
  }, [navigate])

  // The subscription below is made once, but the callback is new with each render and knows the
  // current page and language. Reading it through the ref avoids both an outdated callback and
  // subscribing again.
  const latest = useRef(tellOfReport)
  useEffect(() => {
    latest.current = tellOfReport
  })
  useEffect(() => onNews({ REPORT_CREATE: (report) => latest.current(report) }), [])

  return (
    alerts.length > 0 && (
      <div className="mod-raid-stack">
        {alerts.map((alert) => (
          <RaidAlertCard
            key={alert.communityId}
            alert={alert}
            onPause={(until) => setPause(alert.communityId, until)}
            onClose={() => close(alert)}
          />
        ))}
      </div>
    )
  )
}

/** The newest alert of each community. */
function useRaidAlerts() {
  const [alerts, setAlerts] = useState<RaidAlert[]>([])

  // Stable, so that the effect below does not subscribe anew on each render. A community without
  // an alert is left alone.
  const setPause = useCallback(
    (communityId: Snowflake, invitesPausedUntil: IsoTime | null) =>
      setAlerts((current) =>
        current.map((one) => (one.communityId === communityId ? { ...one, invitesPausedUntil } : one)),
      ),
    [],
  )
  useEffect(
    () =>
      onNews({
        RAID_ALERT(alert) {
          // Cards are keyed and replaced by community, so an alert without one has no place here.
          if (!alert.communityId) return
          // The older alert is dropped and the new one goes to the end of the stack.
          setAlerts((current) => [...current.filter((one) => one.communityId !== alert.communityId), alert])
          void queryClient.invalidateQueries({ queryKey: moderationKeys.summary(alert.communityId) })
        },
        // Another manager may have paused invites for longer than the card would.
        SAFETY_UPDATE: ({ communityId, invitesPausedUntil }) => setPause(communityId, invitesPausedUntil),
      }),
    [setPause],
  )
  // Compared by identity: if a newer alert has taken the place of this one, it stays.
  const close = (alert: RaidAlert) => setAlerts((current) => current.filter((one) => one !== alert))
  return { alerts, setPause, close }
}

function useReportToast(): (report: Report) => void {
  const { t } = useI18nNamespace('moderation')
  const { toast } = useToast()
  const navigate = useNavigate()
  const { pathname } = useLocation()
  // A ref, since noting the time of a notice need not render anything.
  const toldAt = useRef(new Map<Snowflake, number>())

  return ({ id, communityId, reporterId, reason, severity }) => {
    const { me, communities } = useGatewayStore.getState()
    // Nobody is told of their own report, nor while already looking at this community's moderation
    // pages.
    if (!communityId || reporterId === me?.id || pathname.startsWith(`/c/${communityId}/settings/moderation`)) return
    const now = Date.now()
    // A community's first report always passes. After a notice at 0 s, one at 15 s is silent and
    // does not extend the wait, so one at 20 s is shown.
    if (now - (toldAt.current.get(communityId) ?? Number.NEGATIVE_INFINITY) < REPORT_TOAST_INTERVAL_MS) return
    toldAt.current.set(communityId, now)
    toast({
      id: `mod-report-${communityId}`,
      tone: 'info',
      icon: 'report',
      title: t('toast.newReport', { reason: t(`reasons.${reason}.label`) }),
      sub: t('toast.newReportSub', {
        community: communities[communityId]?.name ?? '',
        severity: t(`severity.${severity}`),
      }),
      action: {
        label: t('toast.view'),
        // `location` is the browser's own here, read at the click, so the way back leads to the
        // page the person is on by then.
        onClick: () =>
          void navigate(moderationPath(communityId, { report: id }), { state: { backTo: location.pathname } }),
      },
    })
  }
}
