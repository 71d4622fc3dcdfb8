/** Saving records that several people keep. Their requests carry whole records. */

import type { Snowflake } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'
import { addOnce } from './addOnce'

interface Listed<Thing> {
  /** The request that lists all of its kind, and the member of the answer that holds them. */
  address: string
  list: string
  /** The field that tells them apart. */
  key: keyof Thing
}

const readAll = async <Thing>({ address, list }: Omit<Listed<Thing>, 'key'>) =>
  (await api.get<Record<string, Thing[]>>(address))[list] ?? []

/** A record as it is by now, or as it was read if its list no longer has it. */
export async function newestOf<Thing extends object>(record: Thing, { key, ...listed }: Listed<Thing>) {
  const all = await readAll<Thing>(listed)
  return all.find((one) => one[key] === record[key]) ?? record
}

type BodyOf<Thing> = (newest: Thing | null) => { reason: string }
export type SaveRecord<Thing> = (record: Thing | null, bodyOf: BodyOf<Thing>) => Promise<unknown>

/**
 * Saves an edited record, or a new one for null. What is sent of an old one is made of the record as it is by now: a new name
 * would otherwise bring back the price that a colleague has changed since the editor was opened.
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
