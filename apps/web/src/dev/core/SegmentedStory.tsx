export function SegmentedStory() {
  return null
}
