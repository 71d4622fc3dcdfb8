export function MasterChatScreen() {
  return null
}
