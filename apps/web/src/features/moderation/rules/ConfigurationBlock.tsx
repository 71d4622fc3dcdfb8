import { Banner, RadioGroup, TokenInput } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { useCallback, useId } from 'react'
import { checkRegexSafety } from '../../../core/domain/automodMatcher'
import { DOMAIN_LENGTH, domainSchema } from '../../../core/domain/automodRequests'
import { AUTOMOD_LIMITS, type AutoModTrigger } from '../../../core/domain/moderation'
import { NumberField, SettingsBlock } from '../../../shell/settingsKit'
import { useSafetyI18n } from '../safety/texts'
import { autoModFieldId, type RuleFieldsProps } from './fields'

const NO_SEPARATORS: readonly string[] = []
const DOMAIN_SEPARATORS = [',', ' ', ';']
const SYNTAX = { word: 'kelime', prefix: 'kelime*', suffix: '*kelime', anywhere: '*kelime*' } as const

/** What the trigger looks for. */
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
  const syntaxId = useId()
  const regexRefusal = useCallback((pattern: string) => regexText(t, pattern), [t])
  return (
    <>
      <div id={autoModFieldId('keywords')} className="mod-field">
        <TokenInput
          label={t('editor.keywords')}
          placeholder={t('editor.keywordsPlaceholder')}
          help={t('editor.keywordsHelp')}
          error={errorOf('keywords')}
          maxItems={AUTOMOD_LIMITS.keywords}
          maxLength={AUTOMOD_LIMITS.keywordLength}
          values={draft.keywords}
          onValuesChange={(keywords) => update({ keywords })}
        />
        <h3 id={syntaxId} className="qv-field-label mod-syntax-title">
          {t('editor.syntaxLabel')}
        </h3>
        <dl className="mod-syntax" aria-labelledby={syntaxId}>
          {Object.entries(SYNTAX).map(([kind, sample]) => (
            <div key={kind}>
              <dt>
                <code className="mod-code">{sample}</code>
              </dt>
              <dd>{t(`editor.syntax.${kind}`)}</dd>
            </div>
          ))}
        </dl>
      </div>
      <div id={autoModFieldId('regexes')}>
        <TokenInput
          label={t('editor.regexes')}
          placeholder={t('editor.regexesPlaceholder')}
          help={t('editor.regexesHelp')}
          error={errorOf('regexes')}
          maxItems={AUTOMOD_LIMITS.regexes}
          maxLength={AUTOMOD_LIMITS.regexLength}
          separators={NO_SEPARATORS}
          validate={regexRefusal}
          validateWhileTyping
          mono
          values={draft.regexes}
          onValuesChange={(regexes) => update({ regexes })}
        />
      </div>
      <div id={autoModFieldId('allowList')}>
        <TokenInput
          label={t('editor.allowList')}
          placeholder={t('editor.allowListPlaceholder')}
          help={t('editor.allowListHelp')}
          error={errorOf('allowList')}
          maxItems={AUTOMOD_LIMITS.allowList}
          maxLength={AUTOMOD_LIMITS.keywordLength}
          values={draft.allowList}
          onValuesChange={(allowList) => update({ allowList })}
        />
      </div>
    </>
  )
}

function regexText(t: TFunction, pattern: string): string | null {
  const check = checkRegexSafety(pattern)
  return check.ok ? null : t(`errors.regexCode.${check.code}`)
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

/** The host of whatever was pasted: people copy whole addresses. */
const hostOfInput = (text: string): string =>
  text
    .toLowerCase()
    .replace(/^[a-z][a-z0-9+.-]*:\/\//, '')
    .replace(/[/?#].*$/s, '')
    .replace(/^www\./, '')

function LinkConfiguration({ draft, update, errorOf }: RuleFieldsProps) {
  const { t } = useSafetyI18n()
  const refusal = useCallback(
    (domain: string) => (domainSchema.safeParse(domain).success ? null : t('errors.domainInvalid')),
    [t],
  )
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
        <TokenInput
          label={t('editor.domains')}
          placeholder={t('editor.domainsPlaceholder')}
          help={t('editor.domainsHelp')}
          error={errorOf('domains')}
          maxItems={AUTOMOD_LIMITS.domains}
          maxLength={DOMAIN_LENGTH}
          separators={DOMAIN_SEPARATORS}
          normalize={hostOfInput}
          validate={refusal}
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
