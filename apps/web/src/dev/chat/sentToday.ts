import type { PersonView } from '@kelva/ui/views'
import { sampleBadge } from '../sample/messages'
import { todayAt } from '../sample/times'

/** Who wrote a message of a story, and when. */
export const sentToday = (author: PersonView, hour: number, minute: number) => ({
  author,
  timestamp: todayAt(hour, minute),
  badge: sampleBadge(author.id),
})
