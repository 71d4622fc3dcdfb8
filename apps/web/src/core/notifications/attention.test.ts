import { afterEach, expect, test, vi } from 'vitest'
import { activeChannelFromPath, currentAttention, lookAtChannel, lookAtPage, watchAttention } from './attention'

const other = new BroadcastChannel('kelva-attention')
const heard: unknown[] = []
other.onmessage = ({ data }) => heard.push(data)
const otherTab = (focused: boolean, activeChannelId: string | null, tab = 'b') =>
  other.postMessage({ kind: 'attention', tab, focused, activeChannelId })
let stop = () => {}

afterEach(() => stop())

test.each([
  ['/messages/90', '90'],
  ['/messages/90/901', '90'],
  ['/c/5/51', '51'],
  ['/c/5/51/901', '51'],
  ['/c/5/51/threads/52', '52'],
  ['/c/5/events/7', null],
  ['/c/5/channels/51/settings', null],
  ['/home', null],
])('%s shows %s', (path, channelId) => expect(activeChannelFromPath(path)).toBe(channelId))

test('a tab in the background knows what the one in front shows', async () => {
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  stop = watchAttention()
  lookAtPage('/c/5/51')
  expect(currentAttention()).toEqual({ focused: false, activeChannelId: null })

  otherTab(true, '90')
  await vi.waitFor(() => expect(currentAttention()).toMatchObject({ focused: true, activeChannelId: '90' }))
  // The news that one tab has lost the focus may come after the news that another has it.
  otherTab(true, '91', 'c')
  otherTab(false, null)
  otherTab(false, null, 'd')
  await vi.waitFor(() => expect(currentAttention()).toMatchObject({ activeChannelId: '91' }))
  otherTab(false, null, 'c')
  await vi.waitFor(() => expect(currentAttention().focused).toBe(false))

  hasFocus.mockReturnValue(true)
  expect(currentAttention()).toEqual({ focused: true, activeChannelId: '51' })
  heard.length = 0
  other.postMessage({ kind: 'ask' })
  await vi.waitFor(() =>
    expect(heard).toContainEqual(expect.objectContaining({ focused: true, activeChannelId: '51' })),
  )
})

test('a conversation beside a film is in sight, until the page is another one', () => {
  vi.spyOn(document, 'hasFocus').mockReturnValue(true)
  lookAtPage('/cinema/7')
  const lookAway = lookAtChannel('90')
  expect(currentAttention().activeChannelId).toBe('90')
  lookAtPage('/c/5/51')
  expect(currentAttention().activeChannelId).toBe('51')
  lookAway()
  lookAtPage('/home')
  expect(currentAttention().activeChannelId).toBeNull()
})
