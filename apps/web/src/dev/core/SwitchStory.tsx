export function SwitchStory() {
  return null
}
