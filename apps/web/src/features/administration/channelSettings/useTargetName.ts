import type { Snowflake } from '@kelva/contract/records'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectDisplayName } from '../../../core/realtime/views'

/** The name of the role or member that an overwrite is for. */
export const useTargetName = (communityId: Snowflake, id: Snowflake): string =>
  useGatewayStore((state) =>
    id === communityId ? '@everyone' : (state.roles[id]?.name ?? selectDisplayName(state, communityId, id)),
  )
