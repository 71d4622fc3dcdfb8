export function ComposerStory() {
  return null
}
