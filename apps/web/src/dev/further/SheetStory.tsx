/**
 * Draws nothing for the Sheet entry; React leaves null out.
 */
export function SheetStory() {
  return null
}
