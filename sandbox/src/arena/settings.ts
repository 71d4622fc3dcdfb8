/** The rules and times by which the arena runs. */

const SECOND_MS = 1000
const MINUTE_MS = 60 * SECOND_MS
const HOUR_MS = 60 * MINUTE_MS
const DAY_MS = 24 * HOUR_MS

export const ARENA_SETTINGS = {
  /** Opens the pool of those from 15 to 17. */
  teenPool: false,
  regions: [
    { code: 'TR', label: { tr: 'Türkiye', en: 'Türkiye' } },
    { code: 'EU', label: { tr: 'Avrupa', en: 'Europe' } },
  ],

  readyCheckMs: 15 * SECOND_MS,
  widenPromptMs: 10 * MINUTE_MS,
  ticketMs: 20 * MINUTE_MS,
  /** Ranks above and below a player's own: at first, how often one more is added, and how far it goes. */
  rankRange: { start: 2, widenMs: 20 * SECOND_MS, max: { RANKED: 4, NORMAL: 8, CASUAL: 8 } },
  scoreWeights: { rank: 0.4, role: 0.3, trust: 0.2, wait: 0.1 },
  /** For the first, second, third and every later match declined within a day. */
  declinePenaltyMs: [0, MINUTE_MS, 5 * MINUTE_MS, 15 * MINUTE_MS],
  declineMemoryMs: DAY_MS,

  listingMinutes: 60,

  /** A team has begun by then, whoever is missing. */
  gatherMs: 2 * MINUTE_MS,
  endedOpenMs: 10 * MINUTE_MS,
  emptyEndMs: 15 * MINUTE_MS,
  sessionMs: 4 * HOUR_MS,
  leftEarlyMs: 5 * MINUTE_MS,
  punctualMs: 3 * MINUTE_MS,
  guestsMax: 2,

  ratingWindowMs: DAY_MS,
  /** Votes between people who talked for less do not count. */
  minOverlapMs: 10 * MINUTE_MS,
  pairRatingMs: 7 * DAY_MS,
  /** Later than this a vote moves the score, so that nobody can tell whose it was. */
  ratingDelayMs: HOUR_MS,
  noRematchMs: 30 * DAY_MS,
  trust: {
    weights: { rematch: 0.6, completion: 0.25, punctuality: 0.15 },
    prior: 0.8,
    priorWeight: 5,
    halfLifeMs: 60 * DAY_MS,
    friendWeight: 0.5,
    minRatings: 5,
    recentSessions: 30,
    minTagRaters: 3,
    bands: { very_good: 85, good: 70, medium: 50 },
  },
  /** Players below this are brought together with each other only. */
  lowTrustBelow: 50,
  /** New players may come where no higher score is asked for. */
  newPlayerMaxMinTrust: 70,

  squadMax: 10,
  squadInviteMs: 48 * HOUR_MS,
  recentTeammateMs: 30 * DAY_MS,

  tags: [
    { code: 'communication', label: { tr: 'İyi iletişim', en: 'Good communication' } },
    { code: 'team_player', label: { tr: 'Takım oyuncusu', en: 'Team player' } },
    { code: 'calm', label: { tr: 'Sakin', en: 'Calm' } },
    { code: 'tactical', label: { tr: 'Taktik bilen', en: 'Tactical' } },
    { code: 'patient', label: { tr: 'Yeni başlayana sabırlı', en: 'Patient with beginners' } },
    { code: 'fun', label: { tr: 'Eğlenceli', en: 'Fun' } },
  ],
  reasons: [
    { code: 'mic_off', label: { tr: 'Mikrofonu hep kapalıydı', en: 'Mic was always off' } },
    { code: 'rude', label: { tr: 'Kaba davrandı', en: 'Was rude' } },
    { code: 'left_match', label: { tr: 'Maçı bıraktı', en: 'Left the match' } },
    { code: 'rank_mismatch', label: { tr: 'Rankı tutmuyordu', en: 'Rank did not match' } },
    { code: 'sabotage', label: { tr: 'Oyunu sabote etti', en: 'Sabotaged the game' } },
    { code: 'other', label: { tr: 'Diğer', en: 'Other' } },
  ],
} as const
