import type { ArenaGameProfile, ArenaQueueState } from '@kelva/contract/arena'
import { useQueryClient } from '@tanstack/react-query'
import { arenaKeys, partyApi, type QueueRequest, queueApi } from '../api'
import { detectMicrophone } from '../detectMicrophone'
import { writeQueue } from '../realtime'
import { useArenaAction } from '../refusals'
import { mergeQueueProposal } from '../rules'

/** The actions that change the queue, one at a time. After a failure the state is read again: it may have changed. */
export function useQueueActions() {
  const queryClient = useQueryClient()
  const { isBusy, run } = useArenaAction()
  const readAgain = () => queryClient.invalidateQueries({ queryKey: arenaKeys.queue })

  /** A team may have been found while the answer was on its way. */
  const keepProposal = (queue: ArenaQueueState) =>
    writeQueue(queryClient, (cached) => mergeQueueProposal(cached, queue))

  const change = (send: (key: string) => Promise<unknown>) =>
    void run(async (key) => {
      try {
        await send(key)
      } catch (error) {
        void readAgain()
        throw error
      }
    })

  return {
    isBusy,
    /** Saves the profile first when one is given. */
    join: (search: Omit<QueueRequest, 'hasMic'>, profile: ArenaGameProfile | null) =>
      change(async (key) => {
        if (profile) {
          await queueApi.saveProfile(profile)
          void queryClient.invalidateQueries({ queryKey: arenaKeys.catalog })
        }
        const hasMic = await detectMicrophone()
        keepProposal(await queueApi.join({ ...search, hasMic }, key))
      }),
    leave: () =>
      change(async () => {
        const queue = await queueApi.leave()
        // Leaving the queue also gives up a team that was found.
        writeQueue(queryClient, () => queue)
      }),
    widen: () => change(async () => keepProposal(await queueApi.widen())),
    answerInvite: (partyId: string, accept: boolean) =>
      change(async () => {
        await partyApi.answer(partyId, accept, accept && (await detectMicrophone()))
        await readAgain()
      }),
  }
}
