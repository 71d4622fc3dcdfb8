export function TabsStory() {
  return null
}
