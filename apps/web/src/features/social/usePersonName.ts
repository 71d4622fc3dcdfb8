import type { Snowflake } from '@kelva/contract/records'
import { useGatewayStore } from '../../core/realtime/store'
import { useProfile } from '../profiles'

/** A person's name; requested when the realtime state does not know them. */
export function usePersonName(userId: Snowflake): string {
  const known = useGatewayStore((state) => state.users[userId]?.displayName)
  const { data } = useProfile(known === undefined ? userId : '')
  return known ?? data?.user.displayName ?? '…'
}
