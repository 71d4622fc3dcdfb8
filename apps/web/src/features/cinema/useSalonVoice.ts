import { useGatewayStore } from '../../core/realtime/store'
import { useVoiceSessionStore } from '../../core/voice/session'
import { useSalonStore } from './salonStore'
import { joinSalonVoice } from './stage/joinSalonVoice'

/** The voice room beside the film: whether this person is in it or joining, and how to join. */
export function useSalonVoice(): { isIn: boolean; join: () => void } {
  const channelId = useSalonStore((state) => state.salon?.channelId)
  const communityId = useSalonStore((state) => state.salon?.communityId ?? null)
  const isCallOngoing = useGatewayStore((state) => channelId !== undefined && channelId in state.calls)
  // After a failed connection there is nothing to mute, so the person can join again.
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
