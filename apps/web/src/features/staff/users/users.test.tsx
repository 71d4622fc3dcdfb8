/*
 * Tests the account page and the account list in the rendered app, with the api's methods replaced
 * by spies. A helper signs in a viewer with a given role, opens the page at its address and waits
 * for the account to appear. The cases cover the offered actions, the banners, the merging of
 * badges, suspensions changed by colleagues, and the search. Elements are found by their Turkish
 * texts, so changing a text can break a test.
 */
import { UserFlags } from '@kelva/contract/permissions'
import type { StaffUserDetail } from '@kelva/contract/staff/accounts'
import type { StaffRole } from '@kelva/contract/staff/roles'
import { cleanup, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { ME, readyOf, userOf } from '../../../core/realtime/fixtures'
import { api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { SudoProvider } from '../kit'
import { StaffUserPage } from './StaffUserPage'
import { StaffUsersPage } from './StaffUsersPage'

/**
 * An active account without restrictions or a staff role; the tests override single fields of it.
 * The null in "minor" and the two platforms are checked as they appear on the page.
 */
const DETAIL: StaffUserDetail = {
  user: { ...userOf('7', { displayName: 'Ece Yıldız', username: 'ece' }), flags: 32 | 4 },
  state: 'active',
  staffRole: null,
  createdAt: '2026-01-01T10:00:00Z',
  locale: 'tr',
  emailMasked: 'e•••@kelva.test',
  emailVerified: true,
  phoneVerified: false,
  twoFactorEnabled: false,
  minor: null,
  ageVerifiedAt: null,
  birthDateCorrectedAt: null,
  premiumTier: null,
  sessions: { active: 2, lastActiveAt: null, platforms: ['web', 'ios'] },
  reportsAbout: { total: 3, open: 1 },
  reportsFiled: 0,
  moderationCases: 0,
  memberships: 4,
  ownedCommunities: [],
  suspendedUntil: null,
  suspensionReason: null,
  deactivatedAt: null,
  deletionScheduledAt: null,
  legalHold: null,
  ageBlock: null,
  pendingApproval: null,
}

/**
 * The same user goes into the session and into the gateway's READY event. The actions panel reads
 * the viewer from the gateway store, so the session alone would not give it a role.
 */
function enter(staffRole: StaffRole) {
  const user = { ...ME, staffRole }
  applySession({ accessToken: 'token', user })
  handleDispatch('READY', readyOf({ user }))
}

async function open(viewer: StaffRole, fields: Partial<StaffUserDetail> = {}) {
  enter(viewer)
  const detail = { ...DETAIL, ...fields }
  // Answers are found by the exact path. Building the key from the detail's own id keeps it right
  // when a test swaps the user.
  const answers: Record<string, unknown> = {
    [`/staff/users/${detail.user.id}`]: detail,
    '/staff/notes': { items: [] },
  }
  // The panels of other sections keep loading.
  vi.spyOn(api, 'get').mockImplementation(async (path) => (answers[path] ?? new Promise(() => {})) as never)
  const page = (
    <SudoProvider>
      <StaffUserPage />
    </SudoProvider>
  )
  // The id in the address has to match the key above, because the page takes it from the route.
  await openApp([{ path: '/staff/users/:userId', element: page }], `/staff/users/${detail.user.id}`)
  // The heading appears only with the loaded account, so the tests do not look for buttons too
  // early.
  await screen.findByRole('heading', { level: 1, name: detail.user.displayName })
}

/**
 * Gives null when there is no actions panel, which the table below tells apart from a list of
 * buttons. queryByRole is needed for that, since getByRole would throw.
 */
const offered = () => {
  const heading = screen.queryByRole('heading', { name: 'İşlemler' })
  if (!heading) return null
  const buttons = within(heading.closest('section')!).getAllByRole('button')
  return buttons.map((button) => button.textContent)
}

beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))
// Most tests open account 7, so an account left in the query cache would show up in the next test.
beforeEach(() => {
  vi.restoreAllMocks()
  queryClient.clear()
})

/**
 * Named in the order in which the panel draws them, because the comparison below is sensitive to
 * order.
 */
const [EMAIL, SIGN_OUT, BIRTH_DATE, BADGES] = [
  'E-postayı göster',
  'Tüm oturumları kapat',
  'Doğum tarihini düzelt',
  'Rozetler',
]

// Each row gives the title, the viewer's role, the changed fields and the expected buttons, with
// null for no panel at all. The date of the correction is arbitrary; it only has to be set.
test.each<[string, StaffRole, Partial<StaffUserDetail>, string[] | null]>([
  ['an admin may do everything', 'ADMIN', {}, [EMAIL, SIGN_OUT, BIRTH_DATE, BADGES, 'Askıya al']],
  ['support does not suspend', 'SUPPORT', {}, [EMAIL, SIGN_OUT, BIRTH_DATE]],
  ['a date of birth is corrected once', 'SUPPORT', { birthDateCorrectedAt: DETAIL.createdAt }, [EMAIL, SIGN_OUT]],
  ['a suspension is lifted', 'MODERATOR', { state: 'suspended' }, [EMAIL, SIGN_OUT, 'Askıyı kaldır']],
  ['colleagues are not suspended', 'MODERATOR', { staffRole: 'SUPPORT' }, [EMAIL, SIGN_OUT]],
  ['a closed account is left alone', 'OWNER', { state: 'deactivated' }, null],
  ['nobody acts on themselves', 'OWNER', { user: { ...ME, displayName: 'Ben' } }, null],
])('%s', async (_, viewer, fields, expected) => {
  await open(viewer, fields)
  expect(offered()).toEqual(expected)
})

// Covers reading the account again on each opening, even when a cached copy exists.
test('a colleague who lost the role on another page can be suspended as soon as the page opens again', async () => {
  await open('MODERATOR', { staffRole: 'SUPPORT' })
  // Unmounts the page but leaves the query cache alone, so the second opening starts with the
  // colleague's old role.
  cleanup()
  await open('MODERATOR')
  // The cached copy already satisfies the wait for the heading, so the button has to be awaited
  // until the new answer arrives.
  await waitFor(() => expect(offered()).toContain('Askıya al'))
})

// An analyst is enough here, as the banners do not depend on the viewer's permissions. The
// suspension has no end date, hence the text for an indefinite one.
test('the page shows the restrictions of an account', async () => {
  await open('ANALYST', {
    state: 'suspended',
    deletionScheduledAt: '2026-12-01T10:00:00Z',
    legalHold: { reference: '2026/41' },
  })
  // Banners are found by their status role. The legal hold's two sentences are expected as one
  // text, because the scheduled deletion adds the second to the same banner.
  const notices = screen.getAllByRole('status').map((notice) => notice.textContent)
  expect(notices).toContain('Süresiz askıda')
  expect(notices).toContain(
    'Bu hesapta yasal saklama var (dayanak: 2026/41). Hesap silinmeyi bekliyor; silme, saklama kaldırılana kadar duraklatıldı.',
  )
  screen.getByText('Bilinmiyor (doğum tarihi yok)')
  screen.getByText('2 · web, ios')
})

test('badges are sent in the order in which they were given, together with those from colleagues', async () => {
  await open('ADMIN')
  const put = vi.spyOn(api, 'put').mockResolvedValue(undefined as never)
  await userEvent.click(screen.getByRole('button', { name: 'Rozetler' }))
  const toggle = (name: string) => userEvent.click(screen.getByRole('switch', { name }))
  // The verified badge is on at the start: the first click takes it off, the creator badge goes
  // on, and the last click puts it back. It therefore ends up behind the creator badge.
  for (const name of ['Doğrulanmış', 'Üretici', 'Doğrulanmış']) await toggle(name)
  await userEvent.type(screen.getByRole('textbox', { name: 'Gerekçe' }), 'Yayıncı')
  // Stands for a colleague's grant while the dialog is open. The answer is swapped only now, so
  // the page has not seen this flag and only the read on saving can bring it in.
  const flags = DETAIL.user.flags! | UserFlags.MODERATOR_PROGRAM
  vi.spyOn(api, 'get').mockResolvedValue({ ...DETAIL, user: { ...DETAIL.user, flags } } as never)
  await userEvent.click(screen.getByTestId('staff-confirm'))
  // The first two badges come from the newest flags, in the order of the grantable badges; the
  // last two were switched here, in that order.
  expect(put).toHaveBeenCalledWith('/staff/users/7/badges', {
    badges: ['EARLY_MEMBER', 'MODERATOR_PROGRAM', 'CREATOR', 'VERIFIED'],
    reason: 'Yayıncı',
  })
})

const UNTIL = '2030-01-08T10:00:00Z'
/**
 * What the server answers once the page is open: a colleague has suspended the account without an
 * end and given a reason.
 */
const DECIDED = { state: 'suspended', suspendedUntil: null, suspensionReason: 'Askıdan kaçma' } as const
// Each row holds the fields shown at first, the button, the message expected after the first
// confirmation and the request expected after the second.
test.each([
  [
    'lifts a suspension that a colleague has made longer meanwhile',
    { state: 'suspended', suspendedUntil: UNTIL } as const,
    'Askıyı kaldır',
    /Bu arada askı değişti: Süresiz askıda — Askıdan kaçma/,
    ['/staff/users/7/unsuspend', { reason: 'Yeniden bakıldı' }],
  ],
  [
    'suspends somebody whom a colleague has suspended meanwhile',
    {},
    'Askıya al',
    /Bu hesap zaten askıya alınmış. Süresiz askıda — Askıdan kaçma/,
    ['/staff/users/7/suspend', { duration: '7d', reason: 'Yeniden bakıldı' }],
  ],
])('a person who %s is told so first', async (_, shown, action, told, sent) => {
  await open('MODERATOR', shown)
  const post = vi.spyOn(api, 'post').mockResolvedValue({} as never)
  await userEvent.click(screen.getByRole('button', { name: action }))
  await userEvent.type(screen.getByRole('textbox', { name: /gerekçe/i }), 'Yeniden bakıldı')
  // Swapped after the page and the dialog are open, so that what the viewer sees is out of date
  // when confirming.
  vi.spyOn(api, 'get').mockResolvedValue({ ...DETAIL, ...DECIDED } as never)
  await userEvent.click(screen.getByTestId('staff-confirm'))
  // Waiting for the message comes before the check that nothing was sent; without it, that check
  // could pass before the dialog had done anything.
  await screen.findByText(told)
  expect(post).not.toHaveBeenCalled()
  // The viewer has now been told of the newer suspension, so the same button sends the request.
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await waitFor(() => expect(post).toHaveBeenCalledWith(...sent))
})

// Starts with a filter that does not exist, to show that it is asked for as "all".
test('a search waits for the last letter, is not sent with blanks only, and ignores unknown filters', async () => {
  enter('SUPPORT')
  const get = vi.spyOn(api, 'get').mockResolvedValue({ items: [], next: null } as never)
  const { address } = await openApp(<StaffUsersPage />, '/staff/users?filter=herkes')
  const search = screen.getByRole('searchbox', { name: 'Ara' })
  await userEvent.type(search, '  ')
  await userEvent.type(search, 'ec')
  // Exactly two requests: one on opening and one for "ec". A request for the blanks or for "e"
  // alone would make it more.
  await waitFor(() => expect(get).toHaveBeenCalledTimes(2))
  const asked = get.mock.calls.map(([, options]) => options?.query)
  expect(asked).toEqual([
    { q: null, filter: 'all', before: null },
    { q: 'ec', filter: 'all', before: null },
  ])
  await screen.findByText('Kimse bulunamadı')
  await userEvent.click(screen.getByRole('radio', { name: 'Askıda' }))
  // The address keeps the text as typed, with each blank as a plus sign, because only the query
  // gets the trimmed text. The unknown filter has given way to the chosen one.
  await waitFor(() => expect(address()).toBe('/staff/users?filter=suspended&q=++ec'))
})
