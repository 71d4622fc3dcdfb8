/**
 * Draws nothing for the ActionSheet entry, since null is React's empty output.
 */
export function ActionSheetStory() {
  return null
}
