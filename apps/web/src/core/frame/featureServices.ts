/**
 * What the foundation asks of features. Each row imports its module on first use, so that the first paint pays for none
 * of them. Callers cope with a failed load.
 */

import type { Snowflake } from '@kelva/contract/records'
import type { SoundManagerClass } from '../notifications/sounds'
import type { ScreenShareOptions, ShareFps, ShareResolution } from '../voice/screenShare'
import type { ArrivalWish } from '../voice/session'

interface FeatureServices {
  voice: {
    /** Call it before asking what a join needs. The returned function tells whether the user wants nothing newer. */
    beginWish: () => () => boolean
    /** Joins a voice channel or a call; may ask the user something first. */
    joinVoice: (channelId: Snowflake, wish?: ArrivalWish) => Promise<void>
    /** Rings a conversation and joins its call; reports its failures itself. */
    startCall: (channelId: Snowflake, options?: { video?: boolean }) => Promise<void>
    leaveVoice: () => Promise<void>
    /** Opens or closes the microphone for a push-to-talk key that the page does not see itself. */
    holdPushToTalk: (pressed: boolean) => void
    toggleScreenShare: (options?: ScreenShareOptions) => void
    /** For a share that is about to begin by itself. */
    applyShareQualityWhenLive: (resolution: ShareResolution, fps: ShareFps) => void
  }
  messages: Pick<typeof import('../../features/chat/messages/messageStore'), 'useMessageStore'>
  sounds: { SoundManager: SoundManagerClass }
  afk: Pick<typeof import('../../features/voice/afkReporting'), 'startAfkReporting'>
  activity: Pick<typeof import('../../features/economy/activityHeartbeat'), 'startActivityHeartbeat'>
}

const LOADERS: { [Name in keyof FeatureServices]: () => Promise<FeatureServices[Name]> } = {
  voice: () => import('../../features/voice/runtime'),
  messages: () => import('../../features/chat/messages/messageStore'),
  sounds: () => import('../../features/voice/SoundManager'),
  afk: () => import('../../features/voice/afkReporting'),
  activity: () => import('../../features/economy/activityHeartbeat'),
}

export async function loadFeatureService<Name extends keyof FeatureServices>(
  name: Name,
): Promise<FeatureServices[Name]> {
  return LOADERS[name]()
}
