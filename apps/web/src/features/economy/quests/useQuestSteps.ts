import type { Quest } from '@kelva/contract/market'
import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { ApiError } from '../../../core/server/api'
import { updateCachedData } from '../../../core/server/cachedData'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { claimQuest, invalidateMarket, marketKeys, returnFromSponsor, visitSponsor } from '../api'
import { useMarketText } from '../useMarketText'

/** What the user can do with a quest, one step at a time. The server's answer says what the next one is. */
export function useQuestSteps(questId: Snowflake) {
  const { t, n } = useMarketText()
  const { toast, dismiss } = useToast()
  const toastId = `eco-quest-${questId}`
  const errorText = useApiErrorText()
  const cache = useQueryClient()
  const { isBusy, run: runOnce } = useOneAtATime()

  function refusalText(error: unknown): string {
    const reason = error instanceof ApiError && error.code === 'MARKET_BLOCKED' && error.details?.reason
    return (reason && t(`quests.blocked.${reason}`, { defaultValue: '' })) || errorText(error)
  }

  /** Also after a failure, for the server may have done it and only its answer got lost. */
  const refreshQuests = () => cache.invalidateQueries({ queryKey: marketKeys.quests })

  const run = (step: () => Promise<Quest>, refresh: () => Promise<void> = refreshQuests): Promise<void> =>
    runOnce(async () => {
      // An old failure leaves when its button is pressed again.
      dismiss(toastId)
      try {
        const quest = await step()
        updateCachedData<{ quests: Quest[] }>(cache, { queryKey: marketKeys.quests }, (data) => ({
          ...data,
          quests: data.quests.map((known) => (known.id === quest.id ? quest : known)),
        }))
      } catch (error) {
        toast({ id: toastId, tone: 'error', title: refusalText(error) })
      }
      void refresh()
    })

  async function claim(): Promise<Quest> {
    const { reward, quest } = await claimQuest(questId)
    if (reward) {
      const title = t(reward.held ? 'quests.claimedHeld' : 'quests.claimed', { value: n(reward.amount) })
      toast({ id: toastId, tone: 'success', title })
    }
    return quest
  }

  return {
    isBusy,
    claim: () => run(claim, () => invalidateMarket(cache)),
    visit: () => run(() => visitSponsor(questId)),
    comeBack: () => run(() => returnFromSponsor(questId)),
  }
}
