export function RailStory() {
  return null
}
