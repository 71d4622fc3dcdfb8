/*
 * Shows the number of people online now, followed by one tile for each KPI in the order the
 * overview gives them. Each KPI tile formats its own value and hands the comparison with the time
 * before to KpiChange, which fills the tile's hint.
 */
import type { StaffKpi, StaffOverview } from '@kelva/contract/staff/overview'
import { Icon } from '@kelva/ui'
import { formatStaffNumber, StaffTile, useStaffI18n } from '../kit'
import { formatMetric, formatShare, kpiChange } from './metrics'

/** The main numbers, each with its change. */
export function StaffKpiTiles({ overview }: { overview: StaffOverview }) {
  const { t, lang } = useStaffI18n()
  // Without an activitySince date, a note about missing activity appears below the tiles.
  const { range, live, kpis, activitySince } = overview
  return (
    <section className="staff-overview-block" aria-labelledby="staff-kpis-title">
      <h2 id="staff-kpis-title" className="qv-t-h3">
        {t('overview.kpis.title', { count: range })}
      </h2>
      <div className="staff-tiles">
        <StaffTile
          label={t('overview.kpis.online')}
          value={formatStaffNumber(live.online, lang)}
          hint={t('overview.kpis.onlineHint')}
          testId="staff-online"
        />
        {kpis.map((kpi) => (
          <StaffKpiTile key={kpi.metric} kpi={kpi} range={range} />
        ))}
      </div>
      {!activitySince && <p className="qv-t-caption qv-c-3">{t('overview.kpis.noActivity')}</p>}
    </section>
  )
}

function StaffKpiTile({ kpi, range }: { kpi: StaffKpi; range: number }) {
  const { t, lang } = useStaffI18n()
  const { metric, value, kind } = kpi
  // A metric that has no translation yet shows its raw key.
  const label = t(`metrics.${metric}`, { defaultValue: metric })
  return (
    <StaffTile
      label={kind === 'average' ? `${label} · ${t('overview.kpis.average')}` : label}
      value={formatMetric(metric, value, lang)}
      hint={<KpiChange kpi={kpi} range={range} />}
      testId={`staff-kpi-${metric}`}
    />
  )
}

function KpiChange({ kpi, range }: { kpi: StaffKpi; range: number }) {
  const { t, lang } = useStaffI18n()
  const change = kpiChange(kpi)
  // The other kinds, such as 'noPrevious', 'same' and 'wasZero', double as translation keys, so a
  // new kind needs a text of the same name.
  if (change.kind !== 'changed') return t(`overview.kpis.${change.kind}`)
  // Direction and judgement are independent: more reports point up but are 'bad'. A null judgement
  // adds no class, as for storage growth.
  const { isUp, share, judgement } = change
  return (
    <>
      <span className={`staff-change ${judgement ? `is-${judgement}` : ''}`}>
        <Icon name={isUp ? 'chevron-up' : 'chevron-down'} size={12} stroke={2.5} />
        <span className="qv-sr">{`${t(isUp ? 'overview.kpis.up' : 'overview.kpis.down')} `}</span>
        {formatShare(share, lang, 1)}
      </span>{' '}
      {t('overview.kpis.versus', { count: range })}
    </>
  )
}
