export function CoverStory() {
  return null
}
