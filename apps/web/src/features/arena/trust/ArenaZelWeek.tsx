import { Icon } from '@kelva/ui'
import { useArenaTrust } from '../api'
import { useArenaText } from '../arenaText'
import './trust.css'

/** The user's earnings in this week for being a good teammate. */
export function ArenaZelWeek() {
  const { t } = useArenaText()
  const amount = useArenaTrust().data?.zelThisWeek
  // Zero is shown too; without an amount there is nothing to earn.
  if (typeof amount !== 'number') return null
  return (
    <p className="arena-week">
      <Icon name="sparkle" size={18} />
      <span>
        <b>{t('trust.zelWeek', { amount })}</b>
        <span className="qv-t-caption qv-c-3">{t('trust.zelWeekSub')}</span>
      </span>
    </p>
  )
}
