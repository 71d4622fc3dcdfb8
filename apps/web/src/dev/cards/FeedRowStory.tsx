export function FeedRowStory() {
  return null
}
