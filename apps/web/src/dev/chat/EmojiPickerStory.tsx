export function EmojiPickerStory() {
  return null
}
