/**
 * Draws nothing for the CountIconButton entry, as React renders null empty.
 */
export function CountIconButtonStory() {
  return null
}
