/**
 * Draws nothing for the ForumPostCard entry, since React skips null.
 */
export function ForumPostCardStory() {
  return null
}
