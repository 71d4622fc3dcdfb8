export function ChipStory() {
  return null
}
