export function CallDockStory() {
  return null
}
