/** The positions of the days, lines and labels of a trend chart. */

/** One day of a series. */
export interface TrendPoint {
  /** `2027-01-31`, the same day in every time zone. */
  day: string
  /** Null and undefined are a gap, not a zero. */
  value?: number | null
}

export const TREND_CHART_HEIGHT = 148
export const TREND_CHART_MARGINS = { top: 10, right: 10, bottom: 22, left: 44 } as const

const PLOT_HEIGHT = TREND_CHART_HEIGHT - TREND_CHART_MARGINS.top - TREND_CHART_MARGINS.bottom
/** The vertical position of zero. */
export const TREND_BASELINE = TREND_CHART_MARGINS.top + PLOT_HEIGHT
const PLOT_WIDTH_MIN = 40
const LABEL_SPACE = 72
const LABELS_MAX = 5

const STEPS = [1, 2, 2.5, 5, 10]
/** Sizes are shown in units up to terabytes. */
const LARGEST_UNIT = 1024 ** 4

/** Round values from zero to the maximum or a little above. */
export function niceTicks(maximum: number, steps = 3): number[] {
  if (!(maximum > 0)) return [0, 1]
  const rawStep = maximum / steps
  const power = 10 ** Math.floor(Math.log10(rawStep))
  const step = (STEPS.find((one) => one * power >= rawStep) ?? 10) * power
  const count = Math.ceil(maximum / step)
  // Sums of decimal numbers have rounding errors in their last digits, which labels would show.
  return Array.from({ length: count + 1 }, (_, index) => Number((index * step).toFixed(6)))
}

/** The same for sizes, with values that are round in the largest fitting unit. */
export function byteTicks(maximum: number): number[] {
  let unit = 1
  while (maximum / unit >= 1024 && unit < LARGEST_UNIT) unit *= 1024
  return niceTicks(maximum / unit).map((tick) => tick * unit)
}

export interface TrendScale {
  plotWidth: number
  /** The distance between two days. */
  step: number
  x: (index: number) => number
  y: (value: number) => number
}

export function trendScale(width: number, days: number, ticks: readonly number[]): TrendScale {
  const top = ticks.at(-1) ?? 1
  const plotWidth = Math.max(PLOT_WIDTH_MIN, width - TREND_CHART_MARGINS.left - TREND_CHART_MARGINS.right)
  const step = days > 1 ? plotWidth / (days - 1) : 0
  return {
    plotWidth,
    step,
    x: (index) => TREND_CHART_MARGINS.left + index * step,
    y: (value) => TREND_BASELINE - (value / top) * PLOT_HEIGHT,
  }
}

/** The line through the days, the area below it, and single days, for which a line would be invisible. */
export function trendPaths(points: readonly TrendPoint[], { x, y }: TrendScale) {
  let line = ''
  let area = ''
  const dots: { x: number; y: number }[] = []
  let run: string[] = []
  let runStart = 0

  const endRun = (end: number) => {
    if (run.length === 0) return
    const path = run.join('L')
    line += `M${path}`
    area += `M${x(runStart).toFixed(1)},${TREND_BASELINE}L${path}L${x(end).toFixed(1)},${TREND_BASELINE}Z`
    if (runStart === end) dots.push({ x: x(end), y: y(points[end]?.value ?? 0) })
    run = []
  }
  for (const [index, { value }] of points.entries()) {
    if (value == null) {
      endRun(index - 1)
      continue
    }
    if (run.length === 0) runStart = index
    run.push(`${x(index).toFixed(1)},${y(value).toFixed(1)}`)
  }
  endRun(points.length - 1)
  return { line, area, dots }
}

/** The days with a label below the chart, at equal distances. */
export function labelledDays(plotWidth: number, days: number): number[] {
  if (days < 2) return days === 1 ? [0] : []
  const count = Math.max(2, Math.min(LABELS_MAX, Math.floor(plotWidth / LABEL_SPACE)))
  return [...new Set(Array.from({ length: count }, (_, k) => Math.round((k * (days - 1)) / (count - 1))))]
}
