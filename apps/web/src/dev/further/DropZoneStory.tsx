/**
 * Draws nothing for the DropZone entry; null adds no element.
 */
export function DropZoneStory() {
  return null
}
