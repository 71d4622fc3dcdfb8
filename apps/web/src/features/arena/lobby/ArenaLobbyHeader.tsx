import { WalletChip } from '../../../core/frame/shellModules'
import { useEconomyVisible } from '../../../core/server/platformConfig'
import { useArenaTrust } from '../api'
import { useArenaText } from '../arenaText'
import { TrustBadge } from '../trust'

/** What the arena is for; `ok` when the user may play. */
export function ArenaLobbyHeader({ ok }: { ok: boolean }) {
  const { t } = useArenaText()
  const { data: trust } = useArenaTrust(ok)
  const hasWallet = useEconomyVisible()
  return (
    <header className="arena-head">
      <div className="arena-head-text">
        <p className="arena-eyebrow">{t('eyebrow')}</p>
        <h2>{t('title')}</h2>
        <p className="arena-head-lead">{t('lead')}</p>
      </div>
      <div className="arena-head-badges">
        {hasWallet && <WalletChip />}
        {trust && <TrustBadge score={trust.score} band={trust.band} />}
      </div>
    </header>
  )
}
