import { expect, test } from 'vitest'
import { CHANNEL, ME, OTHER, serverMessage } from '../../../core/messages/fixtures'
import { toMessageItem } from '../../../core/messages/window'
import type { ServerMessage } from '../../../core/records'
import { receiptPlacement, useReadReceiptStore } from './readReceipts'
import { clockTimeSuffix, timeCaseSuffix } from './timeSuffix'

const own = (number: number, fields?: Partial<ServerMessage>) =>
  toMessageItem(serverMessage(number, { author: ME, ...fields }))
const read = (number: number) => ({ [OTHER.id]: serverMessage(number).id, [ME.id]: serverMessage(9).id })

test.each([
  ['the newest that was read', [own(1), own(2), own(3)], read(2), 2],
  ['past an event at the end', [own(1), own(2, { type: 'SYSTEM_PIN', author: OTHER })], read(2), 1],
  ['nothing once somebody has answered', [own(1), toMessageItem(serverMessage(2))], read(2), null],
  ['nothing that was not read', [own(5)], read(2), null],
])('readers stand under %s', (_, messages, byUser, number) => {
  const placement = receiptPlacement(messages, ME.id, byUser)
  expect(placement).toEqual(number && { messageId: serverMessage(number).id, readers: [OTHER.id] })
})

test('receipts only move forward', () => {
  const { set, apply } = useReadReceiptStore.getState()
  const receipt = (lastReadMessageId: string) => ({ channelId: CHANNEL, userId: OTHER.id, lastReadMessageId })
  apply(receipt('5'))
  expect(useReadReceiptStore.getState().channels).toEqual({})
  set({ channelId: CHANNEL, enabled: true, receipts: [receipt('9')] })
  for (const id of ['8', '10', '9']) apply(receipt(id))
  expect(useReadReceiptStore.getState().channels[CHANNEL]?.byUser).toEqual({ [OTHER.id]: '10' })
})

test.each([
  ['14:30', 'da', 'a', 'dan'],
  ['15:00', 'te', 'e', 'ten'],
  ['20:00', 'de', 'ye', 'den'],
  ['00:00', 'da', 'a', 'dan'],
  ['10:40', 'ta', 'a', 'tan'],
  ['12:06', 'da', 'ya', 'dan'],
])('%s takes its endings from the number read last', (clock, locative, dative, ablative) => {
  const [hours, minutes] = clock.split(':').map(Number)
  const ms = (hours! * 60 + minutes!) * 60_000
  expect(clockTimeSuffix(clock)).toBe(locative)
  expect([timeCaseSuffix(ms, 'dat'), timeCaseSuffix(ms, 'abl')]).toEqual([dative, ablative])
})
