/*
 * Checks the two rules of read receipts: which own message `receiptPlacement` puts the readers
 * under, and that the store never moves a reader's position back. Messages and positions are built
 * from the same numbered fixtures, so a case can be read by its numbers.
 */
import type { ServerMessage } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { CHANNEL, ME, OTHER, serverMessage } from '../../../core/messages/fixtures'
import { toMessageItem } from '../../../core/messages/window'
import { receiptPlacement, useReadReceiptStore } from './readReceipts'

const own = (number: number, fields?: Partial<ServerMessage>) =>
  toMessageItem(serverMessage(number, { author: ME, ...fields }))
/**
 * The reader's own position is ahead of the messages in the cases, so a case would fail if it were
 * counted among the readers.
 */
const read = (number: number) => ({ [OTHER.id]: serverMessage(number).id, [ME.id]: serverMessage(9).id })

test.each([
  ['the newest that was read', [own(1), own(2), own(3)], read(2), 2],
  ['past an event at the end', [own(1), own(2, { type: 'SYSTEM_PIN', author: OTHER })], read(2), 1],
  ['nothing once somebody has answered', [own(1), toMessageItem(serverMessage(2))], read(2), null],
  ['nothing that was not read', [own(5)], read(2), null],
])('readers are shown under %s', (_, messages, byUser, number) => {
  const placement = receiptPlacement(messages, ME.id, byUser)
  // For the cases without a placement, `number &&` passes the null on as the expected result.
  expect(placement).toEqual(number && { messageId: serverMessage(number).id, readers: [OTHER.id] })
})

test('receipts only move forward', () => {
  const { set, apply } = useReadReceiptStore.getState()
  const receipt = (lastReadMessageId: string) => ({ channelId: CHANNEL, userId: OTHER.id, lastReadMessageId })
  // Nothing was loaded for this conversation yet, so the receipt is dropped and creates no partial
  // entry.
  apply(receipt('5'))
  expect(useReadReceiptStore.getState().channels).toEqual({})
  set({ channelId: CHANNEL, enabled: true, receipts: [receipt('9')] })
  // '8' is behind '9' and is ignored. '10' moves on, although it sorts before '9' as plain text,
  // and the final '9' is behind again.
  for (const id of ['8', '10', '9']) apply(receipt(id))
  expect(useReadReceiptStore.getState().channels[CHANNEL]?.byUser).toEqual({ [OTHER.id]: '10' })
})
