import type { CinemaOverview } from '@kelva/contract/staff/cinema'
import { formatStaffNumber, MISSING, StaffTile, useStaffI18n } from '../kit'
import { formatMeasure, formatShare, perSalonType } from './figures'

/** If more players than this are out of step, the number is marked. */
const DRIFT_SHARE_MAX = 0.05

export function CinemaTiles({ overview }: { overview: CinemaOverview }) {
  const { t, lang } = useStaffI18n()
  const { salons, durationMin, drift, showings, copyright } = overview
  const count = (value: number | null | undefined) => formatStaffNumber(value, lang)
  const share = (value: number | null) => formatShare(value, lang)
  // Accepts undefined as well as null, because perSalonType also calls it for salon types that
  // have no value in the record.
  const minutes = (value: number | null | undefined) => formatMeasure(value, t('cinema.min'), lang)
  // The text key is built from the type, so a new salon type needs its own text under
  // cinema.types.
  const typeName = (type: string) => t(`cinema.types.${type}`)
  const reports = {
    open: count(copyright.open),
    actioned: count(copyright.actioned),
    dismissed: count(copyright.dismissed),
  }
  return (
    <div className="staff-tiles" data-testid="cinema-tiles">
      <StaffTile
        label={t('cinema.salons')}
        value={count(salons.total)}
        hint={perSalonType(salons.byType, typeName, count)}
      />
      <StaffTile label={t('cinema.open')} value={count(salons.open)} />
      <StaffTile
        label={t('cinema.duration')}
        value={minutes(durationMin.average)}
        hint={perSalonType(durationMin.byType, typeName, minutes)}
      />
      <StaffTile
        label={t('cinema.drift')}
        value={formatMeasure(drift.averageMs, 'ms', lang)}
        hint={t('cinema.driftHint', { p95: formatMeasure(drift.p95Ms, 'ms', lang), sessions: count(drift.sessions) })}
      />
      <StaffTile
        label={t('cinema.over1s')}
        value={share(drift.over1sShare)}
        tone={(drift.over1sShare ?? 0) > DRIFT_SHARE_MAX ? 'warning' : undefined}
      />
      <StaffTile
        label={t('cinema.buffering')}
        value={formatMeasure(overview.bufferPausesPerHour, '', lang)}
        hint={t('cinema.bufferingHint')}
      />
      <StaffTile
        label={t('cinema.duoReturn')}
        value={share(overview.duoReturnShare)}
        hint={t('cinema.duoReturnHint')}
      />
      <StaffTile
        label={t('cinema.showings')}
        value={count(showings.count)}
        hint={t('cinema.showingsHint', {
          viewers: showings.averageViewers ?? MISSING,
          retention: share(showings.afterBreakRetention),
        })}
      />
      <StaffTile
        label={t('cinema.copyright')}
        value={count(copyright.total)}
        hint={t('cinema.copyrightHint', reports)}
        tone={copyright.open > 0 ? 'warning' : undefined}
      />
    </div>
  )
}
