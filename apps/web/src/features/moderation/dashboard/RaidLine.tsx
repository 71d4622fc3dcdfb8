import type { ModerationSummary } from '@kelva/contract/moderation'
import { Banner } from '@kelva/ui'
import { useDateText } from '../../../shell/parts/dates'
import { useModerationI18n } from '../parts/texts'

/** How many people are joining at the moment, and whether invites are open. */
export function RaidLine({ raid }: { raid: ModerationSummary['raid'] }) {
  const { t } = useModerationI18n()
  const { full } = useDateText()
  const { threshold, autoPause, joinsLastMinute: joins, invitesPausedUntil } = raid
  const isPaused = invitesPausedUntil !== null && Date.parse(invitesPausedUntil) > Date.now()
  return (
    <Banner icon="members" tone={isPaused ? 'warning' : undefined} live="off">
      {threshold > 0 ? t('dashboard.raid', { joins, threshold }) : t('dashboard.raidOff', { joins })}
      {threshold > 0 && autoPause && <span className="qv-c-3">{` · ${t('dashboard.raidAutoPause')}`}</span>}
      {isPaused && <strong>{` · ${t('dashboard.invitesPaused', { date: full(invitesPausedUntil) })}`}</strong>}
    </Banner>
  )
}
