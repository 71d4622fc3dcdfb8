import { useGatewayStore } from '../../core/realtime/store'
import { useVoiceSessionStore } from '../../core/voice/session'
import { useSalonStore } from './salonStore'
import { joinSalonVoice } from './stage/joinSalonVoice'

/** The voice beside the film: whether this person is in it, or on the way there, and the way in. */
export function useSalonVoice(): { isIn: boolean; join: () => void } {
  const channelId = useSalonStore((state) => state.salon?.channelId)
  const communityId = useSalonStore((state) => state.salon?.communityId ?? null)
  const isCallOngoing = useGatewayStore((state) => channelId !== undefined && channelId in state.calls)
  // A connection that failed leaves nothing to mute, and is joined anew.
  const isIn = useVoiceSessionStore(
    (voice) => voice.channelId === channelId && voice.status !== 'idle' && voice.status !== 'failed',
  )
  return {
    isIn,
    join: () => {
      if (channelId) void joinSalonVoice(channelId, communityId, isCallOngoing)
    },
  }
}
