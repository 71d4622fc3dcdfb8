export function LevelMeterStory() {
  return null
}
