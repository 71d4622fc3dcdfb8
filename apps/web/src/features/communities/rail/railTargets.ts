/** Where a dragged rail entry would be placed: by the pointer's position, or place by place with the keyboard. */
import { normalizeRailLayout, type RailLayout, railEntries } from '@kelva/contract/railLayout'
import type { Snowflake } from '@kelva/contract/records'
import { applyRailDrop, parseRailKey, type RailDropTarget, railEntryKey, sameRailLayout } from './railMoves'

/** The outer quarters of an entry put the dragged one before or after it; the middle joins the two. */
const EDGE = 0.25
/** From the edge of an entry to the middle of the gap beside it. */
const LINE_OFFSET_PX = 5

/** The position of a rail entry, in window pixels. */
export interface RailRect {
  key: string
  /** The open folder in which the entry is shown. */
  folderId: Snowflake | null
  /** The button of an open folder. */
  open: boolean
  top: number
  bottom: number
  /** The middle. */
  x: number
  /** The edges of a folder with its open communities; for other entries their own edges. */
  blockTop: number
  blockBottom: number
}

const beforeKey = (before: string | null, folderId: Snowflake | null = null): RailDropTarget => ({
  kind: 'insert',
  folderId,
  before,
})

export function pickRailTarget(rects: readonly RailRect[], y: number, draggedKey: string): RailDropTarget {
  const topLevel = rects.filter((rect) => rect.folderId === null)
  if (topLevel.length === 0) return beforeKey(null)
  const membersOf = (folderId: Snowflake) => rects.filter((rect) => rect.folderId === folderId)

  if (parseRailKey(draggedKey).kind === 'folder') {
    const next = topLevel.find((rect) => {
      const last = rect.open ? membersOf(parseRailKey(rect.key).id).at(-1) : undefined
      return y < (rect.top + (last ?? rect).bottom) / 2
    })
    return beforeKey(next?.key ?? null)
  }

  const { rect, fraction } = rectAt(rects, y)
  const { kind, id } = parseRailKey(rect.key)
  if (rect.folderId !== null) {
    if (fraction < 0.5) return beforeKey(rect.key, rect.folderId)
    const members = membersOf(rect.folderId)
    return beforeKey(members[members.indexOf(rect) + 1]?.key ?? null, rect.folderId)
  }
  if (rect.open) return fraction < 0.5 ? beforeKey(rect.key) : beforeKey(membersOf(id)[0]?.key ?? null, id)
  if (fraction < EDGE) return beforeKey(rect.key)
  if (fraction > 1 - EDGE) return beforeKey(topLevel[topLevel.indexOf(rect) + 1]?.key ?? null)
  if (rect.key === draggedKey) return beforeKey(draggedKey)
  return kind === 'folder' ? { kind: 'into', folderId: id } : { kind: 'combine', communityId: id }
}

/** The entry at a height, or else the nearest one, and how far down in it the height is. */
function rectAt(rects: readonly RailRect[], y: number): { rect: RailRect; fraction: number } {
  const index = rects.findIndex((rect) => y <= rect.bottom)
  const rect = rects[index]
  if (!rect) return { rect: rects.at(-1)!, fraction: 1 }
  if (y >= rect.top) return { rect, fraction: (y - rect.top) / Math.max(1, rect.bottom - rect.top) }
  const above = rects[index - 1]
  return above && y - above.bottom < rect.top - y ? { rect: above, fraction: 1 } : { rect, fraction: 0 }
}

/** Every place that the arrow keys go through, and the index of the entry's present place. */
export function railKeyboardTargets(
  layout: RailLayout,
  openFolders: ReadonlySet<Snowflake>,
  draggedKey: string,
): { targets: RailDropTarget[]; start: number } {
  const dragged = parseRailKey(draggedKey)
  const places: RailDropTarget[] = []
  for (const entry of railEntries(layout)) {
    places.push(beforeKey(railEntryKey(entry)))
    if (dragged.kind === 'folder') continue
    if (entry.kind === 'community') {
      if (entry.id !== dragged.id) places.push({ kind: 'combine', communityId: entry.id })
      continue
    }
    const { id, communityIds } = entry.folder
    if (openFolders.has(id) || communityIds.includes(dragged.id)) {
      places.push(...communityIds.map((member) => beforeKey(`c:${member}`, id)), beforeKey(null, id))
    } else places.push({ kind: 'into', folderId: id })
  }
  places.push(beforeKey(null))

  const changes = places.map((target) => !staysInPlace(layout, draggedKey, target))
  const start = changes.indexOf(false)
  return {
    targets: places.filter((_, index) => changes[index] || index === start),
    start: Math.max(0, start),
  }
}

/** Whether a drop there would leave the rail as it is. */
export function staysInPlace(layout: RailLayout, key: string, target: RailDropTarget): boolean {
  return sameRailLayout(applyRailDrop(layout, key, target, '0'), normalizeRailLayout(layout))
}

/** Where the drop line is shown, in window pixels. Targets that join two entries have none. */
export function dropIndicatorPosition(
  rects: readonly RailRect[],
  target: RailDropTarget,
): { x: number; y: number } | null {
  if (target.kind !== 'insert') return null
  const { folderId, before } = target
  if (before !== null) {
    const rect = rects.find(({ key }) => key === before)
    return rect ? { x: rect.x, y: (folderId === null ? rect.blockTop : rect.top) - LINE_OFFSET_PX } : null
  }
  const last = rects.findLast((rect) => rect.folderId === folderId)
  return last ? { x: last.x, y: (folderId === null ? last.blockBottom : last.bottom) + LINE_OFFSET_PX } : null
}
