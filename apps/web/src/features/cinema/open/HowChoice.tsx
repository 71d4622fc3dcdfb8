/*
 * Offers two cards, 'sync' and 'screen', of which exactly one is on. Which one is derived through
 * isScreenShare and not read from the stored choice, so a choice of 'screen' shows as 'sync' where
 * sharing is refused. The same refusal switches off the screen card and fills its tooltip.
 */
import { Badge, Icon, type IconName, joinClassNames, Tooltip } from '@kelva/ui'
import type { ReactNode } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { ChoiceGroup } from './ChoiceGroup'
import { isScreenShare, type SalonChoices, screenRefusal } from './salonPlan'

interface HowChoiceProps {
  choices: SalonChoices
  onChange: (how: SalonChoices['how']) => void
}

/** Whether everybody plays the film, or one shows it to the others. */
export function HowChoice({ choices, onChange }: HowChoiceProps) {
  const { t } = useI18nNamespace('cinema')
  // With how 'screen' and type 'community', screenRefusal gives a key, so this is false and the
  // sync card is on. The stored choice is left alone and counts again once the type allows
  // sharing.
  const isScreen = isScreenShare(choices)
  const refusal = screenRefusal(choices.type)
  return (
    <ChoiceGroup label={t('open.how')}>
      <div className="cin-open-cards">
        <HowCard
          icon="refresh"
          how="sync"
          isOn={!isScreen}
          badge={<Badge tone="accent">{t('open.recommended')}</Badge>}
          onClick={() => onChange('sync')}
        />
        <HowCard
          icon="screen-share"
          how="screen"
          isOn={isScreen}
          refusal={refusal && t(refusal)}
          onClick={() => onChange('screen')}
        />
      </div>
    </ChoiceGroup>
  )
}

interface HowCardProps {
  icon: IconName
  /**
   * Part of the text keys as well: 'sync' reads open.sync, open.syncBody and open.syncFoot, so a
   * new value needs all three texts.
   */
  how: SalonChoices['how']
  isOn: boolean
  badge?: ReactNode
  /** The reason why it cannot be chosen. */
  refusal?: string | null
  onClick: () => void
}

/**
 * A refused card loses its click handler and gets aria-disabled instead of the disabled attribute,
 * so that it can still take the focus and show the reason in its tooltip.
 */
function HowCard({ icon, how, isOn, badge, refusal, onClick }: HowCardProps) {
  const { t } = useI18nNamespace('cinema')
  const card = (
    <button
      type="button"
      aria-pressed={isOn}
      aria-disabled={refusal ? true : undefined}
      className={joinClassNames('cin-open-card', isOn && 'is-on')}
      onClick={refusal ? undefined : onClick}
    >
      <span className="cin-open-card-head">
        <Icon name={icon} size={20} />
        <span className="qv-t-h3">{t(`open.${how}`)}</span>
        {badge}
      </span>
      <span className="qv-t-sm qv-c-2">{t(`open.${how}Body`)}</span>
      <span className="qv-t-caption qv-c-3 cin-open-card-foot">{t(`open.${how}Foot`)}</span>
    </button>
  )
  return refusal ? <Tooltip content={refusal}>{card}</Tooltip> : card
}
