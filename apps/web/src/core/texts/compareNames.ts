/** Created for the first list: on a slow phone it takes as long as rendering a page's head. */
let collator: Intl.Collator | undefined

/** The order in which people look for names. */
export function compareNames(a: string, b: string): number {
  collator ??= new Intl.Collator('tr')
  return collator.compare(a, b)
}
