export function VoiceMessageStory() {
  return null
}
