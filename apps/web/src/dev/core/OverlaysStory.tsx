export function OverlaysStory() {
  return null
}
