/*
 * Draws the daily series of the overview as line charts, or a banner when no day holds a value.
 * MetricChart takes the points from the series and picks a headline, either the range's total from
 * the KPIs or the latest known point. The three charts of active people share one scale, the
 * others set none.
 */
import type { StaffOverview } from '@kelva/contract/staff/overview'
import { Banner } from '@kelva/ui'
import { useMemo } from 'react'
import { byteTicks, TrendChart, useStaffI18n } from '../kit'
import { BYTE_METRICS, formatAxisNumber, formatMetric, seriesPoints } from './metrics'

/**
 * Used both for the common maximum and for drawing the charts, so the scale covers exactly the
 * metrics shown.
 */
const ACTIVE_PEOPLE = ['users.active', 'users.wau', 'users.mau'] as const
/** The server counts in seconds. */
const MINUTES = 1 / 60

/** The days of the range as line charts. */
export function StaffTrends({ overview }: { overview: StaffOverview }) {
  const { t } = useStaffI18n()
  const { series, range } = overview
  // The series can have days whose values are empty, so its length alone doesn't tell whether
  // there is something to draw.
  const hasValues = series.some(({ values }) => Object.keys(values).length > 0)
  // One maximum makes the heights comparable: with peaks of 40, 120 and 300, all three charts
  // reach to 300. The leading 0 keeps an empty series from giving -Infinity, and a missing value
  // counts as 0.
  const mostActive = useMemo(
    () => Math.max(0, ...series.flatMap(({ values }) => ACTIVE_PEOPLE.map((metric) => values[metric] ?? 0))),
    [series],
  )
  return (
    <section className="staff-overview-block" aria-labelledby="staff-trends-title">
      <h2 id="staff-trends-title" className="qv-t-h3">
        {t('overview.trends.title', { days: range })}
      </h2>
      {hasValues ? (
        <>
          <div className="staff-charts is-wide">
            <MetricChart overview={overview} metric="users.new" headline="total" />
            <MetricChart overview={overview} metric="messages.new" headline="total" />
          </div>
          <section className="staff-overview-block" aria-labelledby="staff-active-title">
            <div>
              <h3 id="staff-active-title" className="qv-t-label">
                {t('overview.trends.active')}
              </h3>
              <p className="qv-t-sm qv-c-3">{t('overview.trends.activeLead')}</p>
            </div>
            <div className="staff-charts">
              {ACTIVE_PEOPLE.map((metric) => (
                <MetricChart key={metric} overview={overview} metric={metric} headline="latest" yMax={mostActive} />
              ))}
            </div>
          </section>
          <div className="staff-charts is-wide">
            <MetricChart
              overview={overview}
              metric="voice.minutes"
              source="voice.seconds"
              factor={MINUTES}
              headline="total"
            />
            <MetricChart overview={overview} metric="communities.new" headline="total" />
            <MetricChart overview={overview} metric="uploads.bytes" headline="total" />
            <MetricChart overview={overview} metric="storage.bytes" headline="latest" />
          </div>
        </>
      ) : (
        <Banner icon="info">{t('overview.trends.empty')}</Banner>
      )}
    </section>
  )
}

interface MetricChartProps {
  overview: StaffOverview
  /** The key of the chart's name, and of its days unless `source` names another metric. */
  metric: string
  /**
   * Names the metric to read the days from when it differs from the one in the title, as with
   * minutes drawn from seconds.
   */
  source?: string
  /**
   * Converts the source's unit: with 1/60, 600 seconds become 10 minutes.
   */
  factor?: number
  headline: 'total' | 'latest'
  yMax?: number
}

function MetricChart({ overview, metric, source = metric, factor, headline, yMax }: MetricChartProps) {
  const { t, lang } = useStaffI18n()
  // The factor must be a stable number such as the module's constant, so that the points are
  // rebuilt only when the data or the source changes.
  const points = useMemo(() => seriesPoints(overview, source, factor), [overview, source, factor])
  // Looks at metric, not source, because the formatting follows the unit on display.
  const isBytes = BYTE_METRICS.has(metric)
  const format = (value: number | null | undefined) => formatMetric(metric, value, lang)
  // A total isn't summed from the points but read from the KPI of the same name, so a chart
  // without such a KPI gets no headline. The latest value skips trailing days without data; the
  // loose null check lets 0 count as a value.
  const value =
    headline === 'total'
      ? overview.kpis.find((kpi) => kpi.metric === metric)?.value
      : points.findLast((point) => point.value != null)?.value
  return (
    <TrendChart
      title={t(`metrics.${metric}`)}
      points={points}
      format={format}
      axisFormat={isBytes ? format : (tick) => formatAxisNumber(tick, lang)}
      tickFor={isBytes ? byteTicks : undefined}
      headline={value == null ? undefined : t(`overview.trends.${headline}`, { value: format(value) })}
      yMax={yMax}
      testId={`staff-trend-${metric}`}
    />
  )
}
