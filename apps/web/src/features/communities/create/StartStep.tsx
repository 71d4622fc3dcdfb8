import { Icon, type IconName } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'

export function StartStep({ onCreate, onJoin }: { onCreate: () => void; onJoin: () => void }) {
  const { t } = useI18nNamespace('community')
  const choice = (icon: IconName, text: 'createChoice' | 'joinChoice', onClick: () => void) => (
    <button type="button" className="cwiz-choice" onClick={onClick}>
      <span className="cwiz-choice-icon">
        <Icon name={icon} size={24} />
      </span>
      <span className="cwiz-choice-text">
        <span className="qv-t-h3">{t(`wizard.${text}`)}</span>
        <span className="qv-t-sm qv-c-2">{t(`wizard.${text}Help`)}</span>
      </span>
      <Icon name="chevron-right" size={18} className="qv-c-3" />
    </button>
  )
  return (
    <div className="cwiz-start">
      {choice('add-community', 'createChoice', onCreate)}
      <span className="cwiz-or">{t('wizard.or')}</span>
      {choice('invite', 'joinChoice', onJoin)}
    </div>
  )
}
