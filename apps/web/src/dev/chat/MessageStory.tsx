export function MessageStory() {
  return null
}
