import type { Snowflake } from '@kelva/contract/records'
import { useGatewayStore } from '../../../core/realtime/store'
import { useMessageStore } from '../messages/messageStore'

export type NameOf = (userId: Snowflake | null | undefined) => string

/** Somebody's name, which follows its changes without the row being told. */
export function useShownName(nameOf: NameOf, userId: Snowflake | null | undefined): string {
  useMessageStore(() => nameOf(userId))
  return useGatewayStore(() => nameOf(userId))
}
