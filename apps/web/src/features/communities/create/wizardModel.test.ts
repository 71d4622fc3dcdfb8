import { expect, test } from 'vitest'
import { channelOf } from '../../../core/realtime/fixtures'
import { readyInviteChannel, validateIdentity } from './wizardModel'

test.each([
  ['a name of one letter', ' a ', '', { name: 'wizard.errors.nameShort' }],
  ['a name beyond the limit', 'a'.repeat(101), '', { name: 'wizard.errors.nameLong' }],
  ['a description beyond the limit', 'Ada', 'x'.repeat(301), { description: 'wizard.errors.descriptionLong' }],
  ['blanks at the ends', ` ${'a'.repeat(100)} `, `${'x'.repeat(300)}  `, {}],
])('%s', (_, name, description, problems) => {
  expect(validateIdentity(name, description)).toEqual(problems)
})

const category = channelOf('5', '1', { type: 'CATEGORY' })
const voice = channelOf('5', '2', { type: 'VOICE' })
const text = channelOf('5', '3')
const news = channelOf('5', '4', { type: 'ANNOUNCEMENT' })

test.each([
  ['the system channel', [category, text, news], '4', '4'],
  ['else one to read', [category, voice, text], null, '3'],
  ['else any', [category, voice], '9', '2'],
  ['nowhere, in a community of categories', [category], '1', null],
])('the first invite leads to %s', (_, channels, systemChannelId, expected) => {
  expect(readyInviteChannel({ channels, systemChannelId })).toBe(expected)
})
