export function VoiceConnectedStory() {
  return null
}
