/** The arrangement of a room's tiles in the available space. */
import type { CSSProperties } from 'react'
import type { RoomLayout } from './roomLayout'
import {
  fitStageRows,
  fitTiles,
  type GridShape,
  gridShape,
  pageCount,
  pageSlice,
  stageRowHeight,
  stageShape,
  TILE_GAP,
} from './shapes'
import type { TileEntry } from './tileList'

const PAGER_HEIGHT = 44
const STRIP_WIDTH = { least: 120, most: 240 }
const STRIP_HEIGHT = 136
/** In a narrower room, a strip at the side would leave too little for the large tile. */
const ROOM_FOR_SIDE_STRIP = 640
/** In a lower one, a strip below would. */
const ROOM_FOR_STRIP_BELOW = 360
const PICTURE = 16 / 9
const ASSUMED_WIDTH = 1000
const LOWEST_ROW = 80

export interface Space {
  width: number
  height: number
}

interface Arrangement {
  /** `side` and `below` are the place of the other tiles while one is focused. */
  kind: 'grid' | 'stage' | 'side' | 'below'
  /** The visible tiles. Except in the grid, the first one is the large one. */
  tiles: readonly TileEntry[]
  pages: number
  style: CSSProperties
  /** The height of the large tile, and of the others. */
  heights: { main: number; other: number }
}

interface Request {
  tiles: readonly TileEntry[]
  layout: RoomLayout
  focusKey: string | null
  page: number
  space: Space
  /** Everything must be visible without scrolling. */
  fitHeight: boolean
}

export function arrangeTiles({ tiles, layout, focusKey, page, space, fitHeight }: Request): Arrangement {
  const focused = tiles.find(({ key }) => key === focusKey)
  if (focused) {
    const others = tiles.filter((tile) => tile !== focused)
    return focusOn(focused, others, layout, space)
  }
  // A single stream fills the room like any other tile.
  if (tiles[0]?.kind === 'stream' && tiles.length > 1) {
    return stageAround(tiles[0], tiles.slice(1), page, space, fitHeight)
  }
  const pages = pageCount(tiles.length)
  const visible = pageSlice(tiles, page)
  const shape = gridShape(visible.length)
  const size = fitTiles(space.width, heightWithoutPager(space, pages), shape)
  const [width, height] = [Math.max(1, size.width), Math.max(1, size.height)]
  return {
    kind: 'grid',
    tiles: visible,
    pages,
    style: {
      ...vars({ width, height, room: width * shape.columns + TILE_GAP * (shape.columns - 1) }),
      visibility: space.width > 0 && size.height === 0 ? 'hidden' : undefined,
    },
    heights: { main: height, other: height },
  }
}

const heightWithoutPager = ({ height }: Space, pages: number) => Math.max(0, pages > 1 ? height - PAGER_HEIGHT : height)

const vars = (values: Record<string, number>) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [`--room-${name}`, `${value}px`])) as CSSProperties

/** Such as on a phone held sideways. */
const isLowAndWide = ({ width, height }: Space) => height < ROOM_FOR_STRIP_BELOW && width > height * PICTURE

function focusOn(focused: TileEntry, others: readonly TileEntry[], layout: RoomLayout, space: Space): Arrangement {
  const isLow = isLowAndWide(space)
  const isBelow = !isLow && (layout === 'filmstrip' || space.width < ROOM_FOR_SIDE_STRIP)
  // As wide as a large tile of the room's whole height allows.
  const beside = Math.floor(space.width - space.height * PICTURE - TILE_GAP)
  const side = isLow ? Math.min(STRIP_WIDTH.most, Math.max(STRIP_WIDTH.least, beside)) : STRIP_WIDTH.most
  const strip = others.length === 0 ? 0 : TILE_GAP + (isBelow ? STRIP_HEIGHT : side)
  const main = isBelow
    ? { width: space.width, height: space.height - strip }
    : { width: space.width - strip, height: space.height }
  const other = isBelow ? STRIP_HEIGHT : side / PICTURE
  return {
    kind: isBelow ? 'below' : 'side',
    tiles: [focused, ...others],
    pages: 1,
    style: {
      ...vars({ ...main, strip: other, side }),
      '--room-others': Math.max(1, others.length),
      '--room-align': others.length * (STRIP_HEIGHT * PICTURE + TILE_GAP) < space.width ? 'center' : 'start',
    } as CSSProperties,
    heights: { main: main.height, other },
  }
}

function stageAround(
  main: TileEntry,
  others: readonly TileEntry[],
  page: number,
  space: Space,
  fitHeight: boolean,
): Arrangement {
  const pages = pageCount(others.length)
  const visible = pageSlice(others, page)
  const shape = stageShape(visible.length)
  const { row, column } = stageTracks(space, pages, shape, fitHeight)
  // In a low window the other tiles would be tiny.
  if (row < LOWEST_ROW || isLowAndWide(space)) return focusOn(main, others, 'sidebar', space)
  return {
    kind: 'stage',
    tiles: [main, ...visible],
    pages,
    style: {
      gridTemplateColumns: `repeat(${shape.columns}, ${column ? `${column}px` : 'minmax(0, 1fr)'})`,
      gridAutoRows: row,
    },
    heights: { main: row * 2, other: row },
  }
}

function stageTracks(space: Space, pages: number, shape: GridShape, fitHeight: boolean) {
  const width = space.width || ASSUMED_WIDTH
  if (fitHeight) return fitStageRows(width, heightWithoutPager(space, pages), shape)
  return { row: stageRowHeight(width, shape.columns), column: null }
}
