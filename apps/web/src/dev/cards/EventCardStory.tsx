export function EventCardStory() {
  return null
}
