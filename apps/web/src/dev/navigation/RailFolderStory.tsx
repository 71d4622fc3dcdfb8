export function RailFolderStory() {
  return null
}
