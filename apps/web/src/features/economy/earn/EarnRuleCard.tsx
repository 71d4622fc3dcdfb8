import type { EarnRule } from '@kelva/contract/market'
import { Icon, Meter } from '@kelva/ui'
import { useMarketText } from '../useMarketText'
import { ZelReward } from '../ZelReward'
import { isRuleDone, ruleLimit, ruleProgress } from './ruleProgress'
import '@kelva/ui/components/Card/Card.css'
import '../marketSubpage.css'
import './earn.css'

interface EarnRuleCardProps {
  rule: EarnRule
  /** Minutes of active voice today. */
  voiceMinutes: number
}

/** One way to earn ZEL: what it pays, for what, how often, and the user's progress. */
export function EarnRuleCard({ rule, voiceMinutes }: EarnRuleCardProps) {
  const { t, n } = useMarketText()
  const progress = ruleProgress(rule, voiceMinutes)
  const numbers = Object.fromEntries(Object.entries(rule.config).map(([name, value]) => [name, n(value)]))
  return (
    <li className="qv-card eco-panel eco-rule">
      <div className="eco-rule-head">
        <h3 className="qv-t-h3">{t(`rules.names.${rule.code}`)}</h3>
        <ZelReward amount={rule.amount} />
      </div>
      <p className="qv-t-sm qv-c-2">{t(`rules.help.${rule.code}`, { replace: numbers })}</p>
      <p className="qv-t-caption qv-c-3">
        {t(`rules.limit.${rule.period}`, { count: rule.maxPerPeriod, max: n(ruleLimit(rule)) })}
      </p>
      {progress && (
        <Meter
          kind="progress"
          size="sm"
          label={t(progress.unit === 'minutes' ? 'earn.voiceToday' : 'earn.progress')}
          value={progress.value}
          max={Math.max(1, progress.max)}
          valueText={t(progress.unit === 'minutes' ? 'earn.minutes' : 'earn.progressValue', {
            value: n(progress.value),
            max: n(progress.max),
          })}
        />
      )}
      {isRuleDone(rule) && (
        <p className="qv-t-caption qv-c-2 eco-done">
          <Icon name="check" size={16} />
          {t('earn.done')}
        </p>
      )}
    </li>
  )
}
