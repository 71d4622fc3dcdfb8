import type { FeedbackItem } from '@kelva/contract/staff/inboxes'
import { ToastProvider } from '@kelva/ui'
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter } from 'react-router'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { FeedbackInbox } from './FeedbackInbox'

const item = (id: string, more: Partial<FeedbackItem> = {}): FeedbackItem => ({
  id,
  kind: 'BUG',
  message: `Mesaj ${id}`,
  context: {},
  attachment: null,
  user: null,
  status: 'NEW',
  createdAt: '2026-06-01T12:00:00.000Z',
  ...more,
})

/** A server whose answers to changes can be delayed. */
const server = {
  items: [] as FeedbackItem[],
  writes: [] as string[],
  refuses: false,
  losesAnswers: false,
  held: null as Promise<void> | null,
  pageSize: 30,
}

async function answer(url: URL, { method, body }: RequestInit): Promise<Response> {
  if (method === 'GET') {
    const status = url.searchParams.get('status')
    const found = server.items.filter((one) => !status || one.status === status)
    const items = found.slice(0, server.pageSize)
    return Response.json({ items, next: found.length > items.length ? items.at(-1)!.id : null })
  }
  const { status } = JSON.parse(String(body))
  server.writes.push(status)
  await server.held
  if (server.refuses) return Response.json({ code: 'FORBIDDEN' }, { status: 403 })
  const id = url.pathname.split('/').at(-1)
  server.items = server.items.map((one) => (one.id === id ? { ...one, status } : one))
  if (server.losesAnswers) throw new TypeError('Failed to fetch')
  return Response.json(server.items.find((one) => one.id === id))
}

beforeAll(() => ensureNamespaces(['staff', 'moderation']))
beforeEach(() => {
  const items = [item('2'), item('1')]
  Object.assign(server, { items, writes: [], refuses: false, losesAnswers: false, held: null, pageSize: 30 })
  useGatewayStore.setState({ me: { ...userOf('9'), staffRole: 'SUPPORT' } })
  vi.stubGlobal('fetch', vi.fn(answer))
})

async function open(address = '/staff/feedback') {
  render(
    <QueryClientProvider client={new QueryClient({ defaultOptions: { queries: { retry: false } } })}>
      <ToastProvider>
        <MemoryRouter initialEntries={[address]}>
          <FeedbackInbox />
        </MemoryRouter>
      </ToastProvider>
    </QueryClientProvider>,
  )
  await screen.findAllByRole('listitem')
}
const entry = (id: string) => screen.getByText(`Mesaj ${id}`).closest('li')!
const status = (id: string, name: string) => within(entry(id)).getByRole<HTMLButtonElement>('radio', { name })
const isOn = (radio: HTMLElement) => radio.getAttribute('aria-checked') === 'true'
const filter = (name: string) =>
  userEvent.click(within(screen.getByRole('radiogroup', { name: 'Durum' })).getByRole('radio', { name }))

test('a changed entry stays in its place, and is in its new list when that is opened', async () => {
  await open()
  await filter('Çözüldü')
  await screen.findByText('Burada geri bildirim yok')
  await filter('Yeni')
  await userEvent.click(status('2', 'Çözüldü'))
  await waitFor(() => expect(isOn(status('2', 'Çözüldü'))).toBe(true))
  expect(entry('1')).toBeTruthy()
  await filter('Çözüldü')
  expect(isOn(status('2', 'Çözüldü'))).toBe(true)
  await filter('Yeni')
  await waitFor(() => expect(screen.queryByText('Mesaj 2')).toBeNull())
})

test('of quick choices the last one counts, and a refused one keeps the stored state', async () => {
  await open()
  let answerNow = () => {}
  server.held = new Promise<void>((resolve) => {
    answerNow = resolve
  })
  await userEvent.click(status('1', 'İnceleniyor'))
  await userEvent.click(status('1', 'Çözüldü'))
  await userEvent.click(status('1', 'Yeni'))
  answerNow()
  await waitFor(() => expect(server.writes).toEqual(['IN_PROGRESS', 'NEW']))
  await waitFor(() => expect(isOn(status('1', 'Yeni'))).toBe(true))

  server.refuses = true
  await userEvent.click(status('1', 'Çözüldü'))
  await screen.findByText('Durum güncellenemedi.')
  expect(isOn(status('1', 'Yeni'))).toBe(true)
  server.refuses = false
  await userEvent.click(status('1', 'Çözüldü'))
  await waitFor(() => expect(isOn(status('1', 'Çözüldü'))).toBe(true))
})

test('a colleague’s newer decision is shown and not undone', async () => {
  await open()
  server.items = [item('2'), item('1', { status: 'RESOLVED' })]
  await userEvent.click(status('1', 'İnceleniyor'))
  await screen.findByText('Bu arada başka biri bunu değiştirdi. Liste yenilendi.')
  await waitFor(() => expect(screen.queryByText('Mesaj 1')).toBeNull())
  expect(server.writes).toEqual([])

  // Newer entries that push it off the first page are no reason to refuse.
  server.items = [item('3'), item('2')]
  server.pageSize = 1
  await userEvent.click(status('2', 'Çözüldü'))
  await waitFor(() => expect(server.writes).toEqual(['RESOLVED']))
})

test('a change whose answer was lost is shown all the same', async () => {
  await open()
  await filter('Tümü')
  server.losesAnswers = true
  await userEvent.click(status('1', 'Çözüldü'))
  await waitFor(() => expect(isOn(status('1', 'Çözüldü'))).toBe(true))
})

test('an address with an entry opens it, whatever state it is in', async () => {
  const scrolled = vi.spyOn(Element.prototype, 'scrollIntoView').mockReturnValue()
  server.items = [item('2'), item('1', { status: 'RESOLVED' })]
  await open('/staff/feedback?item=1')
  expect(scrolled.mock.contexts).toContain(entry('1'))
  expect(entry('1').className).toContain('is-highlighted')
})
