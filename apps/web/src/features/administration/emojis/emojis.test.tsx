/*
 * Tests the emoji settings in two layers: the pure rules for names and quotas first, then the
 * rendered section against a mocked API. The rendered tests share a variable that plays the
 * server's list; changing it decides what the next load returns. Uploads are replaced test by
 * test, and the preview addresses are recorded to check that each is released exactly once. Texts
 * are matched in Turkish, so the namespaces have to be loaded before anything renders.
 */
import type { CommunityEmoji } from '@kelva/contract/integrations'
import type { Attachment } from '@kelva/contract/records'
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { communityOf, ME, readyOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import * as upload from '../../../core/server/upload'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { settingsEscapeLock } from '../../../shell/parts/unsaved'
import { openApp } from '../../../shell/testApp'
import { EmojisSection } from './EmojisSection'
import { emojiNameFromFile, emojiNameProblem, planEmojiUploads } from './emojiRules'

const fileOf = (name: string, type = 'image/png', size = 1) => new File([new Uint8Array(size)], name, { type })

const emojiOf = (id: string, name: string): CommunityEmoji => ({
  ...{ id, name, url: `/${id}`, animated: false, roleIds: [], creator: null, usageCount: 0 },
  createdAt: '2026-01-01T00:00:00Z',
})

// Only the last extension is dropped, so ".v2" survives as "_v2". A single letter is too short and
// gets the prefix "emoji_", while a name without usable characters becomes "emoji". In the last
// case 31 letters, an underscore and b are cut to 32 characters, and the underscore now at the end
// is removed.
test.each([
  ['C:\\resimler\\Şaşkın IŞIK.v2.png', 'saskin_isik_v2'],
  ['İğde — çay!.gif', 'igde_cay'],
  ['PIKACHU', 'pikachu'],
  ['___a.png', 'emoji_a'],
  ['😀.png', 'emoji'],
  [`${'a'.repeat(31)} b.png`, 'a'.repeat(31)],
])('the file "%s" proposes the name %s', (file, name) => expect(emojiNameFromFile(file)).toBe(name))

test('files dropped together get different names, and no more than there is room for', () => {
  const long = 'x'.repeat(32)
  // Of four still places one is stored and one is waiting, which leaves two; there is one moving
  // place.
  const present = {
    emojis: [{ name: long, animated: false }],
    waiting: [{ name: 'emoji', kind: 'static' as const }],
    caps: { static: 4, animated: 1 },
  }
  const files = [
    fileOf('party parrot', 'image/gif'),
    fileOf('Party-Parrot.png'),
    fileOf('logo.svg', 'image/svg+xml'),
    fileOf(`${long}.png`),
    fileOf('!.png'),
    fileOf('son.gif', 'image/gif'),
  ]
  // The PNG named like the GIF gets "_2" and takes the first still place. The SVG is refused for
  // its type and uses up no place, so the long name still gets the second one, cut to 30
  // characters to fit its suffix. "emoji_2" then finds no room, and neither does the second GIF.
  const plan = planEmojiUploads(files, present, (file) => upload.uploadProblem(file, 'emoji'))
  expect(plan.map(({ name, kind, problem }) => [name, kind, problem])).toEqual([
    ['party_parrot', 'animated', null],
    ['party_parrot_2', 'static', null],
    ['logo', 'static', 'UNSUPPORTED_TYPE'],
    [`${'x'.repeat(30)}_2`, 'static', null],
    ['emoji_2', 'static', 'LIMIT_REACHED'],
    ['son', 'animated', 'LIMIT_REACHED'],
  ])
})

// "KUTUP" with spaces around it comes down to the emoji's present name, which it may keep. "Isik"
// is refused because in lower case it belongs to the other emoji.
test.each([
  ['a', 'invalidName'],
  ['ışık', 'invalidName'],
  [' KUTUP ', null],
  ['Isik', 'NAME_TAKEN'],
])('renaming kutup to "%s": %s', (text, problem) =>
  expect(emojiNameProblem(text, [{ name: 'isik' }, { name: 'kutup' }], 'kutup')).toBe(problem),
)

beforeAll(() => ensureNamespaces(['communitySettings', 'community']))

/**
 * Plays the server's list. The mocked read looks at it on each call, so a test that assigns a new
 * array changes what later loads return.
 */
let stored: CommunityEmoji[]
const revoke = vi.fn()

// The query client is shared by the tests, so its cache is emptied first; otherwise a section
// could open with the list of the test before. The session and the READY event then provide the
// user and community 5.
beforeEach(async () => {
  queryClient.clear()
  revoke.mockClear()
  applySession({ accessToken: 'token', user: ME })
  handleDispatch('READY', readyOf({ communities: [communityOf('5')] }))
  stored = [emojiOf('1', 'isik'), emojiOf('2', 'kutup')]
  vi.spyOn(api, 'get').mockImplementation(async () => ({ emojis: stored, limits: { static: 9, animated: 9 } }))
  // The file name becomes part of the address, so that the released previews can be compared by
  // name.
  URL.createObjectURL = (file) => `blob:${(file as File).name}`
  URL.revokeObjectURL = revoke
})

const choose = (...files: File[]) => userEvent.upload(screen.getByLabelText('Emoji dosyaları'), files)

test('a full community accepts no more files', async () => {
  // Two stored still emoji fill a limit of 2, and a limit of 0 leaves no moving ones, so both
  // kinds are full.
  vi.mocked(api.get).mockResolvedValue({ emojis: stored, limits: { static: 2, animated: 0 } })
  const send = vi.spyOn(upload, 'uploadFile')
  await openApp(<EmojisSection communityId="5" />)
  const title = await screen.findByText('İki emoji kotası da dolu. Yeni emoji eklemek için önce birini sil.')
  const dataTransfer = { types: ['Files'], files: [fileOf('a1.png')] }
  // The drop is dispatched straight at the text and does not pass through the file input, so
  // disabling the input alone would not be enough.
  fireEvent.drop(title, { dataTransfer })
  expect(screen.queryByText('a1.png')).toBeNull()
  expect(send).not.toHaveBeenCalled()
})

test('if a name was taken meanwhile, another one is asked for, and the file is not sent twice', async () => {
  const send = vi.spyOn(upload, 'uploadFile').mockResolvedValue({ id: '70' } as Attachment)
  const taken = new ApiError(409, 'CONFLICT', 'Dolu.', { reason: 'NAME_TAKEN' })
  const post = vi.spyOn(api, 'post').mockImplementation(async () => {
    stored = [...stored, emojiOf('3', 'kuzey')]
    return stored[2]
  })
  // Only the first attempt is refused. The next one falls through to the implementation above,
  // which stores the new emoji and returns it.
  post.mockRejectedValueOnce(taken)
  await openApp(<EmojisSection communityId="5" />)
  await screen.findByText(':isik:')
  await choose(fileOf('Kar.png'))
  const field = await screen.findByRole('textbox', { name: 'Kar.png için emoji adı' })
  await userEvent.clear(field)
  await userEvent.type(field, 'KUZEY{Enter}')
  await screen.findByRole('row', { name: /:kuzey:/ })
  // The second attempt reuses attachment 70 from the first upload, so only the name is sent anew,
  // in lower case. The preview is released a single time although the row went through two
  // attempts.
  expect(send).toHaveBeenCalledTimes(1)
  expect(post).toHaveBeenLastCalledWith('/communities/5/emojis', { name: 'kuzey', attachmentId: '70' })
  expect(revoke.mock.calls).toEqual([['blob:Kar.png']])
})

test('a file that is cancelled or left while it is sent becomes no emoji, and the next one does not wait for it', async () => {
  // Collects the functions that finish each upload, so that every upload hangs until the test ends
  // it.
  const sent: (() => void)[] = []
  const send = vi
    .spyOn(upload, 'uploadFile')
    .mockImplementation(() => new Promise((resolve) => sent.push(() => resolve({ id: '70' } as Attachment))))
  const post = vi.spyOn(api, 'post')
  const { go } = await openApp([
    { path: '/home', element: <EmojisSection communityId="5" /> },
    { path: '*', element: null },
  ])
  await screen.findByText(':isik:')
  await choose(fileOf('a1.png'), fileOf('a2.png'), fileOf('a3.png'))
  await userEvent.click(screen.getByRole('button', { name: 'İptal: a1.png' }))
  // Files are sent one at a time: a2 starts only because cancelling a1 made way, and a3 is still
  // waiting.
  expect(send.mock.calls.map(([file]) => file.name)).toEqual(['a1.png', 'a2.png'])
  await go('/elsewhere')
  // The section is gone by now, and only then do both uploads succeed. Neither late answer may
  // create an emoji or start a3, and all three previews must have been released.
  await act(async () => {
    for (const end of sent) end()
  })
  expect(send).toHaveBeenCalledTimes(2)
  expect(post).not.toHaveBeenCalled()
  expect(revoke.mock.calls.flat()).toEqual(['blob:a1.png', 'blob:a2.png', 'blob:a3.png'])
})

test('a renaming is saved by leaving the field, but not by Escape, nor over somebody else’s renaming', async () => {
  const patch = vi.spyOn(api, 'patch').mockImplementation(async () => {
    stored = [emojiOf('1', 'isik'), emojiOf('2', 'ayaz')]
    return stored[1]
  })
  await openApp(<EmojisSection communityId="5" />)
  const rename = async (name: string) => {
    await userEvent.click(await screen.findByRole('button', { name: `:${name}: emojisinin adını değiştir` }))
    return screen.getByRole('textbox', { name: 'Emoji adı' })
  }
  // The typed x would make "kutupx" a valid new name, so the absence of a request at the end shows
  // that Escape discards it.
  await userEvent.type(await rename('kutup'), 'x{Escape}')
  expect(document.activeElement).toBe(screen.getByRole('button', { name: ':kutup: emojisinin adını değiştir' }))
  await userEvent.type(await rename('kutup'), 'x')
  // Pressing cancel must not count as leaving the field, since leaving saves.
  await userEvent.click(screen.getByRole('button', { name: 'Vazgeç' }))

  await rename('kutup')
  expect(settingsEscapeLock.active).toBe(true)
  // Somebody else renames the emoji while the field is open and untouched. The field has to follow
  // to "buz": had it kept "kutup", leaving it would look like a change and undo the other person's
  // renaming.
  stored = [emojiOf('1', 'isik'), emojiOf('2', 'buz')]
  await act(async () => handleDispatch('COMMUNITY_EMOJIS_UPDATE', { communityId: '5', emojis: stored }))
  await waitFor(() => expect(screen.getByRole('textbox', { name: 'Emoji adı' })).toHaveProperty('value', 'buz'))
  await userEvent.click(document.body)
  expect(screen.queryByRole('textbox')).toBeNull()
  // The lock has to be released when the field goes; otherwise Escape would stay reserved for a
  // renaming that has ended.
  expect(settingsEscapeLock.active).toBe(false)
  expect(patch).not.toHaveBeenCalled()

  fireEvent.change(await rename('buz'), { target: { value: ' Ayaz ' } })
  await userEvent.click(document.body)
  await within(screen.getByRole('table')).findByText(':ayaz:')
  // Leaving the field saves exactly once, with the name trimmed and in lower case.
  expect(patch.mock.calls).toEqual([['/communities/5/emojis/2', { name: 'ayaz' }]])
})
