export function LightboxStory() {
  return null
}
