import { AUTOMOD_TRIGGERS, type AutoModTrigger } from '@kelva/contract/moderation'
import { Icon, RadioGroup } from '@kelva/ui'
import { SettingsBlock } from '../../../shell/settingsKit'
import { useSafetyI18n } from '../safety/texts'
import type { RuleFieldsProps } from './fields'
import { TRIGGER_ICONS } from './summaries'

/** The trigger of the rule: a choice for a new rule, a text for a stored one. */
export function TriggerBlock({ draft, update, isStored }: RuleFieldsProps & { isStored: boolean }) {
  const { t } = useSafetyI18n()
  const { trigger } = draft
  const defaultName = (of: AutoModTrigger) => t(`triggers.${of}.defaultName`)

  function choose(next: AutoModTrigger) {
    // The default name changes with the trigger, a typed one does not.
    const isOwnName = draft.name.trim() !== '' && draft.name !== defaultName(trigger)
    update({ trigger: next, ...(!isOwnName && { name: defaultName(next) }) })
  }

  if (isStored) {
    return (
      <SettingsBlock id="am-trigger" title={t('editor.trigger')}>
        <div className="mod-trigger">
          <span className="mod-rule-icon">
            <Icon name={TRIGGER_ICONS[trigger]} size={20} />
          </span>
          <div className="mod-rule-text">
            <span className="qv-t-label">{t(`triggers.${trigger}.label`)}</span>
            <span className="qv-t-caption qv-c-2">{t(`triggers.${trigger}.description`)}</span>
            <span className="qv-t-caption qv-c-3">{t('editor.triggerLocked')}</span>
          </div>
        </div>
      </SettingsBlock>
    )
  }
  return (
    <SettingsBlock id="am-trigger" title={t('editor.trigger')} description={t('editor.triggerHelp')}>
      <RadioGroup
        label={t('editor.trigger')}
        value={trigger}
        onValueChange={choose}
        options={AUTOMOD_TRIGGERS.map((value) => ({
          value,
          label: t(`triggers.${value}.label`),
          description: t(`triggers.${value}.description`),
        }))}
      />
    </SettingsBlock>
  )
}
