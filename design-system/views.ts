/** The records that identity components draw. The application builds them from its own records. */

/** An uploaded picture or the identifier of generated art; the picture wins. */
export interface ImageRef {
  src: string | null
  art: string | null
}

export type ActivityType = 'playing' | 'listening' | 'watching' | 'streaming' | 'coding' | 'voice' | 'custom'

export interface ActivityView {
  type: ActivityType
  name: string
  detail: string | null
  startedAt: string | null
}

export type ShownStatus = 'online' | 'idle' | 'dnd' | 'offline' | 'invisible' | 'streaming'

/** Only `id` and `name` are certain: a person who was not found has nothing else. */
export interface PersonView {
  id: string
  name: string
  handle?: string
  avatar?: ImageRef
  status?: ShownStatus | null
  activity?: ActivityView | null
  roleColor?: string | null
  roleIcon?: { src: string; label: string } | null
  bot?: boolean
}

export interface CommunityView {
  id: string
  name: string
  icon: ImageRef
  banner: ImageRef | null
  verified: boolean
  /** Null when the number is not known. */
  memberCount: number | null
  onlineCount: number | null
}
