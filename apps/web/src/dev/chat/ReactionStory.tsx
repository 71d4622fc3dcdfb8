export function ReactionStory() {
  return null
}
