/** The lists of words, addresses and the like in a rule. The platform's own list uses the same fields and limits. */

import { checkRegexSafety } from '@kelva/contract/automodMatcher'
import { DOMAIN_LENGTH, domainSchema } from '@kelva/contract/automodRequests'
import { AUTOMOD_LIMITS } from '@kelva/contract/moderation'
import { toCode } from '@kelva/shared/folding'
import { TokenInput, type TokenInputProps } from '@kelva/ui'
import { useCallback, useId, useRef, useState } from 'react'
import { useRefusedEntry } from '../../../shell/parts/refusedEntries'
import { useSafetyI18n } from '../safety/texts'
import './listFields.css'

const NO_SEPARATORS: readonly string[] = []
const DOMAIN_SEPARATORS = [',', ' ', ';']
const SYNTAX = { word: 'kelime', prefix: 'kelime*', suffix: '*kelime', anywhere: '*kelime*' } as const

/** Reports to the form that a refused entry is still in the field. */
function ListField(props: Omit<TokenInputProps, 'onRefusedChange'>) {
  const box = useRef<HTMLDivElement>(null)
  const [isRefused, setIsRefused] = useState(false)
  const [round, setRound] = useState(0)
  const field = useCallback(() => box.current?.querySelector('input'), [])
  const empty = useCallback(() => setRound((last) => last + 1), [])
  useRefusedEntry(isRefused, field, empty)
  return (
    <div ref={box}>
      <TokenInput key={round} {...props} onRefusedChange={setIsRefused} />
    </div>
  )
}

type ListFieldProps = Pick<TokenInputProps, 'values' | 'onValuesChange' | 'error'>

/** Keywords, with an explanation of the star before or after one. */
export function KeywordsField(props: ListFieldProps & { label: string }) {
  const { t } = useSafetyI18n()
  const syntaxId = useId()
  return (
    <div className="mod-field">
      <ListField
        placeholder={t('editor.keywordsPlaceholder')}
        help={t('editor.keywordsHelp')}
        maxItems={AUTOMOD_LIMITS.keywords}
        maxLength={AUTOMOD_LIMITS.keywordLength}
        {...props}
      />
      <h3 id={syntaxId} className="qv-field-label mod-syntax-title">
        {t('editor.syntaxLabel')}
      </h3>
      <dl className="mod-syntax" aria-labelledby={syntaxId}>
        {Object.entries(SYNTAX).map(([kind, sample]) => (
          <div key={kind}>
            <dt>
              <code>{sample}</code>
            </dt>
            <dd>{t(`editor.syntax.${kind}`)}</dd>
          </div>
        ))}
      </dl>
    </div>
  )
}

/** Words that are allowed although they contain a keyword. */
export function AllowListField(props: ListFieldProps) {
  const { t } = useSafetyI18n()
  return (
    <ListField
      label={t('editor.allowList')}
      placeholder={t('editor.allowListPlaceholder')}
      help={t('editor.allowListHelp')}
      maxItems={AUTOMOD_LIMITS.allowList}
      maxLength={AUTOMOD_LIMITS.keywordLength}
      {...props}
    />
  )
}

export function RegexesField(props: ListFieldProps) {
  const { t } = useSafetyI18n()
  const refusal = useCallback(
    (pattern: string) => {
      const check = checkRegexSafety(pattern)
      return check.ok ? null : t(`errors.regexCode.${check.code}`)
    },
    [t],
  )
  return (
    <ListField
      label={t('editor.regexes')}
      placeholder={t('editor.regexesPlaceholder')}
      help={t('editor.regexesHelp')}
      maxItems={AUTOMOD_LIMITS.regexes}
      maxLength={AUTOMOD_LIMITS.regexLength}
      separators={NO_SEPARATORS}
      validate={refusal}
      validateWhileTyping
      mono
      {...props}
    />
  )
}

/** The host name of the pasted text: people copy whole addresses. */
export const normalizeDomainInput = (text: string): string =>
  toCode(text)
    .replace(/^[a-z][a-z0-9+.-]*:\/\//, '')
    .replace(/[/?#].*$/s, '')
    .replace(/^www\./, '')

export function DomainsField(props: ListFieldProps & { label: string; help: string }) {
  const { t } = useSafetyI18n()
  const refusal = useCallback(
    (domain: string) => (domainSchema.safeParse(domain).success ? null : t('errors.domainInvalid')),
    [t],
  )
  return (
    <ListField
      placeholder={t('editor.domainsPlaceholder')}
      maxItems={AUTOMOD_LIMITS.domains}
      maxLength={DOMAIN_LENGTH}
      separators={DOMAIN_SEPARATORS}
      normalize={normalizeDomainInput}
      validate={refusal}
      {...props}
    />
  )
}
