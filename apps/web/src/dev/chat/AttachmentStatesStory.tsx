export function AttachmentStatesStory() {
  return null
}
