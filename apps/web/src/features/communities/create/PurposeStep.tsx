import { COMMUNITY_PURPOSES, type CommunityPurpose } from '@kelva/contract/tables'
import { Icon, joinClassNames } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { radioItemProps } from '../../../shell/parts/radioItems'
import { ONE_CLICK, PURPOSE_ICONS } from './wizardModel'

interface PurposeStepProps {
  value: CommunityPurpose | null
  onChange: (purpose: CommunityPurpose) => void
}

export function PurposeStep({ value, onChange }: PurposeStepProps) {
  const { t } = useI18nNamespace('community')
  return (
    <div role="radiogroup" aria-label={t('wizard.steps.purpose.title')} className="cwiz-cards" {...ONE_CLICK}>
      {COMMUNITY_PURPOSES.map((purpose) => (
        <button
          key={purpose}
          {...radioItemProps(COMMUNITY_PURPOSES, purpose, value ?? undefined, onChange)}
          className={joinClassNames('cwiz-card', purpose === value && 'is-on')}
        >
          <Icon name={PURPOSE_ICONS[purpose]} size={22} />
          <span className="qv-t-h3">{t(`wizard.purposes.${purpose}.label`)}</span>
          <span className="qv-t-sm qv-c-2">{t(`wizard.purposes.${purpose}.help`)}</span>
        </button>
      ))}
    </div>
  )
}
