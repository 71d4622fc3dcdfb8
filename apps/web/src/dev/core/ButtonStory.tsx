export function ButtonStory() {
  return null
}
