/** The positions in the emoji grid, so that only visible rows need to be rendered. */
import type { EmojiItem } from './emojiItems'

export const COLUMNS = 9
export const HEADER_HEIGHT = 30
export const ROW_HEIGHT = 40
/** Rows drawn above the view, and pixels below it. */
const ROWS_ABOVE = 4
const PIXELS_BELOW = 160

export interface GridRow {
  kind: 'header' | 'emoji'
  /** Index of its section. */
  section: number
  top: number
  /** Position of its first emoji among all shown ones. */
  start: number
  count: number
}

export interface GridLayout {
  rows: readonly GridRow[]
  /** All shown emoji in order; one that is in two sections is here twice. */
  emojis: readonly EmojiItem[]
  /** For each position, the index of its row. */
  rowOf: readonly number[]
  sectionTops: readonly number[]
  height: number
}

export function layOutGrid(sections: readonly { emojis: readonly EmojiItem[] }[]): GridLayout {
  const rows: GridRow[] = []
  const emojis: EmojiItem[] = []
  const rowOf: number[] = []
  const sectionTops: number[] = []
  let height = 0
  sections.forEach((section, index) => {
    sectionTops.push(height)
    rows.push({ kind: 'header', section: index, top: height, start: emojis.length, count: 0 })
    height += HEADER_HEIGHT
    for (let first = 0; first < section.emojis.length; first += COLUMNS) {
      const inRow = section.emojis.slice(first, first + COLUMNS)
      for (const emoji of inRow) {
        rowOf.push(rows.length)
        emojis.push(emoji)
      }
      rows.push({
        kind: 'emoji',
        section: index,
        top: height,
        start: emojis.length - inRow.length,
        count: inRow.length,
      })
      height += ROW_HEIGHT
    }
  })
  return { rows, emojis, rowOf, sectionTops, height }
}

/** The index of the last row that begins at or above an offset. */
export function rowAt({ rows }: GridLayout, offset: number): number {
  let low = 0
  let high = rows.length - 1
  while (low < high) {
    const middle = Math.ceil((low + high) / 2)
    if (rows[middle]!.top <= offset) low = middle
    else high = middle - 1
  }
  return low
}

export function rowsInView(layout: GridLayout, offset: number, viewHeight: number): readonly GridRow[] {
  const first = Math.max(0, rowAt(layout, offset) - ROWS_ABOVE)
  return layout.rows.slice(first, rowAt(layout, offset + viewHeight + PIXELS_BELOW) + 1)
}

/** The new position after an arrow key; null means none. */
export function moveInGrid(layout: GridLayout, active: number | null, key: string): number | null {
  const { rows, emojis, rowOf } = layout
  if (emojis.length === 0) return null
  if (active === null) return 0
  if (key === 'ArrowRight') return Math.min(active + 1, emojis.length - 1)
  if (key === 'ArrowLeft') return Math.max(active - 1, 0)
  const step = key === 'ArrowDown' ? 1 : -1
  const from = rowOf[active]!
  let to = from + step
  while (rows[to]?.kind === 'header') to += step
  const row = rows[to]
  return row ? row.start + Math.min(active - rows[from]!.start, row.count - 1) : active
}

/** Where to scroll so that an emoji is in view, below its section's label. */
export function offsetToShow(layout: GridLayout, position: number, offset: number, viewHeight: number): number {
  const { top } = layout.rows[layout.rowOf[position]!]!
  if (top < offset + HEADER_HEIGHT) return Math.max(0, top - HEADER_HEIGHT)
  return Math.max(offset, top + ROW_HEIGHT - viewHeight)
}
