import type { Snowflake } from '@kelva/contract/records'
import { isValidSnowflake } from '@kelva/contract/snowflake'
import { useLocation } from 'react-router'

/** The message to show that a link handed along with an address naming only its conversation. */
export function useHandedMessage(): Snowflake | undefined {
  const state: unknown = useLocation().state
  const message = typeof state === 'object' && state !== null && 'jumpTo' in state ? state.jumpTo : undefined
  return isValidSnowflake(message) ? message : undefined
}
