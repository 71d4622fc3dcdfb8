/*
 * Runs the server calls behind a quest's buttons and writes each answer into the cached list,
 * which redraws the card with its next step. All three actions share one useAction, and so one
 * busy state and one way to word errors. After a step the cached data is marked as stale, so the
 * server has the last word.
 */
import type { Quest } from '@kelva/contract/market'
import type { Snowflake } from '@kelva/contract/records'
import { useQueryClient } from '@tanstack/react-query'
import { ApiError } from '../../../core/server/api'
import { updateCachedData } from '../../../core/server/cachedData'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useAction } from '../../../shell/parts/useAction'
import { claimQuest, invalidateMarket, marketKeys, returnFromSponsor, visitSponsor } from '../api'
import { useMarketText } from '../useMarketText'

/** The user's actions for a quest, one step at a time. The server's answer names the next step. */
export function useQuestSteps(questId: Snowflake) {
  const { t, n } = useMarketText()
  const errorText = useApiErrorText()
  const cache = useQueryClient()
  const { isBusy, run } = useAction((error) => {
    // Only a blocked step names a reason. One without a text gives an empty string and falls
    // through to the general error text.
    const reason = error instanceof ApiError && error.code === 'MARKET_BLOCKED' && error.details?.reason
    return (reason && t(`quests.blocked.${reason}`, { defaultValue: '' })) || errorText(error)
  })

  // Swaps the quest in place by its id, so the list keeps its order.
  const show = (quest: Quest) =>
    updateCachedData<{ quests: Quest[] }>(cache, { queryKey: marketKeys.quests }, (data) => ({
      ...data,
      quests: data.quests.map((known) => (known.id === quest.id ? quest : known)),
    }))

  const go = (step: (questId: Snowflake) => Promise<Quest>) =>
    run(() => step(questId), {
      done: show,
      // Also after a failure: the server may have done the step, and only its answer was lost.
      after: () => cache.invalidateQueries({ queryKey: marketKeys.quests }),
    })

  return {
    isBusy,
    claim: () =>
      run(() => claimQuest(questId), {
        // Held rewards get a different text from those paid at once, and an answer without a
        // reward gives none.
        done({ reward, quest }) {
          show(quest)
          return reward
            ? t(reward.held ? 'quests.claimedHeld' : 'quests.claimed', { value: n(reward.amount) })
            : undefined
        },
        after: () => invalidateMarket(cache),
      }),
    visit: () => go(visitSponsor),
    comeBack: () => go(returnFromSponsor),
  }
}
