import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import type { ScheduledEvent } from '../records'
import { useApiErrorText } from '../server/errorTexts'
import { setEventInterest } from './events'

/** Marks or unmarks the user's interest in an event, and says so when the server refuses. */
export function useEventInterest(): (event: ScheduledEvent, interested: boolean) => Promise<void> {
  const cache = useQueryClient()
  const { toast } = useToast()
  const errorText = useApiErrorText()
  return (event, interested) =>
    setEventInterest(cache, event, interested).catch((error) => void toast({ tone: 'error', title: errorText(error) }))
}
