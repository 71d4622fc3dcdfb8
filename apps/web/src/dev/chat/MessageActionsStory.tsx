export function MessageActionsStory() {
  return null
}
