export function MiniStreamStory() {
  return null
}
