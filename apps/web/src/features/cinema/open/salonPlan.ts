/** The choices for a new salon, and the request that they make. */
import type { RemotePolicy, SalonType } from '@kelva/contract/cinema'
import type { Snowflake, User } from '@kelva/contract/records'
import { isPhoneApp } from '../../../core/host/config'
import type { NewSalon, VideoCheck } from '../api'

const INTERMISSION_EVERY_MIN = 60

export interface OpenSalonTarget {
  channelId: Snowflake
  channelType: 'DM' | 'GROUP_DM' | 'VOICE' | 'STAGE'
  communityId?: Snowflake
  /** The community's name or the conversation's title. */
  place: string
  /** The other people of a conversation; empty in communities. */
  recipients: readonly Pick<User, 'id' | 'displayName'>[]
}

export interface SalonChoices {
  how: 'sync' | 'screen'
  source: 'youtube' | 'local_file'
  link: string
  title: string
  type: SalonType
  remotePolicy: RemotePolicy
  /** The people who get the remote, if it is for chosen people. */
  holders: readonly Snowflake[]
  name: string
  eventId: Snowflake | null
  duck: boolean
  waitForAll: boolean
  intermission: boolean
}

export const firstChoices = ({ channelType }: OpenSalonTarget): SalonChoices => ({
  how: 'sync',
  source: 'youtube',
  link: '',
  title: '',
  name: '',
  eventId: null,
  type: channelType === 'DM' ? 'duo' : channelType === 'STAGE' ? 'community' : 'friends',
  remotePolicy: channelType === 'STAGE' ? 'owner' : 'all',
  holders: [],
  duck: true,
  waitForAll: true,
  intermission: false,
})

/** The key of the text that says why such a salon cannot open there; null when it can. */
export function typeRefusal(type: SalonType, { channelType }: OpenSalonTarget): string | null {
  switch (type) {
    case 'duo':
      return channelType === 'DM' ? null : 'open.duoOnlyDm'
    case 'friends':
      if (channelType === 'GROUP_DM' || channelType === 'VOICE') return null
      return channelType === 'DM' ? 'open.friendsNotDm' : 'open.friendsNotStage'
    case 'community':
      return channelType === 'STAGE' ? null : 'open.communityOnStage'
  }
}

/** The key of the text that says why nobody can share a screen there; null when they can. */
export function screenRefusal(type: SalonType): string | null {
  if (isPhoneApp) return 'screen.appSoon'
  return type === 'community' ? 'open.communityOnlyYoutube' : null
}

export const isScreenShare = ({ how, type }: SalonChoices) => how === 'screen' && !screenRefusal(type)

export const filmSource = ({ source, type }: SalonChoices) => (type === 'community' ? 'youtube' : source)

/** The request for the salon, or null while something is missing. `video` is what the check of the link found. */
export function salonRequest(
  target: OpenSalonTarget,
  choices: SalonChoices,
  video: VideoCheck | null,
): NewSalon | null {
  const { type, remotePolicy, holders, eventId, duck, waitForAll, intermission } = choices
  const title = choices.title.trim()
  const name = choices.name.trim()
  const picksNobody = remotePolicy === 'selected' && target.recipients.length > 0 && holders.length === 0
  if (typeRefusal(type, target) || picksNobody) return null

  const isVideo = !isScreenShare(choices) && filmSource(choices) === 'youtube'
  if (isVideo && !video) return null
  const sourceType = isScreenShare(choices) ? 'screen' : 'local_file'
  return {
    channelId: target.channelId,
    type,
    ...(isVideo && video
      ? { sourceType: 'youtube', sourceRef: video.videoId }
      : { sourceType, ...(title && { title }) }),
    remotePolicy,
    remoteUserIds: remotePolicy === 'selected' ? [...holders] : [],
    duckEnabled: duck,
    waitForAll,
    intermissionEveryMin: intermission ? INTERMISSION_EVERY_MIN : null,
    ...(type === 'community' && { ...(name && { name }), ...(eventId && { eventId }) }),
  }
}
