/**
 * Draws nothing for the TokenInput entry, since null renders empty.
 */
export function TokenInputStory() {
  return null
}
