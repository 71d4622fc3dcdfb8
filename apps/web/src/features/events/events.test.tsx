import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../core/account/session'
import { eventKeys } from '../../core/events/events'
import { channelOf, communityOf, ME, readyOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import type { ScheduledEvent } from '../../core/records'
import { ApiError, api } from '../../core/server/api'
import { queryClient } from '../../core/server/queryClient'
import { ensureNamespaces } from '../../core/texts/i18n'
import { openApp } from '../../shell/testApp'
import { EventCalendar } from './browser/EventCalendar'
import { EventDetail } from './detail/EventDetail'
import { EventFormModal } from './form/EventFormModal'

const eventOf = (id: string, fields: Partial<ScheduledEvent> = {}): ScheduledEvent => ({
  id,
  communityId: '5',
  name: `Etkinlik ${id}`,
  description: '',
  type: 'VOICE',
  status: 'SCHEDULED',
  channelId: '51',
  channel: null,
  location: null,
  startsAt: new Date(Date.now() + 3_600_000).toISOString(),
  endsAt: null,
  coverUrl: null,
  coverArt: null,
  interestedCount: 0,
  interestedSample: [],
  creator: null,
  community: { id: '5', name: 'Sinema', iconUrl: null, iconArt: null },
  me: { interested: false, canManage: true },
  ...fields,
})

beforeAll(() => ensureNamespaces(['events', 'community', 'chat']))
beforeEach(() => {
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  const channels = [channelOf('5', '52', { type: 'VOICE' })]
  const community = communityOf('5', { ownerId: ME.id, channels })
  useGatewayStore.getState().apply('READY', readyOf({ communities: [community] }))
})

test('an event that is closed to the viewer leaves the screen, although it was read before', async () => {
  const get = vi.spyOn(api, 'get').mockResolvedValue(eventOf('1'))
  await openApp(<EventDetail eventId="1" />)
  await screen.findByRole('heading', { name: 'Etkinlik 1' })
  get.mockRejectedValue(new ApiError(404, 'UNKNOWN_EVENT', ''))
  await act(() => queryClient.invalidateQueries({ queryKey: eventKeys.one('1') }))
  await screen.findByText('Etkinlik bulunamadı')
  expect(screen.queryByText('Etkinlik 1')).toBeNull()
})

test('a month that cannot be read says so above its days, and fills them when it comes', async () => {
  const get = vi.spyOn(api, 'get').mockRejectedValue(new ApiError(400, 'BROKEN', ''))
  const onSelect = vi.fn()
  await openApp(<EventCalendar tab="upcoming" types={new Set()} onSelect={onSelect} />)
  await screen.findByText('Bu ayın etkinlikleri yüklenemedi.')
  expect(screen.getAllByRole('row').length).toBeGreaterThan(4)

  const startsAt = new Date().toISOString()
  get.mockImplementation(async (_, options) => ({
    events: ['1', '2', '3', '4', '5']
      .map((id) => eventOf(id, { startsAt }))
      .slice(options?.query?.status === 'completed' ? 4 : 0),
  }))
  await userEvent.click(screen.getByRole('button', { name: 'Tekrar dene' }))
  const today = await screen.findByRole('cell', { name: / · 5 etkinlik$/ })
  expect(within(today).getAllByRole('button')).toHaveLength(3)
  within(today).getByText('+2 daha')
  await userEvent.click(within(today).getByRole('button', { name: /Etkinlik 2$/ }))
  expect(onSelect).toHaveBeenCalledWith(expect.objectContaining({ id: '2' }))
})

test('renaming an event leaves it in its channel, also one that the user does not see; quick fingers send it once', async () => {
  const event = eventOf('1')
  vi.spyOn(api, 'get').mockResolvedValue(event)
  let answer = (_: unknown) => {}
  const patch = vi
    .spyOn(api, 'patch')
    .mockImplementation(() => new Promise((resolve) => (answer = resolve as typeof answer)))
  const onClose = vi.fn()
  await openApp(<EventFormModal request={{ kind: 'edit', event }} onClose={onClose} />)
  await userEvent.type(await screen.findByLabelText('Etkinlik adı'), '!')
  const save = screen.getByRole('button', { name: 'Değişiklikleri kaydet' })
  await userEvent.dblClick(save)
  await userEvent.click(save)
  expect(patch.mock.calls).toEqual([
    ['/events/1', expect.objectContaining({ name: 'Etkinlik 1!', channelId: '51', startsAt: event.startsAt })],
  ])
  await act(async () => answer({ ...event, name: 'Etkinlik 1!' }))
  await waitFor(() => expect(onClose).toHaveBeenCalled())

  // Another type takes another channel.
  await userEvent.click(screen.getByRole('button', { name: 'Geri' }))
  expect(screen.getByLabelText<HTMLSelectElement>('Kanal').value).toBe('51')
  await userEvent.click(screen.getByRole('radio', { name: /^Video/ }))
  expect(screen.getByLabelText<HTMLSelectElement>('Kanal').value).toBe('52')
})
