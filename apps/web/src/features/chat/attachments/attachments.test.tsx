import type { Attachment, MessagePoll } from '@kelva/contract/records'
import { act, render, screen } from '@testing-library/react'
import { beforeAll, expect, test, vi } from 'vitest'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { MessageAttachments, type MessageAttachmentsProps } from './MessageAttachments'
import { safePlayerUrl } from './media'

const file = (id: string, fields: Partial<Attachment> = {}): Attachment => ({
  id,
  filename: `${id}.png`,
  size: 2048,
  contentType: 'image/png',
  url: `https://files.test/${id}`,
  status: 'READY',
  ...fields,
})
const show = (props: Partial<MessageAttachmentsProps>) =>
  render(<MessageAttachments attachments={[]} locale="tr" onOpenMedia={vi.fn()} {...props} />)

beforeAll(() => ensureNamespaces(['chat']))

test.each([
  ['several images as one set', [file('a'), file('b')], ['Görsel 1/2', 'Görsel 2/2']],
  [
    'a spoiler alone, and so its neighbour',
    [file('a', { spoiler: true }), file('b')],
    ['Spoiler — göster', 'Görseli aç: b.png'],
  ],
  ['a picture that can hold scripts as a file', [file('a', { contentType: 'image/svg+xml' })], ['İndir']],
  ['audio without an address as a file', [file('a', { contentType: 'audio/ogg', url: null })], ['İndir']],
])('shows %s', (_, attachments, buttons) => {
  show({ attachments })
  expect(screen.getAllByRole('button').map((button) => button.getAttribute('aria-label'))).toEqual(buttons)
})

test('says what is still being processed and what failed', () => {
  show({ attachments: [file('a', { status: 'UPLOADING' }), file('b', { status: 'FAILED' })] })
  expect(screen.getAllByRole('status').map((line) => line.textContent)).toEqual([
    'a.png işleniyor…',
    'b.png işlenemedi.',
  ])
})

test('a poll takes no votes from the moment its time is over, even before the server says so', () => {
  vi.useFakeTimers()
  const poll: MessagePoll = {
    question: 'Ne zaman?',
    options: [{ id: 1, text: 'Şimdi', emoji: null, votes: 1 }],
    allowMultiselect: false,
    expiresAt: new Date(Date.now() + 5000).toISOString(),
    ended: false,
    totalVotes: 1,
    myVotes: [1],
  }
  const handlers = { onVote: vi.fn(), onUnvote: vi.fn(), onEnd: vi.fn() }
  const { rerender } = show({ poll, pollHandlers: handlers })
  expect(screen.queryAllByRole('button')).not.toEqual([])
  act(() => void vi.advanceTimersByTime(5000))
  expect(screen.queryAllByRole('button')).toEqual([])
  vi.useRealTimers()
  rerender(
    <MessageAttachments attachments={[]} locale="tr" poll={{ ...poll, expiresAt: null }} pollHandlers={handlers} />,
  )
  screen.getByRole('button', { name: 'Oyumu geri çek' }).click()
  expect(handlers.onUnvote).toHaveBeenCalledOnce()
})

test.each([
  ['https://www.youtube.com/embed/x?start=3', 'https://www.youtube-nocookie.com/embed/x?start=3'],
  ['https://player.twitch.tv/?channel=a', 'https://player.twitch.tv/?channel=a&parent=localhost&autoplay=false'],
  ['https://player.twitch.tv/?channel=a&parent=b', 'https://player.twitch.tv/?channel=a&parent=b'],
  ['https://youtube.com.evil.test/embed/x', 'https://youtube.com.evil.test/embed/x'],
  ['http://player.vimeo.com/1', null],
  ['javascript:alert(1)', null],
  [null, null],
])('the player %s is embedded as %s', (address, expected) => {
  expect(safePlayerUrl(address)).toBe(expected)
})
