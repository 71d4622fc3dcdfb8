/*
 * Paints landscapes as SVG from a kind and a seed. The kind selects a record of colours and
 * switches, and `paint` runs the matching steps from the sky forward. Steps that need variety pull
 * numbers from one seeded generator, so both the order of the steps and the number of draws in
 * each one shape what follows. Gradients are named after an id made per component, which keeps
 * several scenes on one page apart.
 */
import { type CSSProperties, memo, type ReactNode, useMemo } from 'react'
import { joinClassNames } from '../joinClassNames'
import { ownValue, useSvgId } from './svg'

/**
 * Some shapes write 800 and their y positions as plain numbers, so changing these two constants
 * alone would not rescale the pictures.
 */
const WIDTH = 800
const HEIGHT = 450

/** A generator whose arithmetic is fixed, so that a seed gives the same picture on every device. */
export function seededRandom(seed: number): () => number {
  // `>>>` binds tighter than `||`: the seed is first cut to an unsigned 32-bit integer, then 0
  // becomes 1. So 5.7 counts as 5, and seeds 0 and 1 give the same sequence.
  let state = seed >>> 0 || 1
  return () => {
    // `Math.imul` keeps the low 32 bits of the product exactly, where a plain multiplication could
    // pass the range of exact integers and lose them. `>>> 0` makes the sum unsigned again. Seed 1
    // moves to 1664525 + 1013904223 = 1015568748, which is returned as about 0.2365.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return state / 4294967296
  }
}

type Random = () => number

/**
 * Each field that is set turns on one step of `paint`, and the steps combine freely; `aurora`,
 * `nebula` and `city` also bring stars.
 */
export interface SceneSpec {
  /** From top to bottom. */
  sky?: readonly string[]
  sun?: string
  /** Ridges from back to front. */
  layers?: readonly string[]
  /** Dunes from back to front. */
  dunes?: readonly string[]
  aurora?: boolean
  nebula?: boolean
  city?: boolean
  ocean?: boolean
  forest?: boolean
  arena?: boolean
}

/**
 * `satisfies` checks the entries yet keeps their exact keys, from which `SceneKind` and
 * `SCENE_KINDS` follow; a new entry extends both.
 */
const SCENES = {
  peaks: {
    sky: ['#1E1748', '#5B3C8F', '#E8875F'],
    sun: '#FFD9A0',
    layers: ['#4A3577', '#36275E', '#251B45', '#160F2C'],
  },
  aurora: { sky: ['#070B1E', '#0F1C3A', '#1A2D52'], aurora: true, layers: ['#16233F', '#0E172C', '#080D1B'] },
  dusk: { sky: ['#140F2E', '#3A2470', '#7C5CFF'], sun: '#C9B8FF', layers: ['#2A1E5A', '#1D1543', '#120D2C'] },
  city: { sky: ['#0E0F26', '#2B1D55', '#B0476E'], city: true },
  nebula: { nebula: true },
  dunes: { sky: ['#2A1A3A', '#C65D4E', '#F2B36B'], sun: '#FFE3B0', dunes: ['#B8584A', '#8E3E45', '#5C2A3D'] },
  ocean: { sky: ['#0D1A33', '#2F4F8A', '#86B6E8'], sun: '#F4F1E8', ocean: true },
  forest: { sky: ['#0B1A1E', '#1D4A4A', '#5FA79A'], forest: true },
  arena: { arena: true },
} satisfies Record<string, SceneSpec>

export type SceneKind = keyof typeof SCENES

export const SCENE_KINDS = Object.keys(SCENES) as SceneKind[]

export const isSceneKind = (value: string | null | undefined): value is SceneKind =>
  ownValue<SceneSpec>(SCENES, value) !== undefined

const NEBULA_CLOUDS = [
  { color: '#7C5CFF', x: 250, y: 190, r: 300, opacity: 0.85 },
  { color: '#5F7CFF', x: 580, y: 270, r: 260, opacity: 0.7 },
  { color: '#D9468E', x: 470, y: 110, r: 190, opacity: 0.55 },
  { color: '#46D7FF', x: 660, y: 110, r: 120, opacity: 0.4 },
]

/**
 * `tilt` shifts the foot of a beam by 300 times its value: the left one starts around 160 and
 * lands around 85, spread 140 to either side.
 */
const ARENA_BEAMS = [
  { x: 160, tilt: -0.25 },
  { x: 400, tilt: 0 },
  { x: 640, tilt: 0.25 },
]

const FOREST_ROWS = ['#1A3B3D', '#11292C', '#0A1B1D']

const AURORA_RIBBONS = [
  'M-20 230C120 120 220 210 360 140S600 60 820 150L820 220C620 140 520 220 360 210S120 200 -20 290Z',
  'M-20 180C160 90 300 150 460 100S700 70 820 110L820 150C680 110 600 160 460 150S200 130 -20 230Z',
]

/** The outline of one mountain ridge, from the bottom left corner round to the bottom right one. */
export function ridgePath(random: Random, base: number, rise: number, segments: number): string {
  let path = `M0 ${HEIGHT}L0 ${Math.round(base)}`
  for (let k = 1; k <= segments; k += 1) {
    // A point lies between 0.65 of `rise` above `base` and 0.35 below it. With base 250 and rise
    // 120 a draw of 0 gives 292, and a draw near 1 approaches 172.
    const y = base - random() * rise + 0.35 * rise
    path += `L${Math.round((k * WIDTH) / segments)} ${Math.round(y)}`
  }
  return `${path}L${WIDTH} ${HEIGHT}Z`
}

const backdrop = (fill: string) => <rect width={WIDTH} height={HEIGHT} fill={fill} />

/**
 * Spaces the colours evenly, three of them at 0, 0.5 and 1. It needs at least two, since one would
 * divide zero by zero, and they must differ because the colour is the React key.
 */
function sky(colors: readonly string[], id: string) {
  return (
    <g>
      <linearGradient id={`${id}-sky`} x1="0" y1="0" x2="0" y2="1">
        {colors.map((color, i) => (
          <stop key={color} offset={i / (colors.length - 1)} stopColor={color} />
        ))}
      </linearGradient>
      {backdrop(`url(#${id}-sky)`)}
    </g>
  )
}

function nebula(id: string) {
  return (
    <g>
      {backdrop('#090B1A')}
      {NEBULA_CLOUDS.map(({ color, x, y, r, opacity }, i) => (
        <g key={color}>
          <radialGradient id={`${id}-n${i}`}>
            <stop offset="0" stopColor={color} stopOpacity={opacity} />
            <stop offset="1" stopColor={color} stopOpacity={0} />
          </radialGradient>
          <circle cx={x} cy={y} r={r} fill={`url(#${id}-n${i})`} />
        </g>
      ))}
    </g>
  )
}

function arena(random: Random, id: string) {
  // Three draws per head, in the order x, y, radius. Steps of 18 with a shift below 8 keep the
  // heads in sequence from left to right without an even rhythm.
  const crowd = Array.from({ length: 46 }, (_, i) => {
    const x = 18 * i + 8 * random()
    const y = 392 + 30 * random()
    return <circle key={i} cx={x} cy={y} r={7 + 4 * random()} />
  })
  return (
    <g>
      {backdrop('#0C0B1E')}
      <linearGradient id={`${id}-beam`} x1="0" y1="0" x2="0" y2="1">
        <stop offset="0" stopColor="#9A75FF" stopOpacity={0.32} />
        <stop offset="1" stopColor="#9A75FF" stopOpacity={0} />
      </linearGradient>
      {ARENA_BEAMS.map(({ x, tilt }) => (
        <path
          key={x}
          d={`M${x - 18} 0L${x + 18} 0L${x + 140 + 300 * tilt} ${HEIGHT}L${x - 140 + 300 * tilt} ${HEIGHT}Z`}
          fill={`url(#${id}-beam)`}
        />
      ))}
      <path d={`M0 360Q400 320 800 360V${HEIGHT}H0Z`} fill="#1A1640" />
      <g fill="#0E0C24">{crowd}</g>
    </g>
  )
}

/**
 * Uses four draws per star, 280 in all, before any ridge or building is drawn; changing the count
 * changes those shapes too. `depth` is the lowest y a star can approach.
 */
function stars(random: Random, depth: number) {
  const list = Array.from({ length: 70 }, (_, i) => {
    const x = 800 * random()
    const y = random() * depth
    const r = 1.3 * random() + 0.3
    return <circle key={i} cx={x} cy={y} r={r} opacity={0.25 + 0.6 * random()} />
  })
  return <g fill="#FFFFFF">{list}</g>
}

/**
 * The gradient is measured against each ribbon's own box, so both fade out at their top and bottom
 * edges.
 */
function aurora(id: string) {
  return (
    <g fill={`url(#${id}-au)`}>
      <linearGradient id={`${id}-au`} x1="0" y1="0" x2="0" y2="1">
        <stop offset="0" stopColor="#46D7FF" stopOpacity={0} />
        <stop offset="0.55" stopColor="#42E89C" stopOpacity={0.55} />
        <stop offset="1" stopColor="#7C5CFF" stopOpacity={0} />
      </linearGradient>
      <path d={AURORA_RIBBONS[0]} />
      <path d={AURORA_RIBBONS[1]} opacity={0.6} />
    </g>
  )
}

const SUN_HEIGHTS: Record<string, number> = { dunes: 250, peaks: 175 }

/**
 * Goes by the kind's name, not by its record. The ocean's sun stands at x = 560 because the
 * reflections in `ocean` are centred there.
 */
function sun(color: string, kind: string) {
  return (
    <circle
      cx={kind === 'ocean' ? 560 : 540}
      cy={ownValue(SUN_HEIGHTS, kind) ?? 220}
      r={kind === 'dusk' ? 34 : 54}
      fill={color}
      opacity={0.92}
    />
  )
}

/**
 * Nearer ridges sit lower, rise less and have more points: the first uses base 250, rise 120 and 9
 * segments, the fourth 415, 66 and 18.
 */
const ridges = (random: Random, colors: readonly string[]) =>
  colors.map((color, i) => (
    <path
      key={color}
      d={ridgePath(random, 250 + 55 * i, 120 - 18 * i, 9 + 3 * i)}
      fill={color}
      strokeLinejoin="round"
    />
  ))

/**
 * Takes no random numbers, so the `dunes` kind looks the same for any seed.
 */
const dunes = (colors: readonly string[]) =>
  colors.map((color, i) => (
    <path
      key={color}
      d={`M0 ${300 + 45 * i}C200 ${250 + 50 * i} 380 ${330 + 40 * i} 800 ${270 + 55 * i}V${HEIGHT}H0Z`}
      fill={color}
    />
  ))

function ocean(random: Random) {
  const waves = Array.from({ length: 14 }, (_, i) => {
    const x = 700 * random()
    const length = 40 + 120 * random()
    // Lines run down from y = 300, just below the horizon at 290, and fade from 0.53 to 0.27 in
    // opacity.
    return <path key={i} d={`M${x} ${300 + 11 * i}h${length}`} opacity={0.25 + 0.02 * (14 - i)} />
  })
  return (
    <g>
      <rect y={290} width={WIDTH} height={HEIGHT - 290} fill="#0F2347" />
      <g stroke="#A9C8F0" strokeWidth={2} strokeLinecap="round">
        {waves}
      </g>
      <path
        d="M520 296H600M530 310H590M540 324H580"
        stroke="#F4F1E8"
        strokeWidth={3}
        strokeLinecap="round"
        opacity={0.6}
      />
    </g>
  )
}

const forest = (random: Random) =>
  FOREST_ROWS.map((color, row) => {
    // Each row stands 20 units lower than the one behind it, and its trees are 30 taller. The
    // rectangle below fills from the trunks' line to the bottom edge.
    const y = 410 + 20 * row
    const trees = Array.from({ length: 16 }, (_, n) => {
      const x = 55 * n + 30 * random() - 20 + 17 * row
      const height = 120 + 80 * random() + 30 * row
      return <path key={n} d={`M${x} ${y}H${x + 52}L${x + 26} ${y - height}Z`} />
    })
    return (
      <g key={color} fill={color}>
        {trees}
        <rect y={y} width={WIDTH} height={60} />
      </g>
    )
  })

function skyline(random: Random) {
  const buildings: ReactNode[] = []
  // Runs until the street is full, so the number of buildings depends on the widths drawn.
  for (let x = 0, b = 0; x < WIDTH; b += 1) {
    const width = 40 + 60 * random()
    const height = 120 + 200 * random()
    const top = HEIGHT - height
    const windows: ReactNode[] = []
    for (let y = top + 12; y < 440; y += 16) {
      // A window is 5 wide and starts more than 12 before the end of the plot, which leaves over 3
      // units of wall, as the building itself stops 4 short.
      for (let wx = x + 8; wx < x + width - 12; wx += 12) {
        // About 38% of the windows are lit. Just those take a second draw for their colour, so the
        // number of draws varies; the skyline comes last in `paint`, where that shifts no other
        // step.
        if (random() <= 0.62) continue
        const fill = random() > 0.7 ? '#46D7FF' : '#FFC97A'
        windows.push(<rect key={`${wx} ${y}`} x={wx} y={y} width={5} height={7} rx={1} fill={fill} opacity={0.75} />)
      }
    }
    buildings.push(
      <g key={b}>
        <rect x={x} y={top} width={width - 4} height={height} fill={b % 2 ? '#141432' : '#1B1A40'} />
        {windows}
      </g>,
    )
    x += width
  }
  return buildings
}

// The steps draw from one generator, so that their order is part of the picture.
function paint(kind: string, seed: number, id: string): ReactNode {
  // An unknown kind borrows the record of `peaks` but keeps its own name for the seed and the sun,
  // so its ridges and sun height can differ from a real `peaks`.
  const spec: SceneSpec = ownValue<SceneSpec>(SCENES, kind) ?? SCENES.peaks
  // The name's length is mixed in, so kinds of different length vary under one seed: `peaks` with
  // 7 starts at 679 + 65 = 744, `dusk` at 731. Renaming a kind to another length changes its
  // pictures.
  const random = seededRandom(seed * 97 + kind.length * 13)
  const hasStars = spec.aurora || spec.nebula || spec.city || kind === 'dusk'
  return (
    <>
      {spec.sky && sky(spec.sky, id)}
      {spec.nebula && nebula(id)}
      {spec.arena && arena(random, id)}
      {hasStars && stars(random, spec.nebula ? HEIGHT : 240)}
      {spec.aurora && aurora(id)}
      {spec.sun && sun(spec.sun, kind)}
      {spec.layers && ridges(random, spec.layers)}
      {spec.dunes && dunes(spec.dunes)}
      {spec.ocean && ocean(random)}
      {spec.forest && forest(random)}
      {spec.city && skyline(random)}
    </>
  )
}

export interface SceneProps {
  /** One of `SCENE_KINDS`; any other name draws `peaks`. */
  kind?: string
  seed?: number
  className?: string
  style?: CSSProperties
  /** Vector elements drawn over the scene. */
  children?: ReactNode
}

/** A generated landscape that fills its box; the same kind and seed always give the same picture. */
export const Scene = memo(function Scene({ kind = 'peaks', seed = 7, className, style, children }: SceneProps) {
  const id = useSvgId('sc')
  // New children, styles or class names render the component again but reuse the painted elements.
  const picture = useMemo(() => paint(kind, seed, id), [kind, seed, id])
  // `slice` scales the scene until it covers the box and crops what sticks out equally on both
  // sides, so content near the edges may be cut off.
  return (
    <svg
      className={joinClassNames('qv-scene', className)}
      style={style}
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      preserveAspectRatio="xMidYMid slice"
      aria-hidden="true"
    >
      {picture}
      {children}
    </svg>
  )
})
