/** The number of tiles beside each other, and their size. All sizes are in pixels. */

export const TILE_GAP = 12
const TILES_A_PAGE = 12
/** Height divided by width, for the tiles around a shared screen. */
const TILE_RATIO = 222 / 337
const MIN_ROW = 96
const MIN_FITTED_ROW = 48

export interface GridShape {
  columns: number
  rows: number
}

const within = (min: number, value: number, max: number) => Math.min(max, Math.max(min, value))

/** The columns and rows for a number of equal tiles. */
export function gridShape(count: number): GridShape {
  const tiles = within(1, count, TILES_A_PAGE)
  const columns = tiles === 1 ? 1 : tiles <= 4 ? 2 : tiles <= 9 ? 3 : 4
  return { columns, rows: Math.ceil(tiles / columns) }
}

export const pageCount = (count: number, perPage = TILES_A_PAGE): number => Math.max(1, Math.ceil(count / perPage))

/** The tiles of a page; a page beyond the last one shows the last. */
export function pageSlice<Tile>(tiles: readonly Tile[], page: number, perPage = TILES_A_PAGE): Tile[] {
  const start = within(0, page, pageCount(tiles.length, perPage) - 1) * perPage
  return tiles.slice(start, start + perPage)
}

/** The grid in which a shared screen takes two columns and two rows, with `count` others beside and below it. */
export function stageShape(count: number): GridShape {
  const tiles = within(0, count, TILES_A_PAGE)
  const columns = tiles <= 8 ? 3 : 4
  const beside = (columns - 2) * 2
  return { columns, rows: 2 + Math.ceil(Math.max(0, tiles - beside) / columns) }
}

/** The largest tiles with a given ratio that fit into the room. */
export function fitTiles(
  width: number,
  height: number,
  { columns, rows }: GridShape,
  gap = TILE_GAP,
  ratio = 16 / 9,
): { width: number; height: number } {
  const tileWidth = Math.max(0, width - gap * (columns - 1)) / columns
  const tileHeight = tileWidth / ratio
  const room = Math.max(0, height - gap * (rows - 1))
  if (tileHeight * rows <= room) return { width: Math.floor(tileWidth), height: Math.floor(tileHeight) }
  return { width: Math.floor((room / rows) * ratio), height: Math.floor(room / rows) }
}

/** The height of the rows around a shared screen when they take the whole width. */
export function stageRowHeight(width: number, columns: number, gap = TILE_GAP): number {
  return Math.max(MIN_ROW, Math.round((Math.max(0, width - gap * (columns - 1)) / columns) * TILE_RATIO))
}

/** The same rows, limited to a height; if that makes the columns narrower, their width is returned too. */
export function fitStageRows(
  width: number,
  height: number,
  { columns, rows }: GridShape,
  gap = TILE_GAP,
): { row: number; column: number | null } {
  const row = stageRowHeight(width, columns, gap)
  const fitted = Math.floor((height - gap * (rows - 1)) / rows)
  if (height <= 0 || fitted >= row) return { row, column: null }
  const lower = Math.max(MIN_FITTED_ROW, fitted)
  return { row: lower, column: Math.floor(lower / TILE_RATIO) }
}
