import type { StaffEpinGame } from '@kelva/contract/staff/market'
import { CommunityIcon } from '@kelva/ui'

/** A game without a logo shows its initials. */
export const GameLogo = ({ game: { id, name, logoUrl }, size = 32 }: { game: StaffEpinGame; size?: number }) => (
  <CommunityIcon community={{ id, name: name.tr, icon: { src: logoUrl, art: null } }} size={size} radius={8} />
)
