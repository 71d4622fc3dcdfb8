import type { AutoModAction } from '@kelva/contract/moderation'
import { useGatewayStore } from '../../../core/realtime/store'
import { useSafetyI18n } from '../safety/texts'
import { actionSummary } from './summaries'

/** What a rule does, in one line. */
export function useActionSummary(actions: readonly AutoModAction[]): string {
  const { t } = useSafetyI18n()
  // A single text, so that changes of other channels cause no rendering.
  return useGatewayStore(({ channels }) =>
    actions.map((action) => actionSummary(t, action, (id) => channels[id]?.name)).join(' · '),
  )
}
