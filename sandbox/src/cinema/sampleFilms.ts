/** Films of the sample world: one that runs now and can be joined, and those that people have watched together. */

import { CINEMA_LIMITS } from '@kelva/contract/cinema'
import { DAY_MS, MINUTE_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import { addMessage } from '../posting'
import type { Account, SalonMemberState, World } from '../state'
import { firstPlayback, newMember, newSalon } from './newSalon'
import { videoOf } from './videos'

const SAMPLE_VIDEO = 'kelvaSinema'

/** Residents watch in a voice channel; it runs already, and everybody holds the remote. */
export function runFilm(
  world: World,
  channelId: Snowflake,
  [owner, ...guests]: [Account, ...Account[]],
  start: number,
) {
  const openedAt = start - 26 * MINUTE_MS
  const id = world.newId(openedAt)
  const watch = ({ user }: Account): [Snowflake, SalonMemberState] => [
    user.id,
    { ...newMember(user.id, Number.POSITIVE_INFINITY), readyState: 'ready', driftMs: 20 },
  ]
  const salon = newSalon({
    id,
    channelId,
    communityId: world.channels.get(channelId)?.communityId ?? null,
    type: 'friends',
    ownerId: owner.user.id,
    sourceType: 'youtube',
    sourceRef: SAMPLE_VIDEO,
    ...videoOf(SAMPLE_VIDEO),
    maxMembers: CINEMA_LIMITS.friendsMembers,
    openedAt,
    playback: { ...firstPlayback(id, 'lobby', start), status: 'playing', seq: 2, positionMs: 20 * MINUTE_MS },
    members: new Map([owner, ...guests].map(watch)),
    sinceBreakMs: 20 * MINUTE_MS,
  })
  world.salons.set(id, salon)
  const say = (who: Account, minutesAgo: number, content: string, minute: number) =>
    addMessage(
      world,
      channelId,
      who.user.id,
      { content, mediaTsMs: minute * MINUTE_MS },
      start - minutesAgo * MINUTE_MS,
    )
  say(owner, 12, 'Bu sahnedeki ışık ne güzel!', 8)
  say(guests[0] ?? owner, 5, 'Az önceki kapıya dikkat edin 👀', 15)
}

/** How long ago, how long, and what. */
export function rememberFilms(
  world: World,
  channelId: Snowflake,
  members: Account[],
  films: [daysAgo: number, minutes: number, title: string | null, sourceType: 'youtube' | 'local_file' | 'screen'][],
  start: number,
) {
  for (const [daysAgo, minutes, title, sourceType] of films) {
    const at = start - daysAgo * DAY_MS
    world.watched.push({
      id: world.newId(at),
      channelId,
      title,
      sourceType,
      watchedAt: world.iso(at),
      watchedSeconds: minutes * 60,
      noteIds: [],
      memberIds: members.map(({ user }) => user.id),
      hiddenFor: new Set(),
    })
  }
}
