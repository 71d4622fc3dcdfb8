import type { Snowflake } from '@kelva/contract/records'
import { useNavigate } from 'react-router'
import { loadFeatureService } from '../frame/featureServices'

/** Returns the function that enters a voice room, and starts somebody's stream there. */
export function useJoinRoom() {
  const navigate = useNavigate()
  return async (communityId: Snowflake, channelId: Snowflake, watchedId?: Snowflake) => {
    navigate(`/c/${communityId}/${channelId}`)
    try {
      const { joinVoice } = await loadFeatureService('voice')
      await joinVoice(channelId, { watch: watchedId })
    } catch {
      // Voice reports its failures itself, and the room's page offers to join again.
    }
  }
}
