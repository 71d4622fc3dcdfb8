import type { ReactNode } from 'react'

interface TrustCardProps {
  /** In place of the user's handle. */
  subtitle?: ReactNode
  /** Follows after everything else. */
  footer?: ReactNode
  /** Draws the frame of a card. */
  framed?: boolean
}

/** What teammates say of the user, in numbers. */
export function TrustCard(_: TrustCardProps) {
  return null
}

/** The same on the user's own profile. */
export const ProfileTrustCard = () => <TrustCard framed />
