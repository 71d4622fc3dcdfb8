/**
 * Changes the layout of the community rail. A change is shown at once and then saved; the menus, the keyboard, the drag
 * layer and the folder dialog all use these functions.
 */

import {
  normalizeRailLayout,
  type RailLayout,
  type RailLayoutFolder,
  railEntries,
  railLayoutFromEntries,
} from '@kelva/contract/railLayout'
import type { Snowflake } from '@kelva/contract/records'
import { onAccountChange } from '../../../core/account/accountReset'
import { folderDisplayName, railToastRef, setFolderOpen } from '../../../core/communities/folders'
import { onEvents } from '../../../core/gateway/gateway'
import { applyRailLayout, pendingRailWrites, useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import { communityErrorText } from '../../../core/server/errorTexts'
import { currentLanguage, i18n } from '../../../core/texts/i18n'
import { deleteRailFolder, patchRailFolder, putRail } from './api'
import {
  applyRailDrop,
  newFolderId,
  parseRailKey,
  type RailDropTarget,
  railEntryKey,
  sameRailLayout,
  stepRailLayout,
  takeOutOfFolder,
} from './railMoves'

export { normalizeRailLayout } from '@kelva/contract/railLayout'
export * from './railMoves'
export * from './railTargets'

/** The place of an entry, for announcements to screen readers. */
export interface RailPlace {
  name: string
  /** Counted from 1. */
  position: number
  /** The name of the folder around it. */
  folder: string | null
}

export function currentLayout(): RailLayout {
  const { communityOrder, railFolders } = useGatewayStore.getState()
  return normalizeRailLayout({ order: communityOrder, folders: railFolders })
}

export function describe(layout: RailLayout, key: string): RailPlace {
  const state = useGatewayStore.getState()
  const { kind, id } = parseRailKey(key)
  const around = kind === 'community' && layout.folders.find(({ communityIds }) => communityIds.includes(id))
  const own = kind === 'folder' && layout.folders.find((folder) => folder.id === id)
  const name = own ? folderDisplayName(state, own) : (state.communities[id]?.name ?? '')
  if (around) return { name, position: around.communityIds.indexOf(id) + 1, folder: folderDisplayName(state, around) }
  return { name, position: railEntries(layout).findIndex((entry) => railEntryKey(entry) === key) + 1, folder: null }
}

// ── Saving ──────────────────────────────────────────────────────────────────────────────────────────────────────────

/** The number of the newest write. Only its result may change the rail. */
let railWriteGeneration = 0
/** The number of the newest write that failed. */
let failedGeneration = 0

/**
 * While writes are pending: the newest layout that the server is known to have, and the write that returned it. The
 * rail returns to it when the last of several writes fails, since the one before may have failed too.
 */
let confirmed: { layout: RailLayout; generation: number } | null = null

// The store ignores these events while a write is pending. They come in the server's order, so the latest is newer than
// any answer, also when a write succeeded and only its answer was lost.
onEvents({
  RAIL_LAYOUT_UPDATE(layout) {
    if (confirmed) confirmed = { layout, generation: Number.POSITIVE_INFINITY }
  },
})

onAccountChange(() => {
  railWriteGeneration += 1
  confirmed = null
})

const isLayout = (answer: RailLayout | undefined): answer is RailLayout =>
  Array.isArray(answer?.order) && Array.isArray(answer.folders)

/** Shows the layout, sends the request, and then shows the layout in the answer. False when the request failed. */
async function commitRailWrite(next: RailLayout, send: () => Promise<RailLayout | undefined>): Promise<boolean> {
  const previous = currentLayout()
  const generation = ++railWriteGeneration
  const isLatest = () => generation === railWriteGeneration
  confirmed ??= { layout: previous, generation: generation - 1 }
  applyRailLayout(next)
  pendingRailWrites.pending += 1
  let isSaved = true
  try {
    const answer = await send()
    if (isLayout(answer)) {
      if (isLatest()) applyRailLayout(answer)
      if (confirmed && generation > confirmed.generation) confirmed = { layout: answer, generation }
    } else if (isLatest()) throw new Error('The rail layout is missing from the answer')
  } catch (error) {
    isSaved = false
    failedGeneration = Math.max(failedGeneration, generation)
    if (isLatest()) applyRailLayout(previous)
    tellFailure(error)
  }
  pendingRailWrites.pending -= 1
  if (pendingRailWrites.pending === 0) {
    if (confirmed && failedGeneration === railWriteGeneration) applyRailLayout(confirmed.layout)
    confirmed = null
  }
  return isSaved
}

function tellFailure(error: unknown): void {
  const sub = error instanceof ApiError ? serverWords(error) : undefined
  railToastRef.current?.({ tone: 'error', id: 'rail-save', title: i18n.t('community:rail.folder.saveFailed'), sub })
}

/** The server's texts are Turkish; other languages get the application's own text. */
function serverWords(error: ApiError): string {
  const language = currentLanguage()
  return (language === 'tr' && error.message) || communityErrorText(error, i18n.getFixedT(language, 'community'))
}

/** True when the layout is saved or was there already. */
export async function saveLayout(layout: RailLayout): Promise<boolean> {
  const next = normalizeRailLayout(layout)
  if (sameRailLayout(next, currentLayout())) return true
  return commitRailWrite(next, () => putRail(next))
}

// ── Changes by the user ─────────────────────────────────────────────────────────────────────────────────────────────

/** Resolves to false when the change could not be saved and the rail is as before. The functions below do the same. */
export function drop(key: string, target: RailDropTarget): Promise<boolean> {
  const layout = currentLayout()
  const folderId = newFolderId(layout)
  const next = applyRailDrop(layout, key, target, folderId)
  if (target.kind === 'into') setFolderOpen(target.folderId, true)
  if (next.folders.some((folder) => folder.id === folderId)) setFolderOpen(folderId, true)
  return saveLayout(next)
}

export function newFolderFor(communityId: Snowflake): Promise<boolean> {
  const layout = takeOutOfFolder(currentLayout(), communityId)
  const folder: RailLayoutFolder = { id: newFolderId(layout), name: '', color: null, communityIds: [communityId] }
  if (layout.order.includes(communityId)) setFolderOpen(folder.id, true)
  return saveLayout(
    railLayoutFromEntries(
      railEntries(layout).map((entry) =>
        entry.kind === 'community' && entry.id === communityId ? { kind: 'folder', folder } : entry,
      ),
    ),
  )
}

export const moveToFolder = (communityId: Snowflake, folderId: Snowflake): Promise<boolean> =>
  drop(`c:${communityId}`, { kind: 'into', folderId })

export const removeFromFolder = (communityId: Snowflake): Promise<boolean> =>
  saveLayout(takeOutOfFolder(currentLayout(), communityId))

/** Its communities keep their places. */
export function dissolveFolder(folderId: Snowflake): Promise<boolean> {
  const { order, folders } = currentLayout()
  setFolderOpen(folderId, false)
  return commitRailWrite({ order, folders: folders.filter(({ id }) => id !== folderId) }, () =>
    deleteRailFolder(folderId),
  )
}

export async function patchFolder(
  folderId: Snowflake,
  patch: Partial<Pick<RailLayoutFolder, 'name' | 'color'>>,
): Promise<boolean> {
  const layout = currentLayout()
  const folders = layout.folders.map((folder) => (folder.id === folderId ? { ...folder, ...patch } : folder))
  const next = { ...layout, folders }
  if (sameRailLayout(next, layout)) return true
  return commitRailWrite(next, () => patchRailFolder(folderId, patch))
}

export const recolorFolder = (folderId: Snowflake, color: string | null): Promise<boolean> =>
  patchFolder(folderId, { color })

/** Moves an entry one place. Resolves at once to its new place, or to null when it is already at that end. */
export async function step(key: string, direction: -1 | 1): Promise<RailPlace | null> {
  const next = stepRailLayout(currentLayout(), key, direction)
  if (!next) return null
  void saveLayout(next)
  return describe(next, key)
}
