export function RailItemStory() {
  return null
}
