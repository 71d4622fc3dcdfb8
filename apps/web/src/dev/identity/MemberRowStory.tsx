export function MemberRowStory() {
  return null
}
