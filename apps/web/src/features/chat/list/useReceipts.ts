import type { MessageRecord, Snowflake } from '@kelva/contract/records'
import { useEffect, useMemo } from 'react'
import { useAfterReady } from '../../../core/gateway/useReady'
import { useGatewayStore } from '../../../core/realtime/store'
import { loadReadReceipts, receiptPlacement, useReadReceiptStore } from '../receipts/readReceipts'

/** Where a direct or group conversation shows who has read; nothing for those who do not share it themselves. */
export function useReceipts(channelId: Snowflake, messages: readonly MessageRecord[], meId: Snowflake | null) {
  const type = useGatewayStore((state) => state.privateChannels[channelId]?.type)
  const isShared = useGatewayStore((state) => state.settings?.privacy.readReceipts !== false)
  const isOn = type !== undefined && isShared
  const receipts = useReadReceiptStore((state) => state.channels[channelId])

  const load = () => {
    if (isOn) void loadReadReceipts(channelId)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once for each of these
  useEffect(load, [channelId, type, isOn])
  useAfterReady(load)

  const placement = useMemo(
    () => (isOn && receipts?.enabled ? receiptPlacement(messages, meId, receipts.byUser) : null),
    [isOn, receipts, messages, meId],
  )
  return placement && { ...placement, group: type === 'GROUP_DM' }
}
