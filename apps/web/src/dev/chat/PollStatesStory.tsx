export function PollStatesStory() {
  return null
}
