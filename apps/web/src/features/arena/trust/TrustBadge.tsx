import type { ArenaTrustBand } from '@kelva/contract/arena'
import { Badge, type BadgeTone } from '@kelva/ui'
import { useArenaText } from '../arenaText'

export const TRUST_BAND_TONES: Readonly<Record<ArenaTrustBand, BadgeTone>> = {
  new: 'neutral',
  very_good: 'success',
  good: 'accent',
  medium: 'warning',
  low: 'danger',
}

interface TrustBadgeProps {
  /** null while too few have rated. */
  score: number | null
  band: ArenaTrustBand
}

/** The user's score in a few characters. */
export function TrustBadge({ score, band }: TrustBadgeProps) {
  const { t } = useArenaText()
  return (
    <Badge tone={TRUST_BAND_TONES[band]} icon="shield">
      {score === null ? t('trust.new') : t('trust.short', { score })}
    </Badge>
  )
}
