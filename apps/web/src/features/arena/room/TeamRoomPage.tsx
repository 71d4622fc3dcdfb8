/** The room of one team, at `/arena/team/:sessionId`. */
export function TeamRoomPage() {
  return null
}
