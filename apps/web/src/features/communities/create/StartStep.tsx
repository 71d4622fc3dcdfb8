import { Icon, type IconName } from '@kelva/ui'
import { usePlatformConfig } from '../../../core/server/platformConfig'
import { useI18nNamespace } from '../../../core/texts/i18n'

export function StartStep({ onCreate, onJoin }: { onCreate: () => void; onJoin: () => void }) {
  const { t } = useI18nNamespace('community')
  const mayCreate = usePlatformConfig(({ features }) => features.communityCreation)
  return (
    <div className="cwiz-start">
      <Choice
        icon="add-community"
        title={t('wizard.createChoice')}
        help={t(mayCreate ? 'wizard.createChoiceHelp' : 'errors.FEATURE_DISABLED')}
        disabled={!mayCreate}
        onClick={onCreate}
      />
      <span className="cwiz-or">{t('wizard.or')}</span>
      <Choice icon="invite" title={t('wizard.joinChoice')} help={t('wizard.joinChoiceHelp')} onClick={onJoin} />
    </div>
  )
}

interface ChoiceProps {
  icon: IconName
  title: string
  help: string
  disabled?: boolean
  onClick: () => void
}

function Choice({ icon, title, help, disabled, onClick }: ChoiceProps) {
  return (
    <button type="button" className="cwiz-choice" disabled={disabled} onClick={onClick}>
      <span className="cwiz-choice-icon">
        <Icon name={icon} size={24} />
      </span>
      <span className="cwiz-choice-text">
        <span className="qv-t-h3">{title}</span>
        <span className="qv-t-sm qv-c-2">{help}</span>
      </span>
      {!disabled && <Icon name="chevron-right" size={18} className="qv-c-3" />}
    </button>
  )
}
