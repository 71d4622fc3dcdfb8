export function ChatScrollerStory() {
  return null
}
