import type { ScheduledEvent } from '@kelva/contract/records'
import { screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { eventKeys } from '../../../core/events/eventCaches'
import { ME } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { EventsSection } from './EventsSection'

const event = (id: string, fields: Partial<ScheduledEvent> = {}) => ({
  id,
  communityId: '5',
  name: `Etkinlik ${id}`,
  type: 'VOICE',
  status: 'SCHEDULED',
  channelId: '51',
  channel: { id: '51', name: 'Lobi' },
  location: null,
  startsAt: '2027-03-05T17:00:00.000Z',
  endsAt: null,
  interestedCount: 2,
  creator: null,
  ...fields,
})

/** The server's answers, by status and cursor. */
let pages: Record<string, object | undefined>

beforeAll(() => ensureNamespaces(['communitySettings', 'community']))
beforeEach(() => {
  queryClient.clear()
  vi.spyOn(api, 'get').mockImplementation(async (_, options) => {
    const { status, cursor = '' } = options!.query as Record<string, string>
    const page = pages[status + cursor]
    if (!page) throw new ApiError(403, 'MISSING_PERMISSIONS', 'Olmaz.')
    return page as never
  })
  applySession({ accessToken: 'token', user: ME })
})

test('events tell when, where and how they are, page by page', async () => {
  pages = {
    upcoming: {
      events: [
        event('1', { status: 'ACTIVE', startedAt: '2027-03-04T16:30Z', endsAt: '2027-03-05T19:30Z', creator: ME }),
        event('2', { channel: null }),
        event('3', { type: 'EXTERNAL', channelId: null, channel: null }),
      ],
      nextCursor: '-more',
    },
    'upcoming-more': { events: [event('4')] },
    completed: { events: [] },
    cancelled: { events: [event('5', { status: 'CANCELED', channelId: null, channel: null })] },
  }
  await openApp(<EventsSection communityId="5" />)
  const list = await screen.findByRole('list', { name: 'Yaklaşan ve devam eden' })
  const rows = () => within(list).getAllByRole('listitem')
  const facts = [
    [/4 Mart 2027 Perşembe 19:30 – 5 Mar 22:30/, /Sesli etkinlik · Lobi/, /Düzenleyen/, /Canlı/],
    [/20:00(?! –)/, /Sesli etkinlik · Gizli kanal/, /^(?!.*Düzenleyen)/],
    [/Dış etkinlik · Yer belirtilmedi/],
  ]
  for (const [index, texts] of facts.entries())
    for (const text of texts) expect(rows()[index]!.textContent).toMatch(text)
  await userEvent.click(screen.getByRole('button', { name: 'Daha fazla yükle' }))
  await waitFor(() => expect(rows()).toHaveLength(4))
  await screen.findByText('Henüz tamamlanan bir etkinlik yok.')
  await screen.findByRole('list', { name: 'İptal edilenler' })
  // Other screens read longer pages, and must not find these short ones.
  expect(queryClient.getQueryData(eventKeys.community('5', 'upcoming', false))).toBeUndefined()
})

test('each list fails by itself, and cancelled events are not mentioned while there are none', async () => {
  pages = { completed: { events: [event('6', { status: 'COMPLETED' })] }, cancelled: { events: [] } }
  await openApp(<EventsSection communityId="5" />)
  await screen.findByText('Etkinlik 6')
  await screen.findByText(/^Bu bölüm yüklenemedi/)
  expect(screen.queryByText('İptal edilenler')).toBeNull()
})
