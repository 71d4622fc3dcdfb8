export function CodeBlockStory() {
  return null
}
