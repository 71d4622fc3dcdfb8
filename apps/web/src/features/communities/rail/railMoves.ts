/** How one change affects the communities and folders of the rail. These functions neither read nor save anything. */

import {
  normalizeRailLayout,
  type RailEntry,
  type RailLayout,
  railEntries,
  railLayoutFromEntries,
} from '@kelva/contract/railLayout'
import type { Snowflake } from '@kelva/contract/records'
import { snowflakeFromTime } from '@kelva/contract/snowflake'

/** The limit of an identifier's 22 low bits, which contain no time. */
const RANDOM_LIMIT = 2 ** 22 - 1

/** Where a moved entry is to be placed. */
export type RailDropTarget =
  /** Before an entry, or at the end of the top level or of the folder. */
  | { kind: 'insert'; folderId: Snowflake | null; before: string | null }
  /** At the end of a folder. */
  | { kind: 'into'; folderId: Snowflake }
  /** In a new folder, together with a community of the top level. */
  | { kind: 'combine'; communityId: Snowflake }

/** "c:" or "f:" and an identifier: the key of an entry in the list and while dragging. */
export const railEntryKey = (entry: RailEntry): string =>
  entry.kind === 'folder' ? `f:${entry.folder.id}` : `c:${entry.id}`

export const parseRailKey = (key: string): { kind: RailEntry['kind']; id: Snowflake } => ({
  kind: key.startsWith('f:') ? 'folder' : 'community',
  id: key.slice(2),
})

const sameList = <T>(a: readonly T[], b: readonly T[], same: (a: T, b: T) => boolean = Object.is) =>
  a.length === b.length && a.every((item, index) => same(item, b[index] as T))

/** Whether two normalised layouts look the same in the rail. */
export const sameRailLayout = (a: RailLayout, b: RailLayout): boolean =>
  sameList(a.order, b.order) &&
  sameList(
    a.folders,
    b.folders,
    (one, other) =>
      one.id === other.id &&
      one.name === other.name &&
      one.color === other.color &&
      sameList(one.communityIds, other.communityIds),
  )

/** An identifier that no folder of the layout has. */
export function newFolderId({ folders }: RailLayout): Snowflake {
  const now = snowflakeFromTime(Date.now())
  for (;;) {
    const id = String(now | BigInt(Math.floor(Math.random() * RANDOM_LIMIT)))
    if (!folders.some((folder) => folder.id === id)) return id
  }
}

function withItem<T>(list: readonly T[], item: T, index: number): T[] {
  return index < 0 ? [...list, item] : list.toSpliced(index, 0, item)
}

/**
 * The layout after a drop. An impossible drop, such as a folder into a folder, changes nothing. `createdFolderId` is
 * the id of the folder that a combination creates.
 */
export function applyRailDrop(
  layout: RailLayout,
  key: string,
  target: RailDropTarget,
  createdFolderId: Snowflake = newFolderId(layout),
): RailLayout {
  const unchanged = normalizeRailLayout(layout)
  const moved = parseRailKey(key)
  const goesToTopLevel = target.kind === 'insert' && target.folderId === null
  if (moved.kind === 'folder' && !goesToTopLevel) return unchanged
  if (target.kind === 'insert' && target.before === key) return unchanged
  if (target.kind === 'combine' && target.communityId === moved.id) return unchanged

  let taken: RailEntry | null = null
  /** The place of a folder that lost its only community. */
  let vacated: { key: string; index: number } | null = null
  const rest: RailEntry[] = []
  for (const entry of railEntries(layout)) {
    if (railEntryKey(entry) === key) taken = entry
    else if (entry.kind === 'folder' && moved.kind === 'community' && entry.folder.communityIds.includes(moved.id)) {
      taken = { kind: 'community', id: moved.id }
      const communityIds = entry.folder.communityIds.filter((id) => id !== moved.id)
      if (communityIds.length > 0) rest.push({ kind: 'folder', folder: { ...entry.folder, communityIds } })
      else vacated = { key: railEntryKey(entry), index: rest.length }
    } else rest.push(entry)
  }
  if (!taken) return unchanged

  const indexOf = (wanted: string) => rest.findIndex((entry) => railEntryKey(entry) === wanted)
  if (target.kind === 'insert' && target.folderId === null) {
    const { before } = target
    const index = before === null ? -1 : before === vacated?.key ? vacated.index : indexOf(before)
    return normalizeRailLayout(railLayoutFromEntries(withItem(rest, taken, index)))
  }

  const index = indexOf(target.kind === 'combine' ? `c:${target.communityId}` : `f:${target.folderId}`)
  const host = rest[index]
  if (!host) return unchanged
  const folder =
    host.kind === 'community'
      ? { id: createdFolderId, name: '', color: null, communityIds: [host.id, moved.id] }
      : {
          ...host.folder,
          communityIds: withItem(
            host.folder.communityIds,
            moved.id,
            target.kind === 'insert' && target.before !== null
              ? host.folder.communityIds.indexOf(parseRailKey(target.before).id)
              : -1,
          ),
        }
  return normalizeRailLayout(railLayoutFromEntries(rest.with(index, { kind: 'folder', folder })))
}

/** Places the community right after its folder, or in the folder's place if it was the only one in it. */
export function takeOutOfFolder(layout: RailLayout, communityId: Snowflake): RailLayout {
  const entries = railEntries(layout)
  const folderIndex = entries.findIndex(
    (entry) => entry.kind === 'folder' && entry.folder.communityIds.includes(communityId),
  )
  if (folderIndex < 0) return normalizeRailLayout(layout)
  const next = entries[folderIndex + 1]
  const before = next ? railEntryKey(next) : null
  return applyRailDrop(layout, `c:${communityId}`, { kind: 'insert', folderId: null, before })
}

/** Swaps an entry with its neighbour; returns null at either end. A step never leaves or enters a folder. */
export function stepRailLayout(layout: RailLayout, key: string, step: -1 | 1): RailLayout | null {
  const { kind, id } = parseRailKey(key)
  const { order, folders } = normalizeRailLayout(layout)
  const folder = kind === 'community' ? folders.find(({ communityIds }) => communityIds.includes(id)) : undefined
  if (folder) {
    const communityIds = swapped(folder.communityIds, folder.communityIds.indexOf(id), step)
    return (
      communityIds &&
      normalizeRailLayout({
        order,
        folders: folders.map((one) => (one === folder ? { ...folder, communityIds } : one)),
      })
    )
  }
  const entries = railEntries(layout)
  const moved = swapped(
    entries,
    entries.findIndex((entry) => railEntryKey(entry) === key),
    step,
  )
  return moved && normalizeRailLayout(railLayoutFromEntries(moved))
}

function swapped<T>(list: readonly T[], index: number, step: number): T[] | null {
  const item = list[index]
  const neighbour = list[index + step]
  return item === undefined || neighbour === undefined ? null : list.with(index, neighbour).with(index + step, item)
}
