export interface BulkResult<Item> {
  ok: Item[]
  /** Items that needed no change. */
  skipped: Item[]
  failed: { item: Item; error: unknown }[]
}

interface BulkOptions {
  onProgress?: (done: number, total: number) => void
  /** Asked after each item; once it says no, the rest is left alone. */
  mayGoOn?: () => boolean
}

/** Does the same to many, one after another. A failure does not stop it and is in the result; this never rejects. */
export async function runBulk<Item>(
  items: readonly Item[],
  action: (item: Item) => Promise<unknown>,
  { onProgress, mayGoOn = () => true }: BulkOptions = {},
): Promise<BulkResult<Item>> {
  const result: BulkResult<Item> = { ok: [], skipped: [], failed: [] }
  onProgress?.(0, items.length)
  for (const [index, item] of items.entries()) {
    try {
      const isSkipped = (await action(item)) === 'skipped'
      result[isSkipped ? 'skipped' : 'ok'].push(item)
    } catch (error) {
      result.failed.push({ item, error })
    }
    if (!mayGoOn()) break
    onProgress?.(index + 1, items.length)
  }
  return result
}
