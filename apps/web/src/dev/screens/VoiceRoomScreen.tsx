export function VoiceRoomScreen() {
  return null
}
