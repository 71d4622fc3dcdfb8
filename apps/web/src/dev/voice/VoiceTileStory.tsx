export function VoiceTileStory() {
  return null
}
