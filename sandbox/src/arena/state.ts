/** The state of the arena: the searches, the teams, and the ratings. */
import type {
  ARENA_PLATFORMS,
  ArenaGame,
  ArenaGameProfile,
  ArenaListing,
  ArenaMode,
  ArenaSession,
  TeammateRating,
} from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'

/** A game as the staff see it; players see it only while it is open. */
export interface GameState extends Omit<ArenaGame, 'searching' | 'openListings' | 'modes' | 'roles' | 'image'> {
  shortName: string
  /** The address of an uploaded picture. */
  picture: string | null
  enabled: boolean
  position: number
  platforms: (typeof ARENA_PLATFORMS)[number][]
  modes: { code: ArenaMode; rankRequired: boolean; enabled: boolean }[]
  roles: { id: Snowflake; name: string; maxPerTeam: number | null }[]
}

/** Several teams have complained about somebody, and one of the staff looks into it. */
export interface ReviewFlag {
  id: Snowflake
  userId: Snowflake
  createdAt: number
  complaints: RatingState[]
  isOpen: boolean
}

/** Somebody of the sample world who is always up for a game. */
export interface SamplePlayer {
  userId: Snowflake
  trust: number | null
  hasMic: boolean
  /** The game that they play when nobody invites them to another. */
  gameId: Snowflake
}

/** The search of one player, or of a whole party. */
export interface Ticket {
  id: Snowflake
  /** The person who started the search comes first. */
  userIds: Snowflake[]
  /** The key of the request, so that a repeated one is no second search. */
  key: string | null
  gameId: Snowflake
  mode: ArenaMode
  teamSize: number
  region: string
  micRequired: boolean
  minTrust: number | null
  turkishOnly: boolean
  mics: Set<Snowflake>
  since: number
  /** When all of them last had a session. */
  seenAt: number
  isWidened: boolean
  /** Whether the player has been asked to look further. */
  isPrompted: boolean
  /** The range of ranks that players were last told. */
  shownRange: number
  proposalId: Snowflake | null
}

export interface Party {
  id: Snowflake
  gameId: Snowflake
  leaderId: Snowflake
  /** Everybody who was invited, in this order. */
  members: Map<Snowflake, { accepted: boolean; hasMic: boolean; answersAt: number | null }>
  usedAt: number
}

export interface ProposedPlayer {
  userId: Snowflake
  rankIndex: number | null
  roleId: Snowflake | null
  trust: number | null
  answer: 'PENDING' | 'ACCEPTED' | 'DECLINED'
  /** When a simulated person accepts. */
  acceptsAt: number | null
}

export interface Proposal {
  id: Snowflake
  gameId: Snowflake
  mode: ArenaMode
  ticketIds: Snowflake[]
  players: ProposedPlayer[]
  traits: { mic: boolean; turkish: boolean; trust80: boolean }
  createdAt: number
  expiresAt: number
}

export interface TeamMember {
  userId: Snowflake
  guest: boolean
  roleId: Snowflake | null
  joinedAt: number
  /** When they first came to the voice room. */
  arrivedAt: number | null
  /** Since when they have been missing from it. */
  awaySince: number
  leftAt: number | null
}

export interface Team {
  id: Snowflake
  name: string
  status: ArenaSession['status']
  source: ArenaSession['source']
  gameId: Snowflake
  mode: ArenaMode
  channelId: Snowflake
  members: TeamMember[]
  partyCode: string | null
  formedAt: number
  startedAt: number | null
  endedAt: number | null
  closesAt: number | null
  emptySince: number
  /** How long two of them have talked, by `pairKey`. */
  together: Map<string, number>
  /** The answers about continuing as a squad, of everybody who has rated. */
  squadWishes: Map<Snowflake, boolean>
  isSquadDecided: boolean
}

export interface RatingState extends TeammateRating {
  teamId: Snowflake
  raterId: Snowflake
  userId: Snowflake
  at: number
  /** By who has given it; 1 for most. */
  weight?: number
}

export interface SquadInvite {
  id: Snowflake
  gameId: Snowflake
  teamName: string
  answers: Map<Snowflake, boolean | null>
  /** Once two have accepted. */
  squadId: Snowflake | null
  createdAt: number
  expiresAt: number
}

/** Its members are those of its conversation. */
export interface Squad {
  id: Snowflake
  name: string
  gameId: Snowflake
  channelId: Snowflake
  /** How long some of them have talked, by day. */
  talkedMs: Map<string, number>
}

type ListingWishes = 'mode' | 'slotsTotal' | 'rankMin' | 'rankMax' | 'neededRoleIds' | 'micRequired' | 'language'

/** An owner's wishes. */
export interface ListingPlan extends Pick<ArenaListing, 'gameId' | 'description' | ListingWishes> {
  region: string
  minTrust: number | null
  communityId: Snowflake | null
  autoAccept: boolean
  pool: 'ADULT' | 'TEEN'
  /** The owner comes first. */
  userIds: readonly Snowflake[]
}

export interface ListingState extends ListingPlan {
  id: Snowflake
  teamId: Snowflake | null
  requests: Map<Snowflake, { status: 'PENDING' | 'REJECTED'; hasMic: boolean; at: number }>
  createdAt: number
  expiresAt: number
  extensionsLeft: number
  isClosed: boolean
}

export const pairKey = (a: Snowflake, b: Snowflake) => (a < b ? `${a}:${b}` : `${b}:${a}`)

export class ArenaState {
  readonly games = new Map<Snowflake, GameState>()
  readonly samplePlayers = new Map<Snowflake, SamplePlayer>()
  /** Whether sample people fill up teams. */
  hasCompany = true
  /** By user, then by game. */
  readonly profiles = new Map<Snowflake, Map<Snowflake, ArenaGameProfile>>()
  /** In the order of asking. */
  readonly tickets = new Map<Snowflake, Ticket>()
  readonly parties = new Map<Snowflake, Party>()
  readonly proposals = new Map<Snowflake, Proposal>()
  /** When people declined a team, by user. */
  readonly declines = new Map<Snowflake, number[]>()
  readonly cooldowns = new Map<Snowflake, number>()
  /** How long searches took that found a team; oldest first. */
  readonly waits: { at: number; gameId: Snowflake; mode: ArenaMode; seconds: number }[] = []
  /** Oldest first. */
  readonly teams = new Map<Snowflake, Team>()

  ticketOf(userId: Snowflake): Ticket | undefined {
    return [...this.tickets.values()].find((ticket) => ticket.userIds.includes(userId))
  }

  proposalOf(userId: Snowflake): Proposal | undefined {
    return [...this.proposals.values()].find((proposal) => proposal.players.some((player) => player.userId === userId))
  }

  /** The party that somebody leads or has joined. */
  partyOf(userId: Snowflake): Party | undefined {
    return [...this.parties.values()].find(
      ({ leaderId, members }) => leaderId === userId || members.get(userId)?.accepted,
    )
  }

  /** The team in which somebody plays now; guests only watch. */
  teamOf(userId: Snowflake): Team | undefined {
    return [...this.teams.values()].find(
      (team) =>
        isOpen(team) && team.members.some((member) => member.userId === userId && !member.guest && !member.leftAt),
    )
  }

  /** Oldest first. */
  readonly listings = new Map<Snowflake, ListingState>()
  /** What sample people look for players for, again and again. */
  readonly sampleListings: ListingPlan[] = []
  readonly ratings: RatingState[] = []
  readonly squadInvites = new Map<Snowflake, SquadInvite>()
  readonly squads = new Map<Snowflake, Squad>()
  /** Oldest first. */
  readonly reviewFlags = new Map<Snowflake, ReviewFlag>()
  /** How people answered the teams that were found for them; oldest first. */
  readonly readyAnswers: { at: number; accepted: boolean }[] = []

  /** The open listing in whose team somebody is. */
  listingOf(userId: Snowflake): ListingState | undefined {
    return [...this.listings.values()].find((listing) => !listing.isClosed && listing.userIds.includes(userId))
  }

  ratingOf(teamId: Snowflake, raterId: Snowflake, userId: Snowflake): RatingState | undefined {
    return this.ratings.find((one) => one.teamId === teamId && one.raterId === raterId && one.userId === userId)
  }

  profileOf(userId: Snowflake, gameId: Snowflake): ArenaGameProfile | undefined {
    return this.profiles.get(userId)?.get(gameId)
  }
}

export const isOpen = ({ status }: Team) => status === 'FORMING' || status === 'ACTIVE'
