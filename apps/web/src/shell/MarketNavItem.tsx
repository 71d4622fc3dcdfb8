import { Icon, NavRow } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useWalletStore } from '../core/economy/wallet'
import { useEconomyVisible } from '../core/server/platformConfig'

/** The link to the market with the user's balance, while the economy is open to them. */
export function MarketNavItem({ active }: { active: boolean }) {
  const { t } = useTranslation('shell')
  const isVisible = useEconomyVisible()
  const balance = useWalletStore((wallet) => wallet.balance)
  if (!isVisible) return null
  return (
    <NavRow
      icon="gift"
      label={t('nav.market')}
      href="/market"
      active={active}
      meta={
        // Balances are grouped alike in every language.
        balance !== null && (
          <span className="nav-zel-balance">
            <Icon name="zel" size={12} />
            {t('nav.marketBalance', { value: balance.toLocaleString('tr-TR') })}
          </span>
        )
      }
    />
  )
}
