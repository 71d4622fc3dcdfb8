/*
 * Tries a sample message against the list as it stands in the editor. The four lists become a
 * rule, useSampleTest turns the rule and the sample into an answer, and textOf puts the answer
 * into words for the status line.
 */
import type { PlatformList } from '@kelva/contract/staff/platformList'
import { joinClassNames, TextArea } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { type RuleTestAnswer, useSafetyI18n, useSampleTest } from '../../moderation'
import { useStaffI18n } from '../kit'

const SAMPLE_MAX = 2000

interface GlobalAutoModTesterProps {
  /** The unsaved list in the editor. */
  list: PlatformList
  /**
   * Has no influence on the test itself; when false, a note appears under a sample that is not
   * blank.
   */
  isOn: boolean
}

/** Shows whether the list would block a message, by the server's rules. */
export function GlobalAutoModTester({ list, isOn }: GlobalAutoModTesterProps) {
  const { t } = useStaffI18n()
  const { t: safetyText } = useSafetyI18n()
  const [sample, setSample] = useState('')
  const { keywords, allowList, regexes, domains } = list
  // Keeps the same rule object while the four lists are unchanged, so typing a sample or editing
  // the block message does not create a new rule.
  const rule = useMemo(
    () => ({ platformList: { keywords, allowList, regexes, domains } }),
    [keywords, allowList, regexes, domains],
  )
  const answer = useSampleTest(rule, sample)

  function textOf(one: RuleTestAnswer): string {
    if (one.kind === 'match') return t('automod.wouldBlock', { matched: one.matched })
    if (one.kind === 'none') return t('automod.wouldPass')
    // Every other kind needs its own text under "tester."; the problem is passed along for each of
    // them.
    return safetyText(`tester.${one.kind}`, { problem: safetyText('errors.regex.UNSAFE') })
  }

  return (
    <div className="staff-automod-tester">
      <TextArea
        label={t('automod.test')}
        help={t('automod.testHelp')}
        placeholder={safetyText('tester.placeholder')}
        rows={2}
        maxLength={SAMPLE_MAX}
        value={sample}
        onChange={(event) => setSample(event.target.value)}
      />
      <p
        role="status"
        className={joinClassNames('qv-t-sm staff-automod-verdict', answer.kind === 'match' && 'is-blocked')}
      >
        {textOf(answer)}
      </p>
      {!isOn && sample.trim() && <p className="qv-t-caption qv-c-3">{t('automod.offNote')}</p>}
    </div>
  )
}
