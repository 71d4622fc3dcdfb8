/** Saving records that several people edit. Their requests contain whole records. */

import type { Snowflake } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'
import { addOnce } from './addOnce'

interface Listed<Thing> {
  /** The address of the complete list, and the field with its entries. */
  address: string
  list: string
  /** The field that identifies a record. */
  key: keyof Thing
}

const readAll = async <Thing>({ address, list }: Omit<Listed<Thing>, 'key'>) =>
  (await api.get<Record<string, Thing[]>>(address))[list] ?? []

/** The newest state of a record, or the given one if the list does not contain it any more. */
export async function newestOf<Thing extends object>(record: Thing, { key, ...listed }: Listed<Thing>) {
  const all = await readAll<Thing>(listed)
  return all.find((one) => one[key] === record[key]) ?? record
}

type BodyOf<Thing> = (newest: Thing | null) => { reason: string }
export type SaveRecord<Thing> = (record: Thing | null, bodyOf: BodyOf<Thing>) => Promise<unknown>

/**
 * Saves an edited record, or a new one for null. The changes are applied to the newest state: otherwise a new name
 * would bring back the old price that a colleague has changed since the editor was opened.
 */
export async function saveRecord<Thing extends { id: Snowflake }>(
  listed: Omit<Listed<Thing>, 'key'>,
  record: Thing | null,
  bodyOf: BodyOf<Thing>,
) {
  if (record) {
    const newest = await newestOf(record, { ...listed, key: 'id' })
    return api.patch(listed.address + path`/${record.id}`, bodyOf(newest))
  }
  const body = bodyOf(null)
  const { reason: _, ...asked } = body
  return addOnce({
    place: listed.address,
    asked,
    list: () => readAll<Thing>(listed),
    add: () => api.post(listed.address, body),
  })
}
