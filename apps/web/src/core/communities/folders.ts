/** Folders of the community rail: which are open on this device, and what they are called. */

import type { RailLayoutFolder } from '@kelva/contract/railLayout'
import type { Snowflake } from '@kelva/contract/records'
import type { ToastOptions } from '@kelva/ui'
import { create } from 'zustand'
import { loadUiPrefs, saveUiPrefs } from '../frame/uiPrefs'
import type { GatewayState } from '../realtime/store'

/** Set by the rail, through which the rail's tools report a layout that could not be saved. */
export const railToastRef: { current: ((toast: ToastOptions) => void) | null } = { current: null }

const useOpenFolderStore = create<{ open: ReadonlySet<Snowflake> }>()(() => ({
  open: new Set(loadUiPrefs().openFolders),
}))

export function useOpenFolders(): ReadonlySet<Snowflake> {
  return useOpenFolderStore((state) => state.open)
}

export function setFolderOpen(folderId: Snowflake, isOpen: boolean): void {
  const open = new Set(useOpenFolderStore.getState().open)
  if (open.has(folderId) === isOpen) return
  if (isOpen) open.add(folderId)
  else open.delete(folderId)
  saveUiPrefs({ openFolders: [...open] })
  useOpenFolderStore.setState({ open })
}

/** The folder's name, else those of its communities. */
export function folderDisplayName(
  { communities }: Pick<GatewayState, 'communities'>,
  folder: Pick<RailLayoutFolder, 'name' | 'communityIds'>,
): string {
  return folder.name || folder.communityIds.flatMap((id) => communities[id]?.name ?? []).join(', ')
}
