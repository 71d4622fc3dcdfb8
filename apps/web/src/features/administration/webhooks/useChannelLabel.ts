import type { Snowflake } from '@kelva/contract/records'
import { useGatewayStore } from '../../../core/realtime/store'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'

/** Names the channel that a webhook writes to, as far as the user may see it. */
export function useChannelLabel(channelId: Snowflake): string {
  const { t } = useCommunitySettingsI18n()
  const name = useGatewayStore((state) => state.channels[channelId]?.name)
  return name ? `#${name}` : t('webhooks.hiddenChannel')
}
