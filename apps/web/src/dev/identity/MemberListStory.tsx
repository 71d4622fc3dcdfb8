export function MemberListStory() {
  return null
}
