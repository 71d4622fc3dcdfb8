import type { LocaleCode } from '@kelva/contract/records'
import { memo, useId } from 'react'
import { formatTrendDay } from './trendDays'
import {
  labelledDays,
  TREND_BASELINE,
  TREND_CHART_MARGINS,
  type TrendPoint,
  type TrendScale,
  trendPaths,
} from './trendGeometry'

const DAY_LABEL_Y = 142
const VALUE_LABEL_X = TREND_CHART_MARGINS.left - 8
const LONE_DOT_RADIUS = 3

interface TrendDrawingProps {
  points: readonly TrendPoint[]
  scale: TrendScale
  ticks: readonly number[]
  axisFormat: (value: number) => string
  language: LocaleCode
}

/** Grid, labels and line: the parts that do not change while the pointer moves over the days. */
export const TrendDrawing = memo(function TrendDrawing(props: TrendDrawingProps) {
  const { points, scale, ticks, axisFormat, language } = props
  const fillId = useId()
  const { line, area, dots } = trendPaths(points, scale)
  const { left } = TREND_CHART_MARGINS
  return (
    <>
      {ticks.map((tick) => (
        <g key={tick}>
          <line
            className="staff-trend-grid"
            x1={left}
            x2={left + scale.plotWidth}
            y1={scale.y(tick)}
            y2={scale.y(tick)}
          />
          <text x={VALUE_LABEL_X} y={scale.y(tick)} dy="0.35em" textAnchor="end">
            {axisFormat(tick)}
          </text>
        </g>
      ))}
      {labelledDays(scale.plotWidth, points.length).map((index) => (
        <text key={index} x={scale.x(index)} y={DAY_LABEL_Y} textAnchor={anchorOf(index, points.length)}>
          {formatTrendDay(points[index]?.day ?? '', 'short', language)}
        </text>
      ))}
      {/* For the whole height of the plot, so that low lines have a faint background too. */}
      <linearGradient
        id={fillId}
        gradientUnits="userSpaceOnUse"
        x1="0"
        x2="0"
        y1={TREND_CHART_MARGINS.top}
        y2={TREND_BASELINE}
      >
        <stop offset="0" stopColor="currentColor" stopOpacity="0.32" />
        <stop offset="1" stopColor="currentColor" stopOpacity="0.04" />
      </linearGradient>
      <path d={area} fill={`url(#${fillId})`} />
      <path className="staff-trend-line" d={line} />
      {dots.map(({ x, y }) => (
        <circle key={x} cx={x} cy={y} r={LONE_DOT_RADIUS} fill="currentColor" />
      ))}
    </>
  )
})

/** The first and last labels end at the edges of the plot. */
function anchorOf(index: number, days: number): 'start' | 'middle' | 'end' {
  if (index === 0) return 'start'
  return index === days - 1 ? 'end' : 'middle'
}
