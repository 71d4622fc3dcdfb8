/**
 * Draws nothing for the NotificationRow entry, as null yields no element.
 */
export function NotificationRowStory() {
  return null
}
