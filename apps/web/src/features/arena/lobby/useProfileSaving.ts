import type { ArenaCatalog, ArenaGameProfile } from '@kelva/contract/arena'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useRef } from 'react'
import { updateCachedData } from '../../../core/server/cachedData'
import { arenaKeys, queueApi } from '../api'
import { useRefusalText } from '../refusals'

/**
 * Returns the function that saves a profile as soon as something in it is chosen. `refused` gets the profile that could
 * not be saved, and the one that the platform has.
 */
export function useProfileSaving(refused: (sent: ArenaGameProfile, stored: ArenaGameProfile | undefined) => void) {
  const queryClient = useQueryClient()
  const { toast } = useToast()
  const refusalText = useRefusalText()
  // Two choices have to reach the platform in their order, which parallel requests do not guarantee.
  const last = useRef(Promise.resolve())

  async function save(profile: ArenaGameProfile) {
    const filters = { queryKey: arenaKeys.catalog }
    try {
      await queueApi.saveProfile(profile)
      // The form begins with it when it is opened again, perhaps at once.
      updateCachedData<ArenaCatalog>(queryClient, filters, (catalog) => ({
        ...catalog,
        profiles: [...catalog.profiles.filter(({ gameId }) => gameId !== profile.gameId), profile],
      }))
    } catch (error) {
      toast({ id: 'arena-profile', tone: 'error', title: refusalText(error) })
      await queryClient.invalidateQueries(filters)
      const catalog = queryClient.getQueryData<ArenaCatalog>(arenaKeys.catalog)
      refused(
        profile,
        catalog?.profiles.find(({ gameId }) => gameId === profile.gameId),
      )
    }
  }
  return (profile: ArenaGameProfile) => {
    last.current = last.current.then(() => save(profile))
  }
}
