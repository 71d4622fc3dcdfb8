import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { discoveryKeys } from '../../../core/communities/discovery'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { usePatchCommunity } from '../../../shell/settingsKit'

const TOAST = 'cs-discover'

/** Puts a community into the public directory or takes it out. */
export function useListing(communityId: Snowflake) {
  const { t } = useI18nNamespace('discover')
  const { toast } = useToast()
  const queryClient = useQueryClient()
  const errorText = useApiErrorText()
  const patch = usePatchCommunity(communityId)
  const { isSending: isChanging, submit } = useSubmission(errorText)

  const change = (discoverable: boolean) =>
    submit(async () => {
      try {
        await patch({ discoverable })
        toast({ id: TOAST, tone: 'success', title: t(discoverable ? 'settings.listed' : 'settings.unlisted') })
      } catch (error) {
        toast({ id: TOAST, tone: 'error', title: errorText(error) })
      }
      void queryClient.invalidateQueries({ queryKey: discoveryKeys.home })
      // The switch shows what the server says, and is not pressed again before it has.
      await queryClient.invalidateQueries({ queryKey: discoveryKeys.requirements(communityId) })
    })

  return { isChanging, change }
}
