export function ChannelRowStory() {
  return null
}
