/*
 * Feeds staff settings and request bodies to their schemas and checks the first message that comes
 * back. Rows built on a shared base object change one field by spread, so the outcome can be
 * traced to that field. A separate test looks at the parsed value instead, because there the
 * schema rewrites its input.
 */
import { expect, test } from 'vitest'
import { EpinItemInput, QuestInput, WalletAdjustInput } from './commerceRequests'
import { SettingRegistry } from './settingRegistry'
import { SETTING_DEFAULTS } from './settings'

const both = (text: string) => ({ tr: text, en: text })
/**
 * The economy row changes only `epinTryEnabled`, so its refusal depends on the market being closed
 * in these defaults.
 */
const { arena, economy, limits } = SETTING_DEFAULTS
const [region] = arena.regions
/**
 * Refused as it stands, since `en` is empty while the banner is on; the same texts pass with
 * `enabled: false`.
 */
const banner = { enabled: true, tone: 'info', message: { tr: 'Bakım', en: '' } }
const sender = { name: 'KELVA', replyTo: '' }
/**
 * Accepted as it stands: the cost of 900 is below the price of 1000, and a manual code may have a
 * null `providerSku`. A cost of 1001 is one above the price.
 */
const code = {
  ...{ kind: 'EPIN', source: 'manual', sku: 'kod_100', name: both('100 elmas'), description: both(''), icon: 'gift' },
  ...{ enabled: true, featured: false, position: 0, providerSku: null, gameId: '1', reason: 'Yeni paket' },
  ...{ priceTryKurus: 1000, costTryKurus: 900 },
}
const quest = {
  ...{
    source: 'SPONSOR',
    sponsorName: 'Kıyı',
    title: both('Gez'),
    description: both(''),
    rewardZel: 10,
    budgetZel: 100,
  },
  ...{ linkUrl: 'https://example.com/', goalType: 'LINK_CLICK_AND_RETURN', goalValue: 1, perUserLimit: 1, minAge: 18 },
  ...{ startsAt: '2027-01-01T00:00:00Z', endsAt: '2027-02-01T00:00:00Z', minAccountAgeDays: 0, enabled: true },
  reason: 'Anlaşma',
}

test.each([
  ['a banner in one language', SettingRegistry.maintenanceBanner, banner, 'Bant açıkken iki dilde de mesaj gerekli.'],
  ['a banner that is off', SettingRegistry.maintenanceBanner, { ...banner, enabled: false }, null],
  ['an age below the floor', SettingRegistry.signupAge, { minAge: 14 }, 'En düşük yaş 15.'],
  ['more recordings than there is room for', SettingRegistry.limits, { ...limits, recordingsConcurrent: 11 }, /10/],
  ['a sender who looks like an address', SettingRegistry.mailSender, { ...sender, name: 'a@b' }, /^Gönderen adında/],
  [
    'an answer to nowhere',
    SettingRegistry.mailSender,
    { ...sender, replyTo: 'nobody' },
    'Geçerli bir e-posta adresi gir.',
  ],
  [
    'the same region twice',
    SettingRegistry.arena,
    { ...arena, regions: [region, region] },
    'Bölge kodları tekrar etmemeli.',
  ],
  ['three penalties', SettingRegistry.arena, { ...arena, declinePenaltyMinutes: [0, 1, 5] }, /./],
  ['codes in a closed market', SettingRegistry.economy, { ...economy, epinTryEnabled: true }, /^Market kapalıyken/],
  ['a code at a loss', EpinItemInput, { ...code, costTryKurus: 1001 }, 'Maliyet satış fiyatından yüksek olamaz.'],
  ['a code of no provider', EpinItemInput, { ...code, source: 'provider' }, 'Sağlayıcı ürün kodu gerekli.'],
  ['a code at a profit', EpinItemInput, code, null],
  ['a visit for nobody', QuestInput, { ...quest, source: 'PLATFORM' }, /^Bağlantı görevi/],
  ['a visit for a sponsor', QuestInput, quest, null],
  ['a correction by nothing', WalletAdjustInput, { amount: 0, reason: 'Hata' }, 'Miktar 0 olamaz.'],
])('%s', (_, schema, value, refusal) => {
  // An accepted value has no error and gives null, so a row with null expects acceptance. Later
  // issues are not looked at.
  const message = schema.safeParse(value).error?.issues[0]?.message ?? null
  if (refusal instanceof RegExp) expect(message).toMatch(refusal)
  else expect(message).toBe(refusal)
})

test('the address for answers is kept in small letters', () => {
  // Spaces around both fields go, but only the address loses its capitals.
  expect(SettingRegistry.mailSender.parse({ name: ' KELVA ', replyTo: 'Destek@Kelva.test ' })).toEqual({
    name: 'KELVA',
    replyTo: 'destek@kelva.test',
  })
})
