/*
 * Sends the rail's changes to the server: the whole layout at once, or the name and colour or the
 * removal of a single folder.
 */
import type { RailLayout, RailLayoutFolder } from '@kelva/contract/railLayout'
import type { Snowflake } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'

// Each request returns the complete layout that the server has now.

export const putRail = (layout: RailLayout) => api.put<RailLayout>('/users/@me/rail', layout)

/**
 * Fields missing from the patch are not sent.
 */
export const patchRailFolder = (folderId: Snowflake, patch: Partial<Pick<RailLayoutFolder, 'name' | 'color'>>) =>
  api.patch<RailLayout>(path`/users/@me/rail/folders/${folderId}`, patch)

export const deleteRailFolder = (folderId: Snowflake) =>
  api.delete<RailLayout>(path`/users/@me/rail/folders/${folderId}`)
