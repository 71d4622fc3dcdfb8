/** Three months of films on the sample platform, and one community that lost its salons. */

import { CINEMA_LIMITS, type SalonType } from '@kelva/contract/cinema'
import { DAY_MS, MINUTE_MS } from '@kelva/contract/durations'
import type { Report } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { firstPlayback, newSalon } from '../cinema/newSalon'
import { draftReport, salonSnapshot } from '../moderation/reports'
import type { CommunityState, SalonState, World } from '../state'

const SEATS = { duo: 2, friends: 10, community: CINEMA_LIMITS.communityMembers }

interface Film {
  type: SalonType
  channelId: Snowflake
  ownerId: Snowflake
  communityId?: Snowflake
  title?: string
  daysAgo: number
  minutes: number
  viewers: number
}

/** A salon that has closed. Of a large audience only its size is known. */
function rememberSalon(world: World, start: number, { daysAgo, minutes, viewers, title, ...film }: Film): SalonState {
  const openedAt = start - daysAgo * DAY_MS
  const id = world.newId(openedAt)
  const isShowing = film.type === 'community'
  const seats = Array.from({ length: viewers }, (_, seat) => String(seat + 1))
  const salon = newSalon({
    id,
    communityId: null,
    sourceType: isShowing ? 'youtube' : 'local_file',
    maxMembers: SEATS[film.type],
    ...film,
    title: title ?? null,
    openedAt,
    endedAt: world.iso(openedAt + minutes * MINUTE_MS),
    playback: firstPlayback(id, 'lobby', openedAt),
    watchedMs: new Map(seats.map((seat) => [seat, (minutes - 8) * MINUTE_MS])),
    figures: {
      // One player in fifty or so has a slow connection.
      driftMs: new Map(
        seats.map((seat, place) => [seat, (place + daysAgo) % 47 === 5 ? 1400 : 30 + ((place * 37) % 160)]),
      ),
      bufferPauses: isShowing ? 0 : daysAgo % 3,
      beforeBreak: isShowing ? viewers : 0,
      afterBreak: isShowing ? Math.round(viewers * 0.86) : 0,
    },
  })
  world.salons.set(id, salon)
  return salon
}

export function rememberCinema(world: World, start: number) {
  const named = (name: string) => [...world.communities.values()].find((community) => community.name === name)!
  const showingIn = ({ id, ownerId }: CommunityState) => {
    const room = world.channelsOf(id).find(({ type }) => type === 'VOICE')!
    return { type: 'community' as const, channelId: room.id, communityId: id, ownerId }
  }
  const conversations = [...world.conversations.values()]
  const pairs = conversations.filter(({ type }) => type === 'DM')
  const group = conversations.find(({ type }) => type === 'GROUP_DM')!

  for (let daysAgo = 88; daysAgo > 0; daysAgo -= 4) {
    // The same two people meet twice in a row.
    const pair = pairs[Math.floor(daysAgo / 8) % pairs.length]!
    const minutes = 84 + ((daysAgo * 13) % 50)
    const evening = { daysAgo, minutes }
    rememberSalon(world, start, {
      type: 'duo',
      channelId: pair.id,
      ownerId: pair.memberIds[0]!,
      viewers: 2,
      ...evening,
    })
    if (daysAgo % 3 === 0) {
      const friends = { type: 'friends', channelId: group.id, ownerId: group.memberIds[0]!, viewers: 4 } as const
      rememberSalon(world, start, { ...friends, ...evening })
    }
    if (daysAgo % 5 === 0) {
      rememberSalon(world, start, { ...showingIn(named('Uzay Günlüğü')), viewers: 24 + (daysAgo % 9), ...evening })
    }
  }

  const pixels = named('Piksel Atölyesi')
  const moderator = world.accountByName('nil')!.user.id
  const report = (salon: SalonState, reporter: string, daysAgo: number, more: Partial<Report> = {}) => {
    const given = {
      targetType: 'CINEMA_SALON',
      targetId: salon.id,
      targetUserId: null,
      community: null,
      reason: 'COPYRIGHT',
      details: 'Vizyondaki bir film gösterildi.',
      snapshot: salonSnapshot(world, salon),
    } as const
    const filed = draftReport(world, world.accountByName(reporter)!.user.id, given, start - daysAgo * DAY_MS)
    world.reports.set(filed.id, { ...filed, ...more })
  }
  const decided = (status: 'ACTIONED' | 'DISMISSED', daysAgo: number) => ({
    status,
    assigneeId: moderator,
    resolvedAt: world.iso(start - daysAgo * DAY_MS),
  })
  const films = [
    [17, 'Gece Yarısı Treni', 'can'],
    [14, 'Gece Yarısı Treni 2', 'irem'],
    [10, 'Sessiz Liman', 'defne'],
  ] as const
  for (const [daysAgo, title, reporter] of films) {
    const salon = rememberSalon(world, start, { ...showingIn(pixels), title, daysAgo, minutes: 96, viewers: 31 })
    report(salon, reporter, daysAgo - 0.5, decided('ACTIONED', daysAgo - 1))
  }
  const reason = '30 günde 3 onaylı telif şikayeti'
  world.staff.salonBans.set(pixels.id, { since: world.iso(start - 9 * DAY_MS), reason, liftedAt: null })
  const own = rememberSalon(world, start, {
    ...showingIn(named('Uzay Günlüğü')),
    ...{ title: 'Kendi çektiğimiz gökyüzü', daysAgo: 6, minutes: 70, viewers: 22 },
  })
  report(own, 'burak', 5.5, decided('DISMISSED', 5))
}
