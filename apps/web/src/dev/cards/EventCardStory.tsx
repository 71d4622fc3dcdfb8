/*
 * Shows three event cards whose interest buttons work, with the answers kept in one array beside
 * the events.
 */
import { EventCard, type EventCardProps } from '@kelva/ui'
import { useState } from 'react'
import { Columns } from '../Columns'
import { doNothing } from '../sample/doNothing'
import { DEVELOPER_TALK, FILM_NIGHT, TOURNAMENT_OPENING } from '../sample/events'
import { EVENT_GOERS } from '../sample/people'

/**
 * The middle event overrides its sample after the spread, so these values win.
 */
const EVENTS: readonly EventCardProps[] = [
  FILM_NIGHT,
  { ...DEVELOPER_TALK, live: true, interested: EVENT_GOERS, interestedCount: 42 },
  TOURNAMENT_OPENING,
]

export function EventCardStory() {
  // Matched to the events by position, so both lists need the same length and order. Switching on
  // the second gives true, true, false.
  const [going, setGoing] = useState([true, false, false])
  return (
    <Columns count={3}>
      {EVENTS.map((event, index) => (
        <EventCard
          key={event.title}
          {...event}
          going={going[index]}
          onToggleInterest={(interested) => setGoing((all) => all.with(index, interested))}
          onOpen={doNothing}
        />
      ))}
    </Columns>
  )
}
