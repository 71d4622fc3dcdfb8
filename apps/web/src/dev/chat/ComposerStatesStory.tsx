export function ComposerStatesStory() {
  return null
}
