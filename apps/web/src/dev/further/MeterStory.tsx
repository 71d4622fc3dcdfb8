/**
 * Draws nothing for the Meter entry; a null result is empty.
 */
export function MeterStory() {
  return null
}
