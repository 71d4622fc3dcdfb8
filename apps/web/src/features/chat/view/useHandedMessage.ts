import type { Snowflake } from '@kelva/contract/records'
import { isValidSnowflake } from '@kelva/contract/snowflake'
import { useLocation } from 'react-router'

/** The message to show, passed with the navigation by links whose address names only the conversation. */
export function useHandedMessage(): Snowflake | undefined {
  const state: unknown = useLocation().state
  const message = typeof state === 'object' && state !== null && 'jumpTo' in state ? state.jumpTo : undefined
  return isValidSnowflake(message) ? message : undefined
}
