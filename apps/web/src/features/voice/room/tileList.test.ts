import { expect, test } from 'vitest'
import { buildTileList, type TileInput } from './tileList'

const person = (userId: string, time: string, media: Partial<TileInput> = {}): TileInput => ({
  userId,
  joinedAt: `2027-01-01T${time}:00Z`,
  streaming: false,
  camera: false,
  ...media,
})
const me = person('1', '09:00')
const ada = person('2', '10:00')
const can = person('3', '10:05')
const shares = { streaming: true }

test.each<[string, TileInput[], string | null, string]>([
  ['people stand as they came, the user last', [me, can, ada], null, 'user:2 user:3 user:1'],
  ['a stream takes the place of its person', [me, ada, { ...can, ...shares }], null, 'stream:3 user:2 user:1'],
  [
    'with a camera both are there',
    [me, ada, { ...can, ...shares, camera: true }],
    null,
    'stream:3 user:2 user:3 user:1',
  ],
  ['the watched stream leads', [{ ...ada, ...shares }, { ...can, ...shares }, me], '3', 'stream:3 stream:2 user:1'],
])('%s', (_, inputs, watched, expected) => {
  expect(
    buildTileList(inputs, '1', watched)
      .map(({ key }) => key)
      .join(' '),
  ).toBe(expected)
})
