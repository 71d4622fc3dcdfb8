import type { AutoModMetadata, AutoModRule, AutoModTrigger } from '@kelva/contract/moderation'
import { expect, test } from 'vitest'
import { ApiError } from '../../../core/server/api'
import { buildRuleBody, buildRulePatch, newRuleDraft, type RuleDraft, ruleDraftFromRule } from './ruleDraft'
import { mapServerRuleErrors, validateNewRule } from './ruleErrors'
import { runRuleTest, testerInviteHosts } from './ruleTest'

const draft = (fields: Partial<RuleDraft> = {}): RuleDraft => ({ ...newRuleDraft('KEYWORD', 'Kural'), ...fields })

const stored: AutoModRule = {
  id: '9',
  communityId: '5',
  name: 'Kural',
  trigger: 'KEYWORD',
  metadata: { keywords: ['a'] },
  actions: [{ type: 'TIMEOUT', durationSec: 7200 }],
  exemptRoles: ['1', '2'],
  exemptChannels: [],
  enabled: true,
}

test('only the fields of the trigger are sent, without blanks and repetitions', () => {
  expect(
    buildRuleBody(
      draft({
        name: ' Kural ',
        keywords: [' a ', ' '],
        domains: ['evil.com'],
        customMessage: ' ',
        timeout: true,
        exemptRoles: ['1', '1'],
      }),
    ),
  ).toEqual({
    name: 'Kural',
    trigger: 'KEYWORD',
    metadata: { keywords: ['a'], regexes: [], allowList: [] },
    actions: [{ type: 'BLOCK_MESSAGE' }, { type: 'TIMEOUT', durationSec: 600 }],
    exemptRoles: ['1'],
    exemptChannels: [],
    enabled: true,
  })
})

test.each<[string, Partial<RuleDraft>, object]>([
  ['nothing', {}, {}],
  ['blanks and another order', { name: 'Kural ', exemptRoles: ['2', '1', '2'] }, {}],
  ['one list', { allowList: ['kel'] }, { metadata: { allowList: ['kel'] } }],
  [
    'an action',
    { timeoutSec: 60, enabled: false },
    { actions: [{ type: 'TIMEOUT', durationSec: 60 }], enabled: false },
  ],
])('a change of %s is sent as one', (_, edits, patch) => {
  const base = ruleDraftFromRule(stored)
  expect(buildRulePatch(base, { ...base, ...edits })).toEqual(patch)
})

test.each<[Partial<RuleDraft>, object]>([
  [{}, { keywords: { code: 'keywordsRequired' } }],
  [{ keywords: [' '], regexes: ['a+'] }, {}],
  // The blank entry is not sent: the position counts in the sent list.
  [{ keywords: [' ', 'a', 'x'.repeat(61)] }, { keywords: { code: 'keywordTooLong', value: 'x'.repeat(61) } }],
  [
    { regexes: ['a', '(a+)+'] },
    { regexes: { code: 'regexProblem', value: '(a+)+', problem: 'UNSAFE', regexCode: 'nested_quantifier' } },
  ],
  [{ trigger: 'LINK' }, { domains: { code: 'domainsRequired' } }],
  [{ trigger: 'LINK', linkMode: 'allow' }, {}],
  [
    { trigger: 'SPAM', name: ' ', duplicateLimit: Number.NaN },
    { name: { code: 'nameRequired' }, duplicateLimit: { code: 'duplicateLimitRange' } },
  ],
  [{ keywords: ['a'], blockMessage: false }, { actions: { code: 'actionRequired' } }],
  [
    { keywords: ['a'], blockMessage: false, sendAlert: true, timeout: true, timeoutSec: 59 },
    { alertChannelId: { code: 'alertChannelRequired' }, timeoutSec: { code: 'timeoutRange' } },
  ],
])('%o: %o', (fields, errors) => {
  expect(validateNewRule(draft(fields)).errors).toEqual(errors)
})

const refusal = (code: string, details: unknown, message = '') => new ApiError(400, code, message, details as never)

test.each<[ApiError, object]>([
  [refusal('UNKNOWN_ROLE', null), { exemptRoles: { code: 'unknownRole' } }],
  [refusal('UNKNOWN_CHANNEL', { channelId: '51' }), { alertChannelId: { code: 'unknownChannel' } }],
  [refusal('UNKNOWN_CHANNEL', { channelId: '52' }), { exemptChannels: { code: 'unknownChannel' } }],
  [refusal('VALIDATION_ERROR', { channelId: '51' }), { alertChannelId: { code: 'alertChannelType' } }],
  [refusal('VALIDATION_ERROR', { field: 'metadata.keywords' }), { keywords: { code: 'keywordsRequired' } }],
  [refusal('VALIDATION_ERROR', { field: 'name' }, 'en fazla 100'), { name: { code: 'nameTooLong' } }],
  [
    refusal('VALIDATION_ERROR', [
      { path: '/metadata/keywords/1', message: 'En fazla 60' },
      { path: 'metadata.keywords', message: 'too_big' },
      { path: 'metadata/regexes/0', problem: 'lookaround' },
      { path: 'actions/1/channelId' },
      { path: 7 },
    ]),
    {
      keywords: { code: 'keywordTooLong', value: 'b' },
      regexes: { code: 'regexProblem', value: '(?=a)', problem: 'UNSUPPORTED', regexCode: 'lookaround' },
      alertChannelId: { code: 'alertChannelRequired' },
    },
  ],
  [refusal('RATE_LIMITED', [{ path: 'name' }]), {}],
])('a refusal by the server is shown at its field (%#)', (error, errors) => {
  const sent = draft({ keywords: ['a', 'b'], regexes: ['(?=a)'], sendAlert: true, alertChannelId: '51' })
  expect(mapServerRuleErrors(error, sent)).toEqual(errors)
})

const links = {
  inviteHosts: testerInviteHosts('WWW.Topluluk.example'),
  ownHosts: ['topluluk.example'],
  ownInviteCodes: ['Bizim'],
}

test.each<[AutoModTrigger, Partial<AutoModMetadata>, string, object]>([
  ['KEYWORD', { keywords: ['a'] }, ' \n', { kind: 'empty' }],
  ['KEYWORD', { regexes: ['(a+)+'] }, 'aaa', { kind: 'unconfigured' }],
  ['KEYWORD', { keywords: ['kel*'], allowList: ['kelebek'] }, 'Kelebek keller', { kind: 'match', matched: 'kel' }],
  ['SPAM', {}, ' SELAM\n millet', { kind: 'spam', fingerprint: 'selam millet' }],
  ['INVITE_LINK', {}, 'kelva.gg/Bizim', { kind: 'none' }],
  ['INVITE_LINK', {}, 'kelva.gg/Bizim kelva.gg/bizim', { kind: 'match', matched: 'bizim' }],
  ['INVITE_LINK', {}, 'https://topluluk.example/invite/baska', { kind: 'match', matched: 'baska' }],
  ['LINK', { linkMode: 'allow' }, 'https://topluluk.example/c/1', { kind: 'none' }],
  ['MENTION_SPAM', { mentionLimit: 2 }, '<@1> <@1> <@&1>', { kind: 'none', mentions: 2 }],
  ['MENTION_SPAM', { mentionLimit: 2 }, '<@1> <@&1> @everyone @here', { kind: 'match', matched: '3', mentions: 3 }],
  ['MENTION_SPAM', { mentionLimit: Number.NaN }, '<@1> `<@2>`', { kind: 'none', mentions: 1 }],
])('the tester on %s %o: %o', (trigger, metadata, sample, result) => {
  expect(runRuleTest(draft({ trigger, ...metadata }), sample, links)).toEqual(result)
})
