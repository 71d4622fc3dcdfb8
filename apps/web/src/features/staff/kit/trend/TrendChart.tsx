import { type KeyboardEvent, type PointerEvent, useId, useMemo, useState } from 'react'
import { MISSING } from '../formats'
import { StaffTable } from '../StaffTable'
import { useStaffI18n } from '../texts'
import { TrendDrawing } from './TrendDrawing'
import { formatTrendDay } from './trendDays'
import {
  niceTicks,
  TREND_BASELINE,
  TREND_CHART_HEIGHT,
  TREND_CHART_MARGINS,
  type TrendPoint,
  trendScale,
} from './trendGeometry'
import { useElementWidth } from './useElementWidth'
import './trendChart.css'

const MARKER_RADIUS = 4.5
/** Half of a tooltip's greatest width: its middle keeps this distance from both sides. */
const TOOLTIP_ROOM = 70
const TOOLTIP_GAP = 12

type Format = (value: number | null | undefined) => string

export interface TrendChartProps {
  title: string
  /** One for each day, the oldest first. */
  points: readonly TrendPoint[]
  /** Also formats a missing value. */
  format: Format
  /** For the labels of the value axis, which have little room. */
  axisFormat?: Format
  /** Shown beside the title, for example a total. */
  headline?: string
  /** The scale goes at least up to this value, so that charts with the same one can be compared. */
  yMax?: number
  /** The values of the grid lines, from zero to the maximum or above: `niceTicks`, or `byteTicks` for sizes. */
  tickFor?: (maximum: number) => readonly number[]
  testId?: string
}

/** A daily series as a line. Its days can be read by pointer, keyboard and screen reader. */
export function TrendChart(props: TrendChartProps) {
  const { title, points, format, axisFormat = format, headline, yMax = 0, tickFor = niceTicks, testId } = props
  const { t, lang } = useStaffI18n()
  const titleId = useId()
  const keysId = useId()
  const [plot, width] = useElementWidth<HTMLDivElement>()
  const [chosen, setChosen] = useState<number | null>(null)

  const highest = points.reduce<number | undefined>(
    (most, { value }) => (value == null || (most !== undefined && most >= value) ? most : value),
    undefined,
  )
  const ticks = useMemo(() => tickFor(Math.max(yMax, highest ?? 0)), [tickFor, yMax, highest])
  const scale = useMemo(() => trendScale(width, points.length, ticks), [width, points.length, ticks])

  const last = points.length - 1
  // The series may be shorter by now.
  const active = chosen === null ? -1 : Math.min(chosen, last)
  const activePoint = points[active]
  const activeDay = activePoint && formatTrendDay(activePoint.day, 'full', lang)
  const activeValue =
    activePoint && (activePoint.value == null ? t('overview.chart.noData') : format(activePoint.value))

  const choose = (index: number) => setChosen(Math.max(0, Math.min(last, index)))

  function follow({ currentTarget, clientX }: PointerEvent) {
    const box = currentTarget.getBoundingClientRect()
    const x = ((clientX - box.left) / (box.width || 1)) * width
    choose(Math.round((x - TREND_CHART_MARGINS.left) / (scale.step || 1)))
  }

  function walk(event: KeyboardEvent) {
    if (event.altKey || event.ctrlKey || event.metaKey) return
    if (event.key === 'Escape') return setChosen(null)
    const from = activePoint ? active : last
    const target = { ArrowLeft: from - 1, ArrowRight: from + 1, Home: 0, End: last }[event.key]
    if (target === undefined) return
    event.preventDefault()
    choose(target)
  }

  return (
    <figure className="staff-trend" aria-labelledby={titleId} data-testid={testId}>
      <figcaption className="staff-trend-caption">
        <span id={titleId} className="qv-t-label">
          {title}
        </span>
        {headline && <span className="qv-t-sm qv-c-3">{headline}</span>}
      </figcaption>
      <div
        ref={plot}
        role="group"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys move along its days
        tabIndex={0}
        className="staff-trend-plot"
        aria-label={t('overview.chart.summary', {
          title,
          days: points.length,
          max: format(highest),
          last: format(points.at(-1)?.value),
        })}
        aria-describedby={keysId}
        onPointerMove={follow}
        onPointerDown={follow}
        onPointerUp={({ currentTarget, pointerType }) => {
          // A touch ends before its tap focuses this element; without the focus the selected day would disappear.
          if (pointerType !== 'mouse') currentTarget.focus({ preventScroll: true, focusVisible: false })
        }}
        onPointerLeave={({ currentTarget }) => {
          if (document.activeElement !== currentTarget) setChosen(null)
        }}
        onFocus={() => setChosen((current) => current ?? last)}
        onBlur={() => setChosen(null)}
        onKeyDown={walk}
      >
        <svg aria-hidden="true" width="100%" height={TREND_CHART_HEIGHT}>
          <TrendDrawing points={points} scale={scale} ticks={ticks} axisFormat={axisFormat} language={lang} />
          {activePoint && (
            <line
              className="staff-trend-cross"
              x1={scale.x(active)}
              x2={scale.x(active)}
              y1={TREND_CHART_MARGINS.top}
              y2={TREND_BASELINE}
            />
          )}
          {activePoint?.value != null && (
            <circle
              className="staff-trend-marker"
              cx={scale.x(active)}
              cy={scale.y(activePoint.value)}
              r={MARKER_RADIUS}
            />
          )}
        </svg>
        {activePoint && (
          <span
            className="staff-trend-tooltip"
            aria-hidden="true"
            style={{
              left: Math.max(TOOLTIP_ROOM, Math.min(width - TOOLTIP_ROOM, scale.x(active))),
              top:
                activePoint.value == null
                  ? TREND_CHART_MARGINS.top
                  : Math.max(0, scale.y(activePoint.value) - TOOLTIP_GAP),
            }}
          >
            <span className="qv-t-caption qv-c-3">{activeDay}</span>
            <strong className="qv-t-label">{activeValue}</strong>
          </span>
        )}
        <span id={keysId} className="qv-sr">
          {t('overview.chart.keys')}
        </span>
        <span className="qv-sr" aria-live="polite">
          {activePoint && `${activeDay}: ${activeValue}`}
        </span>
      </div>
      <TrendTable title={title} points={points} format={format} />
    </figure>
  )
}

/** The same numbers as a table, newest first. It is rendered only when somebody opens it. */
function TrendTable({ title, points, format }: Pick<TrendChartProps, 'title' | 'points' | 'format'>) {
  const { t, lang } = useStaffI18n()
  const [isOpen, setIsOpen] = useState(false)
  return (
    <details className="staff-trend-details" onToggle={(event) => setIsOpen(event.currentTarget.open)}>
      <summary>{t('overview.chart.table')}</summary>
      {isOpen && (
        <StaffTable label={title} columns={[{ label: t('overview.chart.day') }, { label: title, numeric: true }]}>
          {points.toReversed().map(({ day, value }) => (
            <tr key={day}>
              <td>{formatTrendDay(day, 'full', lang)}</td>
              <td className="is-numeric">{value == null ? MISSING : format(value)}</td>
            </tr>
          ))}
        </StaffTable>
      )}
    </details>
  )
}
