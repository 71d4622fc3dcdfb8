export function AvatarStory() {
  return null
}
