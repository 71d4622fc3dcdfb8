import { EventCard, type EventCardProps } from '@kelva/ui'
import { useState } from 'react'
import { Columns } from '../Columns'
import { doNothing } from '../sample/doNothing'
import { EVENT_GOERS, people } from '../sample/people'
import { screenDate } from '../sample/times'

const EVENTS: (EventCardProps & { title: string })[] = [
  {
    title: 'Cuma Film Gecesi',
    start: screenDate(21, 0),
    where: 'Film Kulübü · Film Gecesi',
    cover: { src: null, art: 'dunes' },
    type: 'stage',
    interested: EVENT_GOERS,
    interestedCount: 42,
  },
  {
    title: 'KELVA Developer Talk',
    start: screenDate(19, 30, 26),
    where: 'KELVA Creators · Sahne',
    cover: { src: null, art: 'nebula' },
    type: 'video',
    live: true,
    interested: EVENT_GOERS,
    interestedCount: 42,
  },
  {
    title: 'Bahar Turnuvası — Açılış',
    start: screenDate(20, 0, 27),
    where: 'Oyun Odası · 64 ilgileniyor',
    cover: { src: null, art: 'arena' },
    type: 'voice',
    interested: [people.obel, people.tiko, people.pirel],
    variant: 'row',
  },
]

export function EventCardStory() {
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
