/*
 * Tries the unsaved draft of a rule on a sample message and describes the outcome. Draft, sample
 * and link settings go into `useRuleTest`, and the `kind` of its answer selects the icon and the
 * text; a match also lists the actions that would run. A draft about invite links first needs the
 * community's own invite codes, and until these have arrived a loading or failure text takes the
 * place of the answer.
 */
import { PLATFORM_HOSTS } from '@kelva/contract/automodMatcher'
import { LIMITS } from '@kelva/contract/limits'
import { AUTOMOD_METADATA_DEFAULTS } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { Icon, type IconName, joinClassNames, TextArea } from '@kelva/ui'
import { type ReactNode, useId, useMemo, useState } from 'react'
import { useCommunityInvites } from '../../../core/communities/communities'
import { API_BASE_URL, linkOrigin, SITE_URL } from '../../../core/host/config'
import { useSafetyI18n } from '../safety/texts'
import { buildRuleActions, type RuleDraft } from './ruleDraft'
import { type LinkSettings, numberOr, testerInviteHosts } from './ruleTest'
import type { RuleTestAnswer } from './ruleTester'
import { formatAutoModDuration } from './summaries'
import { useActionSummary } from './useActionSummary'
import { useRuleTest } from './useRuleTest'

interface AutoModTesterProps {
  communityId: Snowflake
  draft: RuleDraft
}

/** Where the platform's pages, pictures and GIFs are. */
const OWN_HOSTS = [...PLATFORM_HOSTS, ...[linkOrigin, API_BASE_URL, SITE_URL].map((address) => new URL(address).host)]

/**
 * Kinds that are not listed, such as `spam`, get the info icon.
 */
const ANSWER_ICONS: Partial<Record<RuleTestAnswer['kind'], IconName>> = {
  match: 'warning',
  none: 'check',
  tooSlow: 'warning',
}

/** Shows what the rule in the editor would do to a message. */
export function AutoModTester({ communityId, draft }: AutoModTesterProps) {
  const { t } = useSafetyI18n()
  const titleId = useId()
  const [sample, setSample] = useState('')
  // For other triggers no codes are needed, and `links` is there from the first render.
  const { links, state } = useLinkSettings(communityId, draft.trigger === 'INVITE_LINK')
  const answer = useRuleTest(draft, sample, links)
  // A blank sample has nothing to wait for, so the normal answer is shown. After a failed load
  // `links` stays null, and this stays true with the text for the failure.
  const isWaiting = !links && sample.trim() !== ''
  const { kind } = answer
  // The status element stays mounted while its content changes, which lets screen readers announce
  // each new result. While the codes are awaited, the icon and the highlight of the answer are
  // held back along with its text.
  return (
    <section className="mod-tester" aria-labelledby={titleId}>
      <h3 id={titleId} className="qv-t-h3 mod-tester-title">
        <Icon name="sparkle" size={18} />
        {t('tester.title')}
      </h3>
      <p className="qv-t-caption qv-c-3">{t('tester.description')}</p>
      <TextArea
        label={t('tester.input')}
        placeholder={t('tester.placeholder')}
        help={draft.trigger === 'MENTION_SPAM' && t('tester.mentionHint')}
        rows={4}
        maxLength={LIMITS.messageLength}
        value={sample}
        onChange={(event) => setSample(event.target.value)}
      />
      <div
        role="status"
        aria-live="polite"
        aria-label={t('tester.resultLabel')}
        className={joinClassNames('mod-tester-result', !isWaiting && kind === 'match' && 'is-match')}
      >
        <Icon name={(!isWaiting && ANSWER_ICONS[kind]) || 'info'} size={18} />
        <div className="mod-tester-lines">
          {isWaiting ? t(`tester.invites.${state}`) : <Answer answer={answer} draft={draft} />}
        </div>
      </div>
      {!draft.enabled && <p className="qv-t-caption qv-c-2">{t('tester.disabledNote')}</p>}
      <p className="qv-t-caption qv-c-3">{t('tester.exemptNote')}</p>
    </section>
  )
}

/** Without the community's own codes, its own links would count as links to others. */
function useLinkSettings(communityId: Snowflake, isNeeded: boolean) {
  const { data, error } = useCommunityInvites(communityId, isNeeded)
  const links = useMemo<LinkSettings | null>(() => {
    // Only the data counts here, not the error: codes that are already at hand remain in use if a
    // later request fails.
    if (isNeeded && !data) return null
    return {
      inviteHosts: testerInviteHosts(location.hostname),
      ownHosts: OWN_HOSTS,
      ownInviteCodes: data?.map(({ code }) => code) ?? [],
    }
  }, [isNeeded, data])
  // Has a meaning only while `links` is null; after a successful load it still says `loading`, but
  // nobody reads it then.
  return { links, state: error ? 'failed' : 'loading' }
}

function Answer({ answer, draft }: { answer: RuleTestAnswer; draft: RuleDraft }) {
  const { t } = useSafetyI18n()
  const defaults = AUTOMOD_METADATA_DEFAULTS
  switch (answer.kind) {
    case 'tooSlow':
      return t('tester.tooSlow', { problem: t('errors.regex.UNSAFE') })
    case 'spam': {
      // One sample cannot show a repetition, so there is no verdict for this kind. The limit and
      // the time window are explained instead, along with the fingerprint of the sample.
      const window = formatAutoModDuration(t, numberOr(draft.duplicateWindowSec, defaults.duplicateWindowSec))
      return (
        <>
          <span>{t('tester.spam')}</span>
          <span>
            {t('tester.spamRule', { limit: numberOr(draft.duplicateLimit, defaults.duplicateLimit), window })}
          </span>
          <code className="mod-code">{t('tester.spamFingerprint', { fingerprint: answer.fingerprint })}</code>
        </>
      )
    }
    case 'match':
    case 'none': {
      // `mentions` is undefined when the answer holds no count. A count of 0 is a real result and
      // has to get the text about mentions, hence the comparison with undefined further down.
      const { kind, mentions: count } = answer
      const limit = numberOr(draft.mentionLimit, defaults.mentionLimit)
      const matched = kind === 'match' ? answer.matched : ''
      // Picks one of four texts. An answer of kind `none` with 3 mentions and a limit of 5 uses
      // `tester.noneMentions` with both numbers, while one without a count uses `tester.none`.
      const text =
        count === undefined
          ? t(kind === 'match' ? 'tester.matched' : 'tester.none', { matched })
          : t(kind === 'match' ? 'tester.matchedMentions' : 'tester.noneMentions', { count, limit })
      return (
        <>
          <strong className="mod-tester-found">{text}</strong>
          {kind === 'match' && <WouldRun draft={draft} />}
        </>
      )
    }
    default:
      // The remaining kinds carry no values and are shown by a text of the same name, so a new
      // kind needs an entry under `tester`.
      return t(`tester.${answer.kind}`)
  }
}

function WouldRun({ draft }: { draft: RuleDraft }): ReactNode {
  const { t } = useSafetyI18n()
  // The draft is first turned into rule actions, so the tester and the rows of the rule list
  // describe them through the same hook. An empty summary is replaced by the text for no actions.
  const actions = useActionSummary(useMemo(() => buildRuleActions(draft), [draft]))
  return (
    <>
      <span className="qv-t-caption qv-c-3">{t('tester.wouldRun')}</span>
      <span>{actions || t('tester.noActions')}</span>
    </>
  )
}
