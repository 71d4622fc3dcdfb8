import { useLocation } from 'react-router'
import { isValidSnowflake } from '../../../core/domain/snowflake'
import type { Snowflake } from '../../../core/records'

/** The message to show that a link handed along with an address naming only its conversation. */
export function useHandedMessage(): Snowflake | undefined {
  const state: unknown = useLocation().state
  const message = typeof state === 'object' && state !== null && 'jumpTo' in state ? state.jumpTo : undefined
  return isValidSnowflake(message) ? message : undefined
}
