/*
 * Runs bodies through the schemas for creating and changing moderation rules, and single names
 * through the one for domains. Refusals are compared by the path of each issue, not by its
 * message, so texts can change freely while a problem reported at another field fails.
 */
import { expect, test } from 'vitest'
import { autoModRuleCreateSchema, autoModRulePatchSchema, domainSchema } from './automodRequests'
import { MAX_TIMEOUT_SECONDS } from './moderation'

/**
 * The spaces around the name are there to be trimmed; the first test expects them gone.
 */
const rule = { trigger: 'KEYWORD', name: ' Küfür ', actions: [{ type: 'BLOCK_MESSAGE' }] }
const places = (value: object) =>
  autoModRuleCreateSchema.safeParse({ ...rule, ...value }).error?.issues.map(({ path }) => path.join('/')) ?? []

test('a new rule gets defaults for missing fields, a change gets none', () => {
  expect(autoModRuleCreateSchema.parse(rule)).toEqual({
    ...rule,
    name: 'Küfür',
    metadata: {},
    exemptRoles: [],
    exemptChannels: [],
    enabled: true,
  })
  // The trigger is dropped because the patch schema does not know that key, and no other field is
  // filled in.
  expect(autoModRulePatchSchema.parse({ trigger: 'LINK', metadata: { allowList: [' kel '] } })).toEqual({
    metadata: { allowList: ['kel'] },
  })
})

// Issues come in the schema's field order, so `mentionLimit` stands before `duplicateLimit`
// although the input has them reversed.
test.each<[object, string[]]>([
  [{ actions: [] }, ['actions']],
  [{ actions: [{ type: 'BLOCK_MESSAGE' }, { type: 'BLOCK_MESSAGE' }] }, ['actions']],
  [{ actions: [{ type: 'BLOCK_MESSAGE' }, { type: 'SEND_ALERT', channelId: '' }] }, ['actions/1/channelId']],
  [{ actions: [{ type: 'TIMEOUT', durationSec: 59 }] }, ['actions/0/durationSec']],
  [{ actions: [{ type: 'TIMEOUT', durationSec: MAX_TIMEOUT_SECONDS + 1 }] }, ['actions/0/durationSec']],
  [{ actions: [{ type: 'TIMEOUT', durationSec: MAX_TIMEOUT_SECONDS }] }, []],
  [{ metadata: { regexes: ['a', 'b+', '(a+)+'] } }, ['metadata/regexes/2']],
  [{ metadata: { keywords: Array(1001).fill('a') } }, ['metadata/keywords']],
  [{ metadata: { duplicateLimit: 1, mentionLimit: 2.5 } }, ['metadata/mentionLimit', 'metadata/duplicateLimit']],
  [{ exemptRoles: Array(21).fill('1') }, ['exemptRoles']],
])('for %o the platform refuses %o', (value, refused) => {
  expect(places(value)).toEqual(refused)
})

test('domains', () => {
  expect(domainSchema.parse(' *.Alt.Example.COM ')).toBe('*.alt.example.com')
  const refused = ['localhost', `a.${'x'.repeat(25)}`, 'a.*.com', 'https://a.com', 'ö.com']
  // Comparing the names that got through, not a count, makes a failure show which one.
  expect(refused.filter((domain) => domainSchema.safeParse(domain).success)).toEqual([])
})
