/*
 * Tests the audit log through the rendered section, with the server's answers replaced by a mock
 * and the community fed in through gateway events. Two tables check how entries and single changes
 * read; the remaining tests cover value formatting, date range, filters, target validation and
 * hidden invite codes. Cache, session and community are set up anew before each test, while the
 * expected texts are Turkish and need their namespaces loaded first.
 */
import type { AuditLogEntry } from '@kelva/contract/communities'
import { DAY_MS } from '@kelva/contract/durations'
import { permissionMask } from '@kelva/contract/permissions'
import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { channelOf, communityOf, ME, readyOf, roleOf, settingsOf, userOf } from '../../../core/realtime/fixtures'
import { api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { AuditLogSection } from './AuditLogSection'
import { auditValueText, describeAuditChange } from './auditChanges'

/**
 * The markup in the name shows that user text comes out literally, although the sentences
 * themselves are rendered with a bold tag.
 */
const ece = userOf('2', { displayName: 'Ece <b>Y</b>', username: 'ece' })

let lastId = 100
/**
 * Takes the target type from the first part of the action, so ROLE_UPDATE gets ROLE. Fields passed
 * in override the defaults, and the running id keeps entries distinct.
 */
const entryOf = (action: string, fields: Partial<AuditLogEntry> = {}): AuditLogEntry => ({
  id: String(lastId++),
  actorId: '1',
  action,
  targetType: action.split('_')[0]!,
  changes: [],
  createdAt: new Date().toISOString(),
  ...fields,
})

/** Answers with these pages, whatever is asked. */
function answer(...pages: AuditLogEntry[][]) {
  return vi.spyOn(api, 'get').mockImplementation(async (_, options) => {
    // The cursor is simply the index of the page: no cursor means page 0, whose next is "1" if
    // there is a second page and null if not.
    const place = Number(options?.query?.before ?? 0)
    return {
      entries: pages[place],
      users: [ME, ece],
      next: place + 1 < pages.length ? String(place + 1) : null,
    } as never
  })
}

beforeAll(() => ensureNamespaces(['communitySettings', 'community']))
beforeEach(() => {
  // Otherwise a test could be served the entries an earlier one had cached under the same filters.
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  const roles = [roleOf('5', { name: '@everyone', isEveryone: true }), roleOf('50', { name: 'Ekip' })]
  handleDispatch('READY', readyOf({ communities: [communityOf('5', { roles, channels: [channelOf('5', '51')] })] }))
})

/**
 * Leaving out the second name imitates a deletion, which knows only the old one.
 */
const named = (old?: string, now?: string) => [{ key: 'name', old, new: now }]

// Covers current names from the store, recorded names for deleted targets, missing targets, an
// unknown author, an entry without an author and an unknown action.
test.each<[string, AuditLogEntry]>([
  ['Ada @Ekip rolünü güncelledi', entryOf('ROLE_UPDATE', { targetId: '50', changes: named('Eski', 'Yeni') })],
  ['Ada @Eski rolünü sildi', entryOf('ROLE_DELETE', { targetId: '59', changes: named('Eski') })],
  ['Ada @everyone rolünü güncelledi', entryOf('ROLE_UPDATE', { targetId: '5' })],
  ['Ada #silinmiş kanal kanalını sildi', entryOf('CHANNEL_DELETE', { targetId: '59' })],
  ['Ada Ece <b>Y</b> adlı üyeyi uyardı', entryOf('MEMBER_WARN', { targetId: '2' })],
  ["Bilinmeyen kullanıcı — webhook'unu sildi", entryOf('WEBHOOK_DELETE', { actorId: '9' })],
  ['KELVA olağan dışı katılım hızı için baskın uyarısı verdi', entryOf('COMMUNITY_RAID_ALERT', { actorId: null })],
  ['Ada bu sürümün henüz adlandıramadığı bir işlem yaptı', entryOf('SOUND_CREATE', { targetId: '77' })],
])('an entry reads "%s"', async (sentence, entry) => {
  answer([entry])
  await openApp(<AuditLogSection communityId="5" />)
  // The time follows directly in the text content, so the sentence has to end exactly there.
  expect((await screen.findByRole('listitem')).textContent).toContain(`${sentence}şimdi`)
})

// The expected text joins label, old and new side without spaces, because the arrow between them
// is an icon and adds no text.
test.each<[string, string, unknown, unknown]>([
  ['İzinlerİzin değişmedi', 'permissions', '8', '8'],
  ['İzin verilenler+ Mesaj gönder− Kanalları görüntüle', 'allow', mask('VIEW_CHANNEL'), mask('SEND_MESSAGES')],
  ['Eklenen roller+ Ekip+ silinmiş rol', '$add', undefined, ['50', '59']],
  ['Kaldırılan roller− Ekip', '$remove', ['50'], null],
  ['Renk—Mor', 'color', null, 'role-violet'],
  ['AFK kanalı#silinmiş kanal#channel-51', 'afkChannelId', 59, '51'],
  ['Yaş sınırı—Açık', 'nsfw', undefined, true],
  ['Doğrulama seviyesiYokOrta', 'verificationLevel', 0, 2],
  ['Yavaş modYok90 saniye', 'rateLimitPerUser', 0, 90],
  ['Geçerlilik süresiAsla1 gün', 'maxAgeSec', 0, 86_400],
  ['En fazla kullanım∞5', 'maxUses', 0, 5],
  ['SahipAda999', 'ownerId', '1', '999'],
  ['futureKey—a, —, 3', 'futureKey', [], ['a', null, 3]],
])('a change reads "%s"', async (text, key, old, now) => {
  // The action stays the same whatever the key, since the reading of a change depends on its key
  // and values alone.
  answer([entryOf('ROLE_UPDATE', { targetId: '50', changes: [{ key, old, new: now }] })])
  await openApp(<AuditLogSection communityId="5" />)
  await userEvent.click(await screen.findByRole('button', { name: '1 değişiklik', expanded: false }))
  expect(document.querySelector('dl')?.textContent).toBe(text)
})

/**
 * A function declaration, because the table above calls it before this line is reached.
 */
function mask(...names: Parameters<typeof permissionMask>): string {
  return String(permissionMask(...names))
}

test('long values are cut, and what is no mask counts as none', () => {
  // The JSON around the text takes 8 characters, so a length of 160 needs 152 times x.
  const recordOf = (length: number) => ({ a: 'x'.repeat(length - '{"a":""}'.length) })
  expect(auditValueText(recordOf(160))).toHaveLength(160)
  // One character over the limit leaves the first 157 and an ellipsis.
  expect(auditValueText(recordOf(161))).toMatch(/^.{157}…$/)
  expect(auditValueText([{ label: 'Site', url: 'https://a.example' }])).toBe('Site (https://a.example)')
  // None of these is a run of digits, so each reads as 0 and equals the new mask.
  for (const old of [null, '', '-8', 8.5, 'x']) {
    expect(describeAuditChange({ key: 'deny', old, new: '0' })).toMatchObject({ added: [], removed: [] })
  }
})

test('the list ends where the chosen days do, and people seen before can still be chosen', async () => {
  // Eight days lies just outside the seven-day range chosen below.
  const old = { actorId: '2', createdAt: new Date(Date.now() - 8 * DAY_MS).toISOString() }
  const get = answer([entryOf('EMOJI_CREATE'), entryOf('EMOJI_CREATE', old)], [entryOf('EMOJI_CREATE', old)])
  await openApp(<AuditLogSection communityId="5" />)
  const rows = () => screen.queryAllByRole('listitem').length
  const more = () => screen.queryByRole('button', { name: 'Daha fazla yükle' })
  await waitFor(() => expect(rows()).toBe(2))
  expect(more()).not.toBeNull()
  await userEvent.click(screen.getByRole('radio', { name: '7 gün' }))
  // A second page exists, but the last loaded entry is already too old, so the button has to go.
  expect([rows(), more()]).toEqual([1, null])
  // Choosing a range filters what is loaded and must not ask the server again.
  expect(get).toHaveBeenCalledOnce()

  // From here on the server has no entries, so the next request for a person comes back empty.
  answer([])
  const people = screen.getByRole('combobox', { name: 'Kullanıcı' })
  await userEvent.selectOptions(people, '2')
  await screen.findByText('Kayıt bulunamadı')
  expect(
    within(people)
      .getAllByRole('option')
      .map((one) => one.textContent),
  ).toEqual(['Tüm kullanıcılar', 'Ada (@user1)', 'Ece <b>Y</b> (@ece)'])
  await userEvent.click(screen.getByRole('button', { name: 'Filtreleri temizle' }))
  // The mock would still answer with nothing, so both rows come from the cached unfiltered list.
  // The older one shows because clearing also resets the range.
  await waitFor(() => expect(rows()).toBe(2))
})

test('only whole identifiers are asked for', async () => {
  const get = answer([])
  await openApp(<AuditLogSection communityId="5" />)
  const field = screen.getByRole('textbox', { name: 'Hedef kimliği' })
  const asked = () => get.mock.calls.map(([, options]) => options?.query?.targetId)
  // This is 2 to the power of 63, one more than the largest signed 64-bit number; the next edit
  // turns it into that largest number.
  await userEvent.type(field, '9223372036854775808')
  await screen.findByText('Geçerli bir kimlik gir (yalnızca rakam).')
  await userEvent.type(field, '{Backspace}7')
  // The first request had no target. The invalid one left no trace, and neither did the shorter
  // number between the two keystrokes.
  await waitFor(() => expect(asked()).toEqual([undefined, '9223372036854775807']))
})

test('while others watch, no invite can be read', async () => {
  answer([entryOf('INVITE_CREATE', { changes: [{ key: 'code', new: 'abcd' }] })])
  await openApp(<AuditLogSection communityId="5" />)
  await screen.findByText('abcd')
  // Opening the changes puts the code in a second place, so both the sentence and the change have
  // to hide it.
  await userEvent.click(screen.getByRole('button', { name: '1 değişiklik' }))
  act(() => handleDispatch('USER_SETTINGS_UPDATE', settingsOf({ streamerMode: true })))
  // Searches the whole markup, so a code left in an attribute would be found as well.
  expect(document.documentElement.outerHTML).not.toContain('abcd')
})
