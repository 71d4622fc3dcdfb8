export function ChatLogStory() {
  return null
}
