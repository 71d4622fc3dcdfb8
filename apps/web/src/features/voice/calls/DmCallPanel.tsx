/*
 * Shows the call panel while the gateway store holds a call for the channel or the user's own
 * voice session is in it, otherwise nothing.
 */
import type { Snowflake } from '@kelva/contract/records'
import { useGatewayStore } from '../../../core/realtime/store'
import { CallPanel } from '../lazyViews'
import { useIsInCall } from './useIsInCall'

/** The place for a conversation's call above its messages. */
export function DmCallPanel({ channelId }: { channelId: Snowflake }) {
  const isRunning = useGatewayStore((state) => channelId in state.calls)
  const isIn = useIsInCall(channelId)
  return (isRunning || isIn) && <CallPanel channelId={channelId} />
}
