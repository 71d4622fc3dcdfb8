export function CommunityCardStory() {
  return null
}
