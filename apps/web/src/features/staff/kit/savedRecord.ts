/** Saving records that several people keep. Their requests carry whole records. */
import type { Snowflake } from '../../../core/records'
import { api, path } from '../../../core/server/api'

interface Listed<Thing> {
  /** The request that lists all of its kind, and the member of the answer that holds them. */
  address: string
  list: string
  /** The field that tells them apart. */
  key: keyof Thing
}

/** A record as it is by now, or as it was read if its list no longer has it. */
export async function newestOf<Thing extends object>(record: Thing, { address, list, key }: Listed<Thing>) {
  const answer = await api.get<Record<string, Thing[]>>(address)
  return answer[list]?.find((one) => one[key] === record[key]) ?? record
}

type BodyOf<Thing> = (newest: Thing | null) => { reason: string }
export type SaveRecord<Thing> = (record: Thing | null, bodyOf: BodyOf<Thing>) => Promise<unknown>

/**
 * Saves an edited record, or a new one for null. What is sent is made of the record as it is by now: a new name would
 * otherwise bring back the price that a colleague has changed since the editor was opened.
 */
export async function saveRecord<Thing extends { id: Snowflake }>(
  { address, list }: Omit<Listed<Thing>, 'key'>,
  record: Thing | null,
  bodyOf: BodyOf<Thing>,
) {
  if (!record) return api.post(address, bodyOf(null))
  const newest = await newestOf(record, { address, list, key: 'id' })
  return api.patch(address + path`/${record.id}`, bodyOf(newest))
}
