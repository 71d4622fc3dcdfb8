export function CommandPaletteStory() {
  return null
}
