/*
 * Checks the list's model as plain data: what it shows, how a drag changes it and which places
 * must then be saved. Channel records pass through the store to become a tree, while most models
 * are written by hand as lists of ids by container.
 */
import type { Channel } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { selectChannelTree } from '../../../core/realtime/channels'
import { channelOf, communityOf, readyOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import {
  buildSidebarModel,
  dragChannelOver,
  dropOn,
  type SidebarModel,
  sidebarChanges,
  sidebarModelSelector,
} from './sidebarModel'

const C = '900'
const category = (id: string, position: number) => channelOf(C, id, { type: 'CATEGORY', position })
const channel = (id: string, position: number, parentId: string | null = null) =>
  channelOf(C, id, { position, parentId })

function treeOf(...channels: Channel[]) {
  useGatewayStore.getState().apply('READY', readyOf({ communities: [communityOf(C, { channels })] }))
  return selectChannelTree(useGatewayStore.getState(), C)
}

/**
 * The order of the keys becomes the order of the categories. Ids that read as integers would not
 * work here, since JavaScript sorts such keys to the front in ascending order.
 */
const modelOf = (containers: Record<string, string[]>): SidebarModel => ({
  categories: Object.keys(containers).filter((key) => key !== 'root'),
  containers: new Map(Object.entries(containers)),
})
const written = ({ containers }: SidebarModel) => Object.fromEntries(containers)

// Each row holds a name, the stored channels, the shown containers after a drop and the expected
// changes. In the first, a, h and b are stored at 0, 1 and 2 and the model lists b, a: h keeps 1,
// so b gets 0 and a gets 2. In the third, d takes the slot of c1 behind h, and c1 is appended,
// which gives 1 and 2.
test.each([
  [
    'a channel off the list keeps its place',
    [channel('a', 0), channel('h', 1), channel('b', 2)],
    { root: ['b', 'a'] },
    [
      { id: 'b', position: 0, parentId: null },
      { id: 'a', position: 2, parentId: null },
    ],
  ],
  [
    'a channel that leaves its category is the only one to change',
    [channel('a', 0), category('x', 0), channel('c1', 0, 'x'), channel('c2', 1, 'x')],
    { root: ['a', 'c2'], x: ['c1'] },
    [{ id: 'c2', position: 1, parentId: null }],
  ],
  [
    'a channel that arrives stands around the one off the list',
    [channel('d', 0), category('x', 0), channel('h', 0, 'x'), channel('c1', 1, 'x')],
    { root: [], x: ['d', 'c1'] },
    [
      { id: 'd', position: 1, parentId: 'x' },
      { id: 'c1', position: 2, parentId: 'x' },
    ],
  ],
  [
    'categories change among themselves',
    [category('x', 0), category('y', 1)],
    { root: [], y: [], x: [] },
    [
      { id: 'y', position: 0 },
      { id: 'x', position: 1 },
    ],
  ],
  ['a drop in its own place sends nothing', [channel('a', 0), channel('b', 1)], { root: ['a', 'b'] }, []],
])('%s', (_, channels, containers, changes) => {
  expect(sidebarChanges(modelOf(containers), treeOf(...channels))).toEqual(changes)
})

test('a hidden channel is shown while it is open', () => {
  const tree = treeOf(channel('a', 0), channel('b', 1), category('x', 0), channel('c', 0, 'x'))
  // Category x keeps its container although its only channel is hidden.
  expect(written(buildSidebarModel(tree, new Set(['a', 'c']), 'a'))).toEqual({ root: ['a', 'b'], x: [] })
  expect(written(buildSidebarModel(tree, new Set(['a', 'c']), null))).toEqual({ root: ['b'], x: [] })
})

test('a new message does not change the list', () => {
  treeOf(channel('1', 0), channel('2', 1))
  const select = sidebarModelSelector(C, new Set(), null)
  const before = select(useGatewayStore.getState())
  useGatewayStore.getState().apply('CHANNEL_UPDATE', { ...channel('1', 0), lastMessageId: '5' })
  // The record is new but the order of ids is not, so the very same model must come back; store
  // hooks compare by identity.
  expect(select(useGatewayStore.getState())).toBe(before)
  useGatewayStore.getState().apply('CHANNEL_UPDATE', channel('1', 2))
  expect(written(select(useGatewayStore.getState()))).toEqual({ root: ['2', '1'] })
})

test('a channel moves into the group that it is dragged over', () => {
  const model = modelOf({ root: ['a'], x: ['c1', 'c2'], y: [] })
  const over = (id: string, type: 'channel' | 'category' | 'root') =>
    written(dragChannelOver(model, 'c1', { id, type }))
  // Over a channel, c1 is inserted before it; over a category or the root it goes to the end.
  expect(over('a', 'channel')).toEqual({ root: ['c1', 'a'], x: ['c2'], y: [] })
  expect(over('y', 'category')).toEqual({ root: ['a'], x: ['c2'], y: ['c1'] })
  expect(over('root', 'root')).toEqual({ root: ['a', 'c1'], x: ['c2'], y: [] })
  // Within its own container the drag changes nothing; only the drop on the next line moves c1
  // from index 0 to 1.
  expect(dragChannelOver(model, 'c1', { id: 'c2', type: 'channel' })).toBe(model)
  expect(written(dropOn(model, 'channel', 'c1', { id: 'c2', type: 'channel' })).x).toEqual(['c2', 'c1'])
  expect(written(dropOn(model, 'channel', 'a', { id: 'x', type: 'category' })).x).toEqual(['c1', 'c2', 'a'])
  expect(dropOn(model, 'category', 'y', { id: 'x', type: 'category' }).categories).toEqual(['y', 'x'])
  // A channel's id is not among the categories, so this drop has no target and returns the model
  // itself.
  expect(dropOn(model, 'category', 'y', { id: 'c1', type: 'channel' })).toBe(model)
})
