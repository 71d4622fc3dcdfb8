export function MessageStatesStory() {
  return null
}
