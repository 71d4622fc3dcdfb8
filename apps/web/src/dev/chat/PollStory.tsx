export function PollStory() {
  return null
}
