import { AUTOMOD_LIMITS, type AutoModTrigger } from '@kelva/contract/moderation'
import { Banner, RadioGroup } from '@kelva/ui'
import { NumberField } from '../../../shell/parts/NumberField'
import { SettingsBlock } from '../../../shell/settingsKit'
import { useSafetyI18n } from '../safety/texts'
import { autoModFieldId, type RuleFieldsProps } from './fields'
import { AllowListField, DomainsField, KeywordsField, RegexesField } from './listFields'

/** The settings of the trigger. */
export function ConfigurationBlock(props: RuleFieldsProps) {
  const { t } = useSafetyI18n()
  const Configuration = CONFIGURATIONS[props.draft.trigger]
  return (
    <SettingsBlock id="am-config" title={t('editor.configTitle')}>
      <Configuration {...props} />
    </SettingsBlock>
  )
}

function KeywordConfiguration({ draft, update, errorOf }: RuleFieldsProps) {
  const { t } = useSafetyI18n()
  return (
    <>
      <div id={autoModFieldId('keywords')}>
        <KeywordsField
          label={t('editor.keywords')}
          error={errorOf('keywords')}
          values={draft.keywords}
          onValuesChange={(keywords) => update({ keywords })}
        />
      </div>
      <div id={autoModFieldId('regexes')}>
        <RegexesField
          error={errorOf('regexes')}
          values={draft.regexes}
          onValuesChange={(regexes) => update({ regexes })}
        />
      </div>
      <div id={autoModFieldId('allowList')}>
        <AllowListField
          error={errorOf('allowList')}
          values={draft.allowList}
          onValuesChange={(allowList) => update({ allowList })}
        />
      </div>
    </>
  )
}

function MentionConfiguration({ draft, update, errorOf }: RuleFieldsProps) {
  const { t } = useSafetyI18n()
  return (
    <div id={autoModFieldId('mentionLimit')} className="mod-number">
      <NumberField
        label={t('editor.mentionLimit')}
        help={t('editor.mentionLimitHelp')}
        error={errorOf('mentionLimit')}
        min={AUTOMOD_LIMITS.mentionLimitMin}
        max={AUTOMOD_LIMITS.mentionLimitMax}
        value={draft.mentionLimit}
        onValueChange={(mentionLimit) => update({ mentionLimit })}
      />
    </div>
  )
}

function LinkConfiguration({ draft, update, errorOf }: RuleFieldsProps) {
  const { t } = useSafetyI18n()
  return (
    <>
      <RadioGroup
        label={t('editor.linkMode')}
        value={draft.linkMode}
        onValueChange={(linkMode) => update({ linkMode })}
        options={(['deny', 'allow'] as const).map((value) => ({
          value,
          label: t(`editor.linkModes.${value}.label`),
          description: t(`editor.linkModes.${value}.description`),
        }))}
      />
      <div id={autoModFieldId('domains')}>
        <DomainsField
          label={t('editor.domains')}
          help={t('editor.domainsHelp')}
          error={errorOf('domains')}
          values={draft.domains}
          onValuesChange={(domains) => update({ domains })}
        />
      </div>
    </>
  )
}

function InviteConfiguration() {
  const { t } = useSafetyI18n()
  return <Banner icon="invite">{t('editor.inviteInfo')}</Banner>
}

function SpamConfiguration({ draft, update, errorOf }: RuleFieldsProps) {
  const { t } = useSafetyI18n()
  return (
    <div className="mod-pair">
      <div id={autoModFieldId('duplicateLimit')}>
        <NumberField
          label={t('editor.duplicateLimit')}
          help={t('editor.duplicateLimitHelp')}
          error={errorOf('duplicateLimit')}
          min={AUTOMOD_LIMITS.duplicateLimitMin}
          max={AUTOMOD_LIMITS.duplicateLimitMax}
          value={draft.duplicateLimit}
          onValueChange={(duplicateLimit) => update({ duplicateLimit })}
        />
      </div>
      <div id={autoModFieldId('duplicateWindowSec')}>
        <NumberField
          label={t('editor.duplicateWindow')}
          help={t('editor.duplicateWindowHelp')}
          error={errorOf('duplicateWindowSec')}
          min={AUTOMOD_LIMITS.duplicateWindowMinSec}
          max={AUTOMOD_LIMITS.duplicateWindowMaxSec}
          value={draft.duplicateWindowSec}
          onValueChange={(duplicateWindowSec) => update({ duplicateWindowSec })}
        />
      </div>
    </div>
  )
}

const CONFIGURATIONS: Record<AutoModTrigger, (props: RuleFieldsProps) => React.ReactNode> = {
  KEYWORD: KeywordConfiguration,
  SPAM: SpamConfiguration,
  MENTION_SPAM: MentionConfiguration,
  LINK: LinkConfiguration,
  INVITE_LINK: InviteConfiguration,
}
