export function UserDockStory() {
  return null
}
