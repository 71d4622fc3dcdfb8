/** The latest actions of communities' rules, as far as this page knows them. */

import type { AutoModExecution } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'

export const FEED_LENGTH = 20

interface AutoModFeedState {
  /** Newest first. */
  byCommunity: Readonly<Record<Snowflake, readonly AutoModExecution[]>>
  /** The newest entry at the last clearing; this and older ones are not shown again. */
  hiddenUpTo: Readonly<Record<Snowflake, Snowflake>>
  push: (execution: AutoModExecution) => void
  seed: (communityId: Snowflake, executions: readonly AutoModExecution[]) => void
  clear: (communityId: Snowflake) => void
}

const EMPTY: Pick<AutoModFeedState, 'byCommunity' | 'hiddenUpTo'> = { byCommunity: {}, hiddenUpTo: {} }

export const useAutoModFeedStore = create<AutoModFeedState>()((set, get) => ({
  ...EMPTY,
  push: (execution) => get().seed(execution.communityId, [execution]),
  seed: (communityId, executions) =>
    set(({ byCommunity, hiddenUpTo }) => {
      const hidden = hiddenUpTo[communityId]
      const shown = executions.filter(({ id }) => !hidden || compareIdStrings(id, hidden) > 0)
      const entries = new Map([...(byCommunity[communityId] ?? []), ...shown].map((entry) => [entry.id, entry]))
      const newest = [...entries.values()].sort((a, b) => compareIdStrings(b.id, a.id)).slice(0, FEED_LENGTH)
      return { byCommunity: { ...byCommunity, [communityId]: newest } }
    }),
  clear: (communityId) =>
    set((state) => {
      const newest = state.byCommunity[communityId]?.[0]
      if (!newest) return state
      return {
        byCommunity: { ...state.byCommunity, [communityId]: [] },
        hiddenUpTo: { ...state.hiddenUpTo, [communityId]: newest.id },
      }
    }),
}))

onAccountChange(() => useAutoModFeedStore.setState(EMPTY))
