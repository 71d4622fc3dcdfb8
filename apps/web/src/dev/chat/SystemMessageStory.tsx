export function SystemMessageStory() {
  return null
}
