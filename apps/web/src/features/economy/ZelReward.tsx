import { useMarketText } from './useMarketText'
import './zelReward.css'

/** An amount to earn, such as +50 ZEL. */
export function ZelReward({ amount }: { amount: number }) {
  const { t, n } = useMarketText()
  return <strong className="eco-reward">{t('zel', { value: `+${n(amount)}` })}</strong>
}
