/** Films of the sample world: one that runs now and can be joined, and those that people have watched together. */
import type { Snowflake } from '../../apps/web/src/core/records'
import { addMessage } from './posting'
import { firstPlayback } from './projector'
import type { Account, SalonMemberState, World } from './state'
import { videoOf } from './videos'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

const SAMPLE_VIDEO = 'kelvaSinema'

/** Residents watch in a voice channel; it runs already, and everybody holds the remote. */
export function runFilm(
  world: World,
  channelId: Snowflake,
  [owner, ...guests]: [Account, ...Account[]],
  start: number,
) {
  const openedAt = start - 26 * MINUTE
  const id = world.newId(openedAt)
  const place = { channelId, communityId: world.channels.get(channelId)?.communityId ?? null }
  const member = (account: Account): [Snowflake, SalonMemberState] => [
    account.user.id,
    {
      ...{ userId: account.user.id, readyState: 'ready', fingerprint: null, match: null, subtitleLabel: null },
      ...{ isBuffering: false, driftMs: 20, seenAt: Number.POSITIVE_INFINITY },
    },
  ]
  world.salons.set(id, {
    ...{ id, ...place, type: 'friends', name: null, ownerId: owner.user.id, eventId: null, openedAt },
    ...{ sourceType: 'youtube', sourceRef: SAMPLE_VIDEO, ownerFingerprint: null, ...videoOf(SAMPLE_VIDEO) },
    ...{ remotePolicy: 'all', remoteUserIds: [], duckEnabled: true, waitForAll: true, intermissionEveryMin: null },
    ...{ slowModeSec: 0, plannedBreakAt: null, plannedBreakMin: null, openMics: false },
    ...{
      maxMembers: 10,
      endedAt: null,
      pauseRequests: new Map(),
      watchedMs: new Map(),
      emptySince: null,
      sinceBreakMs: 20 * MINUTE,
    },
    playback: { ...firstPlayback(id, 'lobby', start), status: 'playing', seq: 2, positionMs: 20 * MINUTE },
    members: new Map([owner, ...guests].map(member)),
  })
  const say = (who: Account, minutesAgo: number, content: string, minute: number) =>
    addMessage(world, channelId, who.user.id, { content, mediaTsMs: minute * MINUTE }, start - minutesAgo * MINUTE)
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
    const at = start - daysAgo * DAY
    world.watched.push({
      ...{ id: world.newId(at), channelId, title, sourceType, watchedAt: world.iso(at), watchedSeconds: minutes * 60 },
      ...{ noteIds: [], memberIds: members.map(({ user }) => user.id), hiddenFor: new Set() },
    })
  }
}
