/**
 * Draws nothing for the TriStateToggle entry; null puts no element on the page.
 */
export function TriStateStory() {
  return null
}
