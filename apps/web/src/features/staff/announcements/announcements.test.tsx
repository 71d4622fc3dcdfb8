import { inAppPathSchema } from '@kelva/contract/staff/announcements'
import { screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { SudoProvider } from '../kit'
import { AnnouncementComposer } from './AnnouncementComposer'
import { useAnnouncementDraft } from './draft'

const AUDIENCES: Record<string, number> = { staff: 6, all: 12_400, 'locale-en': 0 }

let sent: object[]

beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))
beforeEach(() => {
  vi.restoreAllMocks()
  queryClient.clear()
  sent = []
  useAnnouncementDraft.setState(useAnnouncementDraft.getInitialState(), true)
})

async function open() {
  vi.spyOn(api, 'get').mockImplementation(async (address, options) => {
    if (address === '/staff/announcements') return { items: sent, next: null } as never
    const audience = AUDIENCES[String(options?.query?.segment)]
    if (audience === undefined) throw new ApiError(403, 'MISSING_PERMISSIONS', '')
    return { audience } as never
  })
  const element = (
    <SudoProvider>
      <AnnouncementComposer />
    </SudoProvider>
  )
  const pages = [{ path: '/staff/announcements', element }, { path: '/staff' }]
  return openApp(pages, '/staff/announcements')
}

const field = (name: string) => screen.getByRole('textbox', { name })
const choose = (name: string) => userEvent.selectOptions(screen.getByRole('combobox'), name)
const sendButton = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name })

async function write() {
  await userEvent.type(field('Başlık (Türkçe)'), 'Merhaba')
  await userEvent.type(field('Metin (Türkçe)'), 'Yeni bir şey var.')
  await userEvent.type(field('Metin (İngilizce)'), 'Something is new.')
}

test('an announcement needs both languages, a valid link and an audience', async () => {
  await open()
  await screen.findByText('6 kişi')
  await write()
  expect(sendButton('Gönder').disabled).toBe(true)
  await userEvent.type(field('Başlık (İngilizce)'), 'Hello')
  expect(sendButton('Gönder').disabled).toBe(false)
  await userEvent.type(field('Bağlantı (isteğe bağlı)'), '//evil.test')
  expect([screen.getByRole('alert').textContent, sendButton('Gönder').disabled]).toEqual([
    'Uygulama içi bir yol gir (ör. /discover).',
    true,
  ])
  await userEvent.clear(field('Bağlantı (isteğe bağlı)'))

  await choose('Herkes')
  await screen.findByText('12.400 kişi')
  expect(sendButton('Onaya gönder').disabled).toBe(false)
  await choose('Uygulama dili İngilizce olanlar')
  await screen.findByText('0 kişi')
  expect(sendButton('Onaya gönder').disabled).toBe(true)
  // When the audience cannot be counted, no number is shown, especially not the previous one.
  await choose('Topluluk sahipleri')
  expect([screen.queryByText(/ kişi$/), sendButton('Onaya gönder').disabled]).toEqual([null, true])
})

test('an unfinished text is still there after a visit to another page', async () => {
  const { go } = await open()
  await write()
  await go('/staff')
  await go('/staff/announcements')
  expect(field('Başlık (Türkçe)')).toHaveProperty('value', 'Merhaba')
  expect(field('Metin (İngilizce)')).toHaveProperty('value', 'Something is new.')
})

test('a refused announcement keeps its text, and one whose answer was lost is sent once', async () => {
  const body = { tr: 'Yeni bir şey var.', en: 'Something is new.' }
  const title = { tr: 'Merhaba', en: 'Hello' }
  const content = { title, body, url: null, segment: 'staff' }
  // An equal one may have been sent before.
  sent = [{ ...content, id: '1', status: 'SENT' }]
  await open()
  const post = vi.spyOn(api, 'post').mockRejectedValueOnce(new ApiError(409, 'CONFLICT', 'Şimdi olmaz.'))
  post.mockImplementation(async () => {
    sent = [{ ...content, id: '2', status: 'QUEUED' }, ...sent]
    throw new ApiError(0, 'NETWORK', 'Sunucuya ulaşılamıyor.')
  })
  await write()
  await userEvent.type(field('Başlık (İngilizce)'), 'Hello')
  await userEvent.click(sendButton('Gönder'))
  await userEvent.type(field('Gerekçe'), 'Deneme')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  expect((await screen.findByRole('alert')).textContent).toBe('Şimdi olmaz.')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await screen.findByText('Sunucuya ulaşılamıyor.')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  expect(await screen.findByText('Duyuru gönderiliyor')).toBeTruthy()
  const request = ['/staff/announcements', { ...content, reason: 'Deneme' }]
  expect(post.mock.calls).toEqual([request, request])
  expect(field('Başlık (Türkçe)')).toHaveProperty('value', '')
})

test.each([
  ['/discover', true],
  ['/c/12/34?tab=x', true],
  ['//evil.test', false],
  ['/\\evil.test', false],
  ['discover', false],
  ['/two words', false],
])('the link %s: %s', (url, isSound) => {
  expect(inAppPathSchema.safeParse(url).success).toBe(isSound)
})
