/** The sample people's earlier teammates, and their ratings. */
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { World } from '../state'
import { reviewPlayer } from './review'
import { gameNamed } from './sampleGames'
import { pairKey, type Squad, type Team } from './state'

/** How long ago it ended, name, game, players, and the complaint that the others made about the last player. */
const TEAMS: [endedAgo: number, name: string, slug: string, players: string[], complaint?: string][] = [
  [26 * DAY_MS, 'Kızıl Şafak', 'son-kale', ['kuzgun', 'ruzgar', 'deniz']],
  [21 * DAY_MS, 'Sessiz Adımlar', 'son-kale', ['ayca', 'pusula', 'deniz']],
  [17 * DAY_MS, 'Son Tur', 'gokyuzu-adalari', ['melisa', 'noktavirgul', 'ece', 'deniz']],
  [12 * DAY_MS, 'Demir Çember', 'top-pesinde', ['tetik', 'deniz'], 'mic_off'],
  [11 * DAY_MS, 'Kör Nokta', 'kor-vadi', ['gececi', 'umay', 'tetik'], 'rude'],
  [9 * DAY_MS, 'Mavi Alev', 'son-kale', ['sarp', 'lavinya', 'ayca', 'ece', 'deniz']],
  [6 * DAY_MS, 'Gri Bölge', 'kor-vadi', ['bulut', 'nehir', 'tetik'], 'sabotage'],
  [2 * DAY_MS, 'Kırık Pusula', 'kivilcim', ['poyraz', 'deniz']],
  [DAY_MS, 'Yarım Kalan', 'son-kale', ['simsek', 'dalga', 'tetik'], 'rude'],
  [3 * HOUR_MS, 'Gece Nöbeti', 'son-kale', ['inci', 'lavinya', 'deniz']],
]

/**
 * The first tag is given in every friendly rating. It stands here a second time, so that some
 * raters end up giving that tag alone.
 */
const TAGS = ['communication', 'calm', 'team_player', 'communication', 'fun'] as const

/**
 * The teams are added from the oldest to the latest, and recentTeammates relies on this, as it
 * reads the map backwards to find the latest first.
 */
export function rememberTeams(world: World, start: number) {
  const idOf = (username: string) => world.accountByName(username)?.user.id ?? ''
  for (const [endedAgo, name, slug, players, complaint] of TEAMS) {
    const endedAt = start - endedAgo
    const userIds = players.map(idOf)
    const team = rememberTeam(world, { name, slug, userIds, endedAt })
    for (const raterId of userIds) {
      // People who are signed in from this machine rate for themselves.
      if (!world.accounts.get(raterId)?.resident) continue
      for (const [index, userId] of userIds.entries()) {
        if (userId === raterId) continue
        // Only the last player in the row is complained about; that player still rates the others
        // kindly.
        const isComplaint = complaint !== undefined && index === userIds.length - 1
        // The second tag depends on both people's places. In the first team, kuzgun at 0 gives
        // deniz at 2 the tag at index 2, team_player; ruzgar at 1 reaches index 3, which is
        // communication again, and the set below drops the repetition.
        const tagCodes = isComplaint ? [] : [TAGS[0], TAGS[(index + userIds.indexOf(raterId)) % TAGS.length]!]
        const said = {
          rematch: !isComplaint,
          tagCodes: [...new Set(tagCodes)],
          reasonCodes: isComplaint ? [complaint] : [],
        }
        world.arena.ratings.push({ teamId: team.id, raterId, userId, ...said, at: endedAt + 5 * MINUTE_MS })
      }
      // Only residents have spoken about a squad here; for the others the wish stays missing,
      // which is not the same as a no.
      team.squadWishes.set(raterId, true)
    }
    for (const _ of userIds) world.arena.readyAnswers.push({ at: team.formedAt, accepted: true })
  }
  // This has to wait until all ratings are in, because the complaints are read from them. Teams
  // are counted, not complaints: Kör Nokta, Gri Bölge and Yarım Kalan bring two complaints each,
  // six in all, but only three teams.
  reviewPlayer(world, idOf('tetik'))

  const deniz = idOf('deniz')
  const squad = { name: 'Mavi Alev', gameId: gameNamed(world, 'son-kale').id }
  rememberSquad(world, squad, [deniz, ...['ece', 'ayca', 'sarp'].map(idOf)], start - 8 * DAY_MS)
  // The invitation is left half answered: poyraz has said yes and deniz has not spoken, so it
  // shows up for deniz, and a yes from him would found the squad.
  const inviteId = world.newId(start - 20 * HOUR_MS)
  world.arena.squadInvites.set(inviteId, {
    ...{ id: inviteId, gameId: gameNamed(world, 'kivilcim').id, teamName: 'Kırık Pusula', squadId: null },
    answers: new Map([
      [idOf('poyraz'), true],
      [deniz, null],
    ]),
    createdAt: start - 20 * HOUR_MS,
    expiresAt: start - 20 * HOUR_MS + world.staff.setting('arena').squadInviteHours * HOUR_MS,
  })
}

/** Its members have put the conversation away; it can still be read. */
function rememberRoom(world: World, name: string, memberIds: Snowflake[], at: number, arena?: 'TEAM'): Snowflake {
  // The id is made for the past moment and not for now, in keeping with the age of the
  // conversation.
  const id = world.newId(at)
  const room = { id, type: 'GROUP_DM', name, memberIds, iconUrl: null, ownerId: null, lastMessageId: null } as const
  // Only a team's room is marked as belonging to the arena and closed; a squad's room is an
  // ordinary group conversation that can go on.
  world.conversations.set(id, { ...room, ...(arena && { arena, isClosed: true }) })
  for (const userId of memberIds) world.accounts.get(userId)?.closedConversations.add(id)
  return id
}

function rememberTeam(
  world: World,
  { name, slug, userIds, endedAt }: { name: string; slug: string; userIds: Snowflake[]; endedAt: number },
): Team {
  const game = gameNamed(world, slug)
  const { sessionEndedOpenMinutes, ratingWindowHours } = world.staff.setting('arena')
  // The times must fit together: a team lasts 48 minutes, starts one minute after forming, and its
  // players have talked for 45 of the remaining 47.
  const formedAt = endedAt - 48 * MINUTE_MS
  // Comparing the ids takes each pair once and nobody with themselves, so three players give 3
  // pairs and five give 10.
  const pairs = userIds.flatMap((a) => userIds.flatMap((b) => (a < b ? [pairKey(a, b)] : [])))
  const team: Team = {
    ...{
      id: world.newId(formedAt),
      name,
      status: 'CLOSED',
      source: 'QUEUE',
      gameId: game.id,
      mode: game.modes[0]!.code,
    },
    channelId: rememberRoom(world, name, [...userIds], formedAt, 'TEAM'),
    members: userIds.map((userId, index) => ({
      ...{ userId, guest: false, roleId: game.roles[index]?.id ?? null, leftAt: null },
      ...{ joinedAt: formedAt, arrivedAt: formedAt + MINUTE_MS, awaySince: endedAt },
    })),
    partyCode: null,
    ...{ formedAt, startedAt: formedAt + MINUTE_MS, endedAt, closesAt: endedAt + sessionEndedOpenMinutes * MINUTE_MS },
    emptySince: endedAt,
    together: new Map(pairs.map((key) => [key, 45 * MINUTE_MS])),
    squadWishes: new Map(),
    isSquadDecided: world.now() >= endedAt + ratingWindowHours * HOUR_MS,
  }
  // The caller goes on filling squadWishes after this, which works because the map holds the same
  // object that is returned.
  world.arena.teams.set(team.id, team)
  return team
}

/**
 * Nobody has talked yet in the new squad's records, so its reward has to be earned from the start.
 */
function rememberSquad(
  world: World,
  { name, gameId }: Pick<Squad, 'name' | 'gameId'>,
  userIds: Snowflake[],
  at: number,
) {
  const id = world.newId(at)
  world.arena.squads.set(id, {
    id,
    name,
    gameId,
    channelId: rememberRoom(world, name, userIds, at),
    talkedMs: new Map(),
  })
}
