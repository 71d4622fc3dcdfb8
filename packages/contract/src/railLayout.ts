/** How the community rail is arranged: one order of communities, some of them gathered in folders. */

export interface RailLayoutFolder {
  /** A `Snowflake` made by the client. */
  id: string
  /** May be empty; the rail then shows the names of the folder's communities. */
  name: string
  /** A role colour name, or null for the default. */
  color: string | null
  communityIds: string[]
}

export interface RailLayout {
  order: string[]
  folders: RailLayoutFolder[]
}

export type RailEntry = { kind: 'community'; id: string } | { kind: 'folder'; folder: RailLayoutFolder }

/**
 * The layout with every community once, in at most one folder; a folder's communities are together, at the place of the
 * first one. With `knownIds` exactly those communities remain, unplaced ones at the end.
 */
export function normalizeRailLayout(layout: RailLayout, knownIds?: readonly string[]): RailLayout {
  const known = knownIds && new Set(knownIds)
  const placed = new Set(known ? layout.order.filter((id) => known.has(id)) : layout.order)
  for (const id of known ?? []) placed.add(id)

  const folderIds = new Set<string>()
  const folderOf = new Map<string, RailLayoutFolder>()
  for (const folder of layout.folders) {
    if (folderIds.has(folder.id)) continue
    folderIds.add(folder.id)
    const communityIds = [...new Set(folder.communityIds)].filter((id) => placed.has(id) && !folderOf.has(id))
    const kept = { ...folder, communityIds }
    for (const id of communityIds) folderOf.set(id, kept)
  }

  const order: string[] = []
  const folders = new Set<RailLayoutFolder>()
  for (const id of placed) {
    const folder = folderOf.get(id)
    if (!folder) order.push(id)
    else if (!folders.has(folder)) {
      folders.add(folder)
      order.push(...folder.communityIds)
    }
  }
  return { order, folders: [...folders] }
}

/** What the rail shows from top to bottom. */
export function railEntries(layout: RailLayout, knownIds?: readonly string[]): RailEntry[] {
  const { order, folders } = normalizeRailLayout(layout, knownIds)
  const folderOf = new Map(folders.flatMap((folder) => folder.communityIds.map((id) => [id, folder] as const)))
  return order.flatMap((id): RailEntry[] => {
    const folder = folderOf.get(id)
    if (!folder) return [{ kind: 'community', id }]
    return folder.communityIds[0] === id ? [{ kind: 'folder', folder }] : []
  })
}

/** The layout that `railEntries` would show as these entries. */
export function railLayoutFromEntries(entries: readonly RailEntry[]): RailLayout {
  return {
    order: entries.flatMap((entry) => (entry.kind === 'folder' ? entry.folder.communityIds : [entry.id])),
    folders: entries.flatMap((entry) => (entry.kind === 'folder' ? [entry.folder] : [])),
  }
}
