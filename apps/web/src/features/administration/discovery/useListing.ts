import type { Snowflake } from '@kelva/contract/records'
import { useQueryClient } from '@tanstack/react-query'
import { discoveryKeys } from '../../../core/communities/discovery'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { usePatchCommunity } from '../../../shell/settingsKit'

/** Puts a community into the public directory or takes it out. */
export function useListing(communityId: Snowflake) {
  const { t } = useI18nNamespace('discover')
  const queryClient = useQueryClient()
  const patch = usePatchCommunity(communityId)
  const { isBusy: isChanging, run } = useAction()

  async function list(discoverable: boolean) {
    try {
      await patch({ discoverable })
    } finally {
      void queryClient.invalidateQueries({ queryKey: discoveryKeys.home })
      // The switch shows what the server says, and is not pressed again before it has.
      await queryClient.invalidateQueries({ queryKey: discoveryKeys.requirements(communityId) })
    }
  }
  const change = (discoverable: boolean) =>
    run(() => list(discoverable), { done: t(discoverable ? 'settings.listed' : 'settings.unlisted') })

  return { isChanging, change }
}
