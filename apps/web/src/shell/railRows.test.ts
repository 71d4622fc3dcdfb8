/*
 * Feeds gateway events to the real store and checks the rows that `railRowsSelector` makes of its
 * state. `ready` builds the starting state with a READY event, and `apply` sends one event and
 * returns the state after it. One test looks at marks and order, the other at which rows keep
 * their identity.
 */
import type { NotificationSetting } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { channelOf, communityOf, ME, partialEvent, readyOf, settingsOf, userOf } from '../core/realtime/fixtures'
import { type GatewayState, useGatewayStore } from '../core/realtime/store'
import { railOrder, railRowsSelector } from './railRows'

const apply = (event: string, data: unknown): GatewayState => {
  useGatewayStore.getState().apply(...partialEvent(event, data))
  return useGatewayStore.getState()
}
const muted = (targetId: string): NotificationSetting => ({
  ...{ targetId, scope: 'COMMUNITY', communityId: targetId, level: 'INHERIT', muted: true, muteUntil: null },
  ...{ suppressEveryone: false, suppressRoles: false, mobilePush: true },
})
const folder = (id: string, communityIds: string[]) => ({ id, name: '', color: null, communityIds })

/**
 * Folder 2 names only community 99, which is not among the communities, so it has no items and
 * gets no row.
 */
const ready = () =>
  apply(
    'READY',
    readyOf({
      communities: ['5', '6', '7'].map((id) =>
        communityOf(id, { channels: [channelOf(id, `${id}1`, { lastMessageId: '100' })] }),
      ),
      settings: settingsOf({ communityFolders: [folder('1', ['6', '7']), folder('2', ['99'])] }),
      readStates: [{ channelId: '51', lastReadMessageId: '1', mentionCount: 2 }],
      notificationSettings: [muted('5')],
    }),
  )

test('rows gather marks: a muted community keeps its mentions, a folder has those of its communities', () => {
  const rows = railRowsSelector('7', null)(ready())
  expect(railOrder(rows)).toBe('c:5 f:1 6 7')
  expect(rows[0]!.view).toMatchObject({ unread: false, mentions: 2, active: false })
  // The folder is active because it holds community 7, the one given to the selector.
  expect(rows[1]!.view).toMatchObject({ name: 'Community 6, Community 7', unread: true, mentions: 0, active: true })
})

test('events that the rail does not show leave its rows as they are', () => {
  // One selector serves the whole test, since it keeps the previous rows in its closure.
  const select = railRowsSelector(null, null)
  const rows = select(ready())
  // `toBe` asks for the same array, as an equal copy would still render the rail again.
  expect(select(apply('TYPING_START', { channelId: '51', userId: '2' }))).toBe(rows)
  // One more message in a channel that is unread already.
  expect(select(apply('MESSAGE_CREATE', { id: '200', channelId: '61', author: userOf('2') }))).toBe(rows)

  const joined = { userId: ME.id, channelId: '51', communityId: '5' }
  // `voice` is one of the sources, so the rows are rebuilt, yet `replaceEqualDeep` hands back the
  // old object for the unchanged folder.
  const next = select(apply('VOICE_STATE_UPDATE', joined))
  expect(next[0]!.view.inVoice).toBe(true)
  expect(next[1]).toBe(rows[1])
})
