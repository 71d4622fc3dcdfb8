export function ProfileCardStory() {
  return null
}
