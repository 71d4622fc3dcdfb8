import type { ServerMessage } from '@kelva/contract/records'

/** Small messages for tests and measurements. */
export const CHANNEL = '100'
export const ME = { id: '1', username: 'me', displayName: 'Ben', avatarUrl: null, avatarArt: null }
export const OTHER = { id: '2', username: 'other', displayName: 'Öteki', avatarUrl: null, avatarArt: null }

/** A message as the server sends it; ids have one length, as real ones do. */
export function serverMessage(number: number, fields: Partial<ServerMessage> = {}): ServerMessage {
  return {
    id: String(10_000 + number),
    channelId: CHANNEL,
    communityId: null,
    type: 'DEFAULT',
    author: OTHER,
    content: `mesaj ${number}`,
    createdAt: '2026-05-01T10:00:00.000Z',
    editedAt: null,
    pinned: false,
    mentions: [],
    mentionRoles: [],
    mentionEveryone: false,
    flags: 0,
    reference: null,
    attachments: [],
    embeds: [],
    reactions: [],
    poll: null,
    thread: null,
    meta: null,
    nonce: null,
    deleted: null,
    ...fields,
  }
}

/** Messages `from` to `to`, both included. */
export function serverMessages(from: number, to: number): ServerMessage[] {
  return Array.from({ length: to - from + 1 }, (_, index) => serverMessage(from + index))
}
