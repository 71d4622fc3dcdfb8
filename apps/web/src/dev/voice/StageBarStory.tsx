export function StageBarStory() {
  return null
}
