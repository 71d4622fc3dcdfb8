/*
 * Draws a hero picture from a small grid description, and below it three Cover tiles: a generated
 * scene, an image with a focus point, and an empty one. The hero is plain SVG built from BLOCKS
 * and RINGS, whose grid units are multiplied by SQUARE while drawing.
 */
import { Cover } from '@kelva/ui'
import { art } from '../sample/art'
import { stageLabel } from '../sample/stageLabel'
import './cover.css'

const VIOLET = 'var(--kelva-violet)'
const BLUE = 'var(--kelva-electric-blue)'
/**
 * Half violet and half white, mixed by the browser, so it follows the theme variables.
 */
const LILAC = 'color-mix(in srgb, var(--kelva-violet) 50%, var(--kelva-white))'
const CYAN = 'var(--kelva-cyan)'

/** Left, top, width and height on a grid of squares, and the colour. */
const BLOCKS: [number, number, number, number, string][] = [
  [1, 0, 1, 1, LILAC],
  [2, 0, 2, 1, VIOLET],
  [4, 0, 1, 2, BLUE],
  [0, 1, 2, 1, BLUE],
  [2, 1, 1, 1, CYAN],
  [3, 1, 1, 1, LILAC],
  [1, 2, 1, 1, VIOLET],
  [2, 2, 2, 1, BLUE],
  [4, 2, 1, 1, VIOLET],
]
/** Where pairs of rings meet. */
const RINGS: [number, number][] = [
  [3, 0.5],
  [1, 1.5],
  [3, 2.5],
]
/**
 * The viewBox of 480 by 288 is 5 by 3 of these squares and has to change along with it. A block is
 * inset by 3 on each side: [2, 0, 2, 1] becomes x 195, y 3, width 186 and height 90, which leaves
 * a gap of 6 to its neighbours.
 */
const SQUARE = 96
/**
 * The centres of a pair lie 0.8 radii to either side, 38.4 apart, which is less than the diameter
 * of 48, so the rings overlap. For [3, 0.5] they are at x 268.8 and 307.2, y 48.
 */
const RING_RADIUS = 24

/**
 * Encoding is needed because the # of a colour would otherwise start the fragment of the data URL
 * and cut the picture short.
 */
const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 120" width="320" height="120">' +
    '<rect width="320" height="120" fill="#14122B"/><circle cx="120" cy="50" r="44" fill="#3A7BFF"/>' +
    '<circle cx="190" cy="70" r="44" fill="#7B5CFF" fill-opacity="0.85"/></svg>',
)}`

export function CoverStory() {
  return (
    <div className="qv-stage col on-base">
      <div className="cover-hero">
        <svg viewBox="0 0 480 288" aria-hidden="true">
          {BLOCKS.map(([x, y, width, height, color]) => (
            <rect
              key={`${x} ${y}`}
              x={x * SQUARE + 3}
              y={y * SQUARE + 3}
              width={width * SQUARE - 6}
              height={height * SQUARE - 6}
              rx={26}
              style={{ fill: color }}
            />
          ))}
          {RINGS.flatMap(([x, y]) =>
            [-0.8, 0.8].map((side) => (
              <circle key={`${x} ${y} ${side}`} cx={x * SQUARE + side * RING_RADIUS} cy={y * SQUARE} r={RING_RADIUS} />
            )),
          )}
        </svg>
        <div className="cover-hero-text">
          <div className="cover-hero-name">KELVA</div>
          <div>Topluluklar için sakin, canlı bir ev.</div>
        </div>
      </div>
      {stageLabel('Cover bileşeni — sahne, yükleme, boş')}
      <div className="cover-tiles">
        <Cover image={art('aurora')} seed={3} />
        <Cover image={{ src: PICTURE, art: null }} focus={{ x: 50, y: 30 }} />
        <Cover />
      </div>
    </div>
  )
}
