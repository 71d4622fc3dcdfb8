/*
 * Draws small square SVG tiles: a diagonal two-colour gradient, a soft sheen over it, and a white
 * glyph on top. An id is looked up in a table that yields two colours and a glyph name, and that
 * name then selects the drawing. Glyphs are laid out on a 48-unit square centred on 24, so the
 * requested size scales them without touching a coordinate. An id without an entry falls back to
 * one fixed tile, so a caller that wants to treat such ids differently has to test them first.
 */
import { memo, type ReactNode } from 'react'
import { ownValue, useSvgId } from './svg'

export interface EmblemSpec {
  /** The gradient's colours, from the top left to the bottom right. */
  a: string
  b: string
  /**
   * Names a case of `emblemGlyph`. The type is a plain string, so a misspelt name compiles and
   * leaves the tile with its gradient alone.
   */
  glyph: string
}

export const EMBLEM_GLYPH_COLOR = '#FFFFFF'

/**
 * Several ids may share a glyph or a whole colour pair. The `pixel-world` entry has to stay,
 * because `Emblem` uses it both as its default and as its fallback.
 */
export const EMBLEMS: Readonly<Record<string, EmblemSpec>> = {
  'pixel-world': { a: '#7C5CFF', b: '#4E6BFF', glyph: 'pixel' },
  'game-lab': { a: '#17B38F', b: '#2A6FDB', glyph: 'flask' },
  'yazilim-kulubu': { a: '#2B3550', b: '#4C69F0', glyph: 'code' },
  'film-kulubu': { a: '#F0A03C', b: '#E0516A', glyph: 'reel' },
  'kelva-creators': { a: '#B44FE0', b: '#6B4BF5', glyph: 'rings' },
  'gece-ekibi': { a: '#1C2350', b: '#5B3FD0', glyph: 'moon' },
  'tech-house': { a: '#1AA7C9', b: '#3B5BDB', glyph: 'chip' },
  'study-space': { a: '#2F9E6B', b: '#1D7A8C', glyph: 'book' },
  gaming: { a: '#7C5CFF', b: '#C04FD8', glyph: 'pad' },
  music: { a: '#E0516A', b: '#F08A4B', glyph: 'wave' },
  technology: { a: '#1AA7C9', b: '#3B5BDB', glyph: 'chip' },
  art: { a: '#F08A4B', b: '#D9468E', glyph: 'blob' },
  development: { a: '#2B3550', b: '#4C69F0', glyph: 'code' },
  sports: { a: '#26A65B', b: '#1F7FA8', glyph: 'ball' },
  education: { a: '#2F9E6B', b: '#1D7A8C', glyph: 'book' },
  creators: { a: '#B44FE0', b: '#6B4BF5', glyph: 'spark' },
  movies: { a: '#F0A03C', b: '#E0516A', glyph: 'reel' },
  entertainment: { a: '#E0516A', b: '#7C5CFF', glyph: 'spark' },
}

/**
 * Spread into stroked shapes before their own attributes, so a later `strokeWidth` such as 2.6
 * replaces the 3.4 given here.
 */
const LINE = {
  fill: 'none',
  stroke: EMBLEM_GLYPH_COLOR,
  strokeWidth: 3.4,
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
} as const

/**
 * Keeps two decimals, so that products like 3.6 times a column and the sines below don't fill the
 * markup with long fractions.
 */
const round = (value: number) => Math.round(value * 100) / 100

/** The point at an angle clockwise from straight up. */
function around(cx: number, cy: number, radius: number, degrees: number): [number, number] {
  const angle = (degrees * Math.PI) / 180
  // SVG's y axis points down, hence the minus before the cosine. With centre 24, radius 5.5 and 0
  // degrees this gives 24, 18.5, the point straight above; 90 degrees gives 29.5, 24, to the
  // right.
  return [round(cx + radius * Math.sin(angle)), round(cy - radius * Math.cos(angle))]
}

const FIFTHS = [0, 72, 144, 216, 288]
/**
 * Written as column, space, row, exactly like `key` in `pixelDisc`; another form would match no
 * cell and dim nothing.
 */
const DIM_PIXELS = new Set(['1 2', '2 2', '2 3', '4 1', '5 4', '5 5', '3 5', '1 4'])

function pixelDisc() {
  const cells: ReactNode[] = []
  for (let row = 0; row < 7; row += 1) {
    for (let column = 0; column < 7; column += 1) {
      // Squared distance from the middle cell 3, 3. Column 0, row 2 gives 9 + 1 = 10 and stays,
      // while column 0, row 1 gives 9 + 4 = 13 and is skipped, which rounds the 7 by 7 grid into a
      // disc of 37 cells.
      if ((column - 3) ** 2 + (row - 3) ** 2 > 10.5) continue
      const key = `${column} ${row}`
      cells.push(
        <rect
          key={key}
          x={round(11.5 + column * 3.6)}
          y={round(11.5 + row * 3.6)}
          width={3.1}
          height={3.1}
          rx={0.6}
          opacity={DIM_PIXELS.has(key) ? 0.45 : 1}
        />,
      )
    }
  }
  return <g fill={EMBLEM_GLYPH_COLOR}>{cells}</g>
}

function ball() {
  // The pentagon in the middle, starting at its top corner.
  const corners = FIFTHS.map((degrees) => around(24, 24, 5.5, degrees))
  // Each seam runs from a corner out to the rim at the same angle, the first being `M24 18.5L24
  // 12.5`. Both lists come from `FIFTHS`, so `corners[i]` exists for each index. A seam begins
  // with its own `M`, which lets all of them follow the closed pentagon in one path.
  const seams = FIFTHS.map((degrees, i) => `M${corners[i]!.join(' ')}L${around(24, 24, 11.5, degrees).join(' ')}`)
  return (
    <g {...LINE}>
      <circle cx={24} cy={24} r={11.5} />
      <path d={`M${corners.map((corner) => corner.join(' ')).join('L')}Z${seams.join('')}`} strokeWidth={2.2} />
    </g>
  )
}

/** The white drawing of an emblem; nothing for an unknown name. */
export function emblemGlyph(glyph: string): ReactNode {
  switch (glyph) {
    case 'pixel':
      return pixelDisc()
    case 'flask':
      return (
        <g>
          <path
            {...LINE}
            d="M20 12.5H28M21.5 12.5V20.5L14.5 32Q12.9 35.8 16.8 35.8H31.2Q35.1 35.8 33.5 32L26.5 20.5V12.5"
          />
          <circle cx={22} cy={29.5} r={2} fill={EMBLEM_GLYPH_COLOR} />
          <circle cx={27.5} cy={27} r={1.5} fill={EMBLEM_GLYPH_COLOR} />
        </g>
      )
    case 'code':
      return <path {...LINE} d="M18 17L11.5 24L18 31M30 17L36.5 24L30 31M26.5 13.5L21.5 34.5" />
    case 'reel':
      return (
        <g>
          <circle {...LINE} cx={24} cy={24} r={11.5} />
          {FIFTHS.map((degrees) => {
            // Radius 6 plus a dot of 2.2 reaches 8.2, clear of the rim, whose stroke begins at
            // 11.5 - 1.7 = 9.8.
            const [x, y] = around(24, 24, 6, degrees)
            return <circle key={degrees} cx={x} cy={y} r={2.2} fill={EMBLEM_GLYPH_COLOR} />
          })}
        </g>
      )
    // The coloured lens fills the overlap of the two circles and comes first, so that their
    // strokes cover its edge. Moving either circle means recomputing the lens.
    case 'rings':
      return (
        <g>
          <path d="M24 18.2A7.8 7.8 0 0 1 24 29.8A7.8 7.8 0 0 1 24 18.2Z" fill="#46D7FF" />
          <g {...LINE} strokeWidth={3.2}>
            <circle cx={19.5} cy={24} r={7.8} />
            <circle cx={28.5} cy={24} r={7.8} />
          </g>
        </g>
      )
    // The crescent goes out along a large arc of radius 10.5 and returns along a smaller one of
    // radius 9; the second path is the star beside it.
    case 'moon':
      return (
        <g fill={EMBLEM_GLYPH_COLOR}>
          <path d="M25.6 14.1A10.5 10.5 0 1 0 33.9 26.4A9 9 0 0 1 25.6 14.1Z" />
          <path d="M33 12.5Q33.5 15.5 36.5 16Q33.5 16.5 33 19.5Q32.5 16.5 29.5 16Q32.5 15.5 33 12.5Z" />
        </g>
      )
    // The legs start on the outline at 15 and 33 and stick out 3 units, so they have to move with
    // the rectangle.
    case 'chip':
      return (
        <g>
          <rect {...LINE} x={15} y={15} width={18} height={18} rx={4} />
          <rect x={20.5} y={20.5} width={7} height={7} rx={1.5} fill={EMBLEM_GLYPH_COLOR} />
          <path
            {...LINE}
            strokeWidth={2.6}
            d="M20 15V12M28 15V12M20 33V36M28 33V36M15 20H12M15 28H12M33 20H36M33 28H36"
          />
        </g>
      )
    case 'book':
      return (
        <path
          {...LINE}
          d="M24 16.5V34.5M24 16.5C21.4 14.6 17.4 14 13 14V32C17.4 32 21.4 32.6 24 34.5M24 16.5C26.6 14.6 30.6 14 35 14V32C30.6 32 26.6 32.6 24 34.5"
        />
      )
    case 'pad':
      return (
        <g>
          <path
            {...LINE}
            d="M17 16.5H31C35 16.5 36.6 20.4 37.5 27.4C37.9 31.6 34 33.4 31.4 30.4L29.4 28H18.6L16.6 30.4C14 33.4 10.1 31.6 10.5 27.4C11.4 20.4 13 16.5 17 16.5Z"
          />
          <circle cx={29.5} cy={22.5} r={1.7} fill={EMBLEM_GLYPH_COLOR} />
          <path {...LINE} strokeWidth={2.6} d="M18.5 20.5V25.5M16 23H21" />
        </g>
      )
    case 'wave':
      return <path {...LINE} strokeWidth={3} d="M12 24L14.5 24L17 18L20 31L23.5 14L27 32L30 21L32.5 24L36 24" />
    case 'blob':
      return (
        <g>
          <path
            {...LINE}
            d="M24 12.5A11.5 11.5 0 1 0 24 35.5C26.4 35.5 27 33.8 26.2 32.2C25.2 30.2 26.4 28.4 28.8 28.4H31.6C34.2 28.4 35.5 26.6 35.5 24A11.5 11.5 0 0 0 24 12.5Z"
          />
          <g fill={EMBLEM_GLYPH_COLOR}>
            <circle cx={18.5} cy={23} r={1.8} />
            <circle cx={22} cy={18} r={1.8} />
            <circle cx={28} cy={18.5} r={1.8} />
          </g>
        </g>
      )
    case 'ball':
      return ball()
    case 'spark':
      return (
        <path d="M24 11Q25.4 19.6 34 21Q25.4 22.4 24 31Q22.6 22.4 14 21Q22.6 19.6 24 11Z" fill={EMBLEM_GLYPH_COLOR} />
      )
    default:
      return null
  }
}

/**
 * Accepts null and undefined, so an optional field can be tested directly. Success narrows to
 * `string`, not to a union of ids, since the table is keyed by string.
 */
export const isEmblemId = (value: string | null | undefined): value is string => ownValue(EMBLEMS, value) !== undefined

/**
 * Without a `radius` the corner follows the size: 44 gives 13.2, rounded to 13. Its default reads
 * `size`, so `size` has to be destructured before it.
 */
export interface EmblemProps {
  id?: string
  size?: number
  radius?: number
}

/** A community's generated tile; decorative, its caller names the community. */
export const Emblem = memo(function Emblem({
  id = 'pixel-world',
  size = 44,
  radius = Math.round(size * 0.3),
}: EmblemProps) {
  // Gradients are referenced by id across the whole document, so each tile needs its own; a shared
  // id could paint one tile with the colours of another.
  const gradient = useSvgId('em')
  // The separator keeps the sheen of one picture apart from the gradient of another whose id ends alike.
  const sheen = `${gradient}-l`
  const spec = ownValue(EMBLEMS, id) ?? EMBLEMS['pixel-world']!
  return (
    <svg
      className="qv-emblem"
      width={size}
      height={size}
      viewBox="0 0 48 48"
      style={{ borderRadius: radius }}
      aria-hidden="true"
    >
      <defs>
        <linearGradient id={gradient} x1="0" y1="0" x2="1" y2="1">
          <stop offset="0" stopColor={spec.a} />
          <stop offset="1" stopColor={spec.b} />
        </linearGradient>
        <radialGradient id={sheen} cx="0.25" cy="0.1" r="0.9">
          <stop offset="0" stopColor="#FFFFFF" stopOpacity={0.28} />
          <stop offset="0.6" stopColor="#FFFFFF" stopOpacity={0} />
        </radialGradient>
      </defs>
      <rect width={48} height={48} fill={`url(#${gradient})`} />
      <rect width={48} height={48} fill={`url(#${sheen})`} />
      {emblemGlyph(spec.glyph)}
    </svg>
  )
})
