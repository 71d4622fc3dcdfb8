/** Brings a list of levels to another length: a bar is the mean of the levels that fall into it. */
export function resampleLevels(levels: readonly number[], count: number): number[] {
  if (levels.length === 0 || count <= 0) return []
  if (levels.length === count) return [...levels]
  return Array.from({ length: count }, (_, bar) => {
    const start = Math.floor((bar * levels.length) / count)
    const end = Math.max(start + 1, Math.floor(((bar + 1) * levels.length) / count))
    const part = levels.slice(start, end)
    return part.reduce((sum, level) => sum + level, 0) / part.length
  })
}

/** The height of a bar in pixels; silence still shows. */
export function barHeight(level: number, full: number): number {
  return Math.max(3, Math.round(Math.min(1, level) * full))
}
