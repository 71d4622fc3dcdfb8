export { ArenaZelWeek } from './ArenaZelWeek'
export { TrustBadge } from './TrustBadge'
export { ProfileTrustCard, TrustCard } from './TrustCard'
