/**
 * What the crowds of the large sample communities do all day. They exist as numbers only, and so do their days: the same
 * ones whenever somebody asks, busier at weekends, and more people every month.
 */
import { DAY_MS } from '@kelva/contract/durations'
import type { World } from '../state'
import { everyCommunity } from './communities'

const MB = 1024 * 1024

/** Sunday first. */
const WEEK = [1.22, 0.94, 0.9, 0.92, 0.97, 1.1, 1.26]

/** A number between -1 and 1 that is always the same for the same day. */
function mood(day: number, about: number): number {
  const noise = Math.sin(day * 12.9898 + about * 78.233) * 43_758.5453
  return (noise - Math.floor(noise)) * 2 - 1
}

export const crowdOnline = (world: World): number =>
  everyCommunity(world).reduce((sum, { crowd }) => sum + crowd.online, 0)

/** Oldest first. `firstDay` counts from 1970, and the last day is not over yet. */
export function crowdDays(world: World, firstDay: number, now: number): Record<string, number>[] {
  const today = Math.floor(now / DAY_MS)
  const passed = (now % DAY_MS) / DAY_MS
  let people = everyCommunity(world).reduce((sum, { crowd }) => sum + crowd.members, 0)
  let stored = people * 34 * MB
  const days: Record<string, number>[] = []
  for (let day = today; day >= firstDay; day--) {
    const isToday = day === today
    const bustle = WEEK[new Date(day * DAY_MS).getUTCDay()]! * (1 + 0.07 * mood(day, 1)) * (isToday ? passed : 1)
    const values = {
      'users.new': Math.round(people * 0.0045 * bustle * (1 + 0.2 * mood(day, 2))),
      'users.total': people,
      'users.active': Math.round(people * 0.29 * bustle),
      'users.wau': Math.round(people * (0.52 + 0.012 * mood(day, 3))),
      'users.mau': Math.round(people * (0.74 + 0.004 * mood(day, 4))),
      'messages.new': Math.round(people * 2.6 * bustle * (1 + 0.1 * mood(day, 5))),
      'communities.new': Math.round(people * 0.0004 * bustle * (1 + 0.5 * mood(day, 8))),
      'communities.total': Math.round(people * 0.05),
      'voice.seconds': Math.round(people * 410 * bustle * (1 + 0.14 * mood(day, 6))),
      'uploads.bytes': Math.round(people * 0.16 * MB * bustle * (1 + 0.18 * mood(day, 7))),
      'storage.bytes': Math.round(stored),
    }
    days.unshift(values)
    people -= values['users.new']
    stored -= values['uploads.bytes']
  }
  return days
}
