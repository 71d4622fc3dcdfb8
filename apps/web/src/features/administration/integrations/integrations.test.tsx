import { act, screen, waitFor } from '@testing-library/react'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { channelOf, communityOf, ME, memberOf, readyOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { IntegrationsSection } from './IntegrationsSection'

beforeAll(() => ensureNamespaces(['communitySettings', 'community']))
beforeEach(() => {
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  const channels = [channelOf('5', '51', { name: 'genel' })]
  handleDispatch('READY', readyOf({ communities: [communityOf('5', { channels, member: memberOf('5', ME) })] }))
})

const webhook = (id: string, type: string, channelId: string) => ({
  id,
  type,
  channelId,
  name: `Kanca ${id}`,
  avatarUrl: null,
})

test('other services are counted and followed channels named, as others change them', async () => {
  let list = [webhook('1', 'INCOMING', '51'), webhook('2', 'FOLLOWER', '51'), webhook('3', 'FOLLOWER', '99')]
  vi.spyOn(api, 'get').mockImplementation(async () => list as never)
  await openApp(<IntegrationsSection communityId="5" />)
  await screen.findByText('1 webhook')
  expect(screen.getAllByRole('listitem').map(({ textContent }) => textContent)).toEqual([
    expect.stringMatching(/Kanca 2#genel kanalına gelir$/),
    expect.stringMatching(/Kanca 3Gizli kanal kanalına gelir$/),
  ])
  list = list.slice(0, 1)
  act(() => handleDispatch('WEBHOOKS_UPDATE', { communityId: '5' }))
  await waitFor(() => expect(screen.queryByText('Takip edilen kanallar')).toBeNull())
})

test('a failure is not shown as a number, and the webhooks can still be opened', async () => {
  vi.spyOn(api, 'get').mockRejectedValue(new ApiError(403, 'MISSING_PERMISSIONS', 'Olmaz.'))
  await openApp(<IntegrationsSection communityId="5" />)
  await screen.findByText('Webhook sayısı alınamadı.')
  screen.getByRole('link', { name: "Webhook'ları yönet" })
})
