export function ToastStory() {
  return null
}
