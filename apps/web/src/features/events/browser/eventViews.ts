/** The lists and views of events, and how an address names them. */

import type { Snowflake } from '@kelva/contract/records'
import { useSearchParams } from 'react-router'
import { useCommunityEvents, useMyEvents } from '../../../core/events/events'

export const EVENT_TABS = ['upcoming', 'interested', 'past'] as const
export type EventTab = (typeof EVENT_TABS)[number]

export const EVENT_VIEWS = ['list', 'calendar'] as const
export type EventView = (typeof EVENT_VIEWS)[number]

/** The first value of each is the default, which the address leaves out. */
const CHOICES = { tab: EVENT_TABS, view: EVENT_VIEWS } as const

/** Tab and view from the address; unknown values count as the default. */
export function useEventViews() {
  const [query, setQuery] = useSearchParams()
  const read = <Value extends string>(key: keyof typeof CHOICES, values: readonly [Value, ...Value[]]): Value =>
    values.find((value) => value === query.get(key)) ?? values[0]
  const write = (key: keyof typeof CHOICES, value: string) =>
    setQuery(
      (current) => {
        const next = new URLSearchParams(current)
        if (value === CHOICES[key][0]) next.delete(key)
        else next.set(key, value)
        return next
      },
      { replace: true },
    )
  return {
    tab: read('tab', EVENT_TABS),
    view: read('view', EVENT_VIEWS),
    onTab: (tab: EventTab) => write('tab', tab),
    onView: (view: EventView) => write('view', view),
  }
}

/** The events of a tab, of one community or of all that the user has joined. */
export function useEventListQuery(communityId: Snowflake | undefined, tab: EventTab) {
  const status = tab === 'past' ? 'completed' : 'upcoming'
  const interested = tab === 'interested'
  const mine = useMyEvents(status, interested, undefined, !communityId)
  const community = useCommunityEvents(communityId ?? '', status, interested, Boolean(communityId))
  return communityId ? community : mine
}
