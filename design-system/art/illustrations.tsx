/*
 * Draws the pictures for empty pages and errors as inline SVG, all on one canvas of 160 by 120
 * units. Each exported picture hands its props to Frame, which owns size, class and accessible
 * name, and adds only the shapes inside. SVG paints in source order, so the order of the shapes
 * decides what covers what, and many gaps are made by a `qv-il-cut` shape laid under a slightly
 * smaller one. The table at the end gives every picture its key, and both the type and the list of
 * kinds derive from it.
 */
import type { ReactNode } from 'react'
import { joinClassNames } from '../joinClassNames'
import './illustrations.css'

export interface IllustrationProps {
  /** Width in px; the height is three quarters of it. */
  size?: number
  /** The accessible name; without one the drawing is decoration. */
  title?: string
  className?: string
}

/**
 * Keeps two decimals, so that computed coordinates stay short in the markup: 33.7277 becomes
 * 33.73.
 */
const round = (value: number) => Math.round(value * 100) / 100

/** Half the distance between the centres of the two interlocked rings, in radii. */
const RING_SPREAD = 0.575

/**
 * In canvas units, not px. The centre is the midpoint between the two rings and `r` is the radius
 * of one ring, so the pair is 3.15 radii wide before its stroke: 31.5 for a radius of 10.
 */
interface Motif {
  x: number
  y: number
  r: number
}

/**
 * The centres lie 0.575 radii to either side of `x`: for x 56 and r 10 at 50.25 and 61.75. The
 * stroke straddles the radius, so the drawing reaches `w / 2` further out. A `tone` replaces the
 * default class altogether.
 */
export function IlloRings({ x, y, r, w, tone = 'qv-il-s-cut' }: Motif & { w: number; tone?: string }) {
  return (
    <g className={tone} strokeWidth={w}>
      <circle cx={round(x - RING_SPREAD * r)} cy={y} r={r} />
      <circle cx={round(x + RING_SPREAD * r)} cy={y} r={r} />
    </g>
  )
}

/**
 * Fills the overlap of the two rings and must use the same x, y and r as they do to fit between
 * them.
 */
export function IlloLens({ x, y, r }: Motif) {
  // Half the height of the overlap, by Pythagoras: the radius is the long side and the way from
  // the midpoint to a ring's centre a short one. A radius of 10 gives 8.18. The spread has to stay
  // below 1, or there is no overlap and the root becomes zero or NaN.
  const h = Math.sqrt(r ** 2 - (RING_SPREAD * r) ** 2)
  const top = `${x} ${round(y - h)}`
  const foot = `${x} ${round(y + h)}`
  // The first arc runs down the right side and belongs to the left ring; the second runs back up
  // the left side and belongs to the right ring. The large-arc flag 0 picks the short way round,
  // and without it the outline would be that of both discs together.
  return <path className="qv-il-cyan" d={`M${top}A${r} ${r} 0 0 1 ${foot}A${r} ${r} 0 0 1 ${top}Z`} />
}

/** The two interlocked rings with their bright centre; on a coloured shape they look punched out of it. */
export function IlloMark({ w, ...motif }: Motif & { w: number }) {
  // The lens comes first, so that the strokes of the rings lie over its edge.
  return (
    <g>
      <IlloLens {...motif} />
      <IlloRings {...motif} w={w} />
    </g>
  )
}

/**
 * `s` is the length from the centre to the end of an arm: with x 106 and the default 7 the
 * horizontal line runs from 99 to 113. The round caps set in Frame add half the stroke width, 1.5,
 * at each end.
 */
export function IlloPlus({ x, y, s = 7 }: { x: number; y: number; s?: number }) {
  return <path className="qv-il-s-muted" strokeWidth={3} d={`M${x - s} ${y}H${x + s}M${x} ${y - s}V${y + s}`} />
}

/**
 * `x` and `y` are the centre of the large disc. The cut disc of 7.5 goes between it and the small
 * status ring, which reaches 5 with its stroke, and so leaves a gap of 2.5 around it.
 */
export function IlloPerson({ x, y, tone }: { x: number; y: number; tone: string }) {
  return (
    <g>
      <circle className={tone} cx={x} cy={y} r={18} />
      <circle className="qv-il-cut" cx={x + 13} cy={y + 13} r={7.5} />
      <circle className="qv-il-s-offline" cx={x + 13} cy={y + 13} r={3.6} strokeWidth={2.8} />
    </g>
  )
}

/**
 * `x` and `y` are the upper left corner. The corner radius is half the fixed height, which makes
 * the ends fully round.
 */
const Bar = ({ x, y, w, tone = 'qv-il-hover' }: { x: number; y: number; w: number; tone?: string }) => (
  <rect className={tone} x={x} y={y} width={w} height={6} rx={3} />
)

/** A small card with two text lines. */
const Card = ({ x, y, w, h = 32 }: { x: number; y: number; w: number; h?: number }) => (
  <g>
    <rect className="qv-il-cut" x={x - 4} y={y - 4} width={w + 8} height={h + 8} rx={12} />
    <rect className="qv-il-card" x={x} y={y} width={w} height={h} rx={9} />
    <Bar x={x + 9} y={y + h / 2 - 9} w={w - 18} />
    <Bar x={x + 9} y={y + h / 2 + 3} w={(w - 18) * 0.6} />
  </g>
)

/**
 * The stroke width of the shapes with `qv-il-s-dash`, not the length of a dash.
 */
const DASH = 2.5

/**
 * `size` scales the drawing through the viewBox, so shapes never need to know it; a size of 50
 * gives a height of 38, rounded from 37.5. An empty title counts as none and hides the picture
 * from assistive technology. Round caps and joins are inherited by the shapes inside.
 */
function Frame({ size = 160, title, className, children }: IllustrationProps & { children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noSvgWithoutTitle: decorative without a title, named by it otherwise
    <svg
      className={joinClassNames('qv-illo', className)}
      width={size}
      height={Math.round(size * 0.75)}
      viewBox="0 0 160 120"
      strokeLinecap="round"
      strokeLinejoin="round"
      focusable="false"
      {...(title ? { role: 'img', 'aria-label': title } : { 'aria-hidden': true })}
    >
      {children}
    </svg>
  )
}

/**
 * The cut bubble lies 4 units outside the lilac one on each side, which separates it from the
 * violet bubble behind. Both outlines have to move together.
 */
export const NoMessages = (props: IllustrationProps) => (
  <Frame {...props}>
    <path
      className="qv-il-violet"
      d="M46 14H112Q128 14 128 30V62Q128 78 112 78H76L58 92Q55 94 55 90V78H46Q30 78 30 62V30Q30 14 46 14Z"
    />
    <IlloMark x={79} y={46} r={15} w={5.5} />
    <path
      className="qv-il-cut"
      d="M106 66H134Q148 66 148 79V90Q148 103 134 103H132V112L118 103H106Q92 103 92 90V79Q92 66 106 66Z"
    />
    <path
      className="qv-il-lilac"
      d="M107 70H133Q144 70 144 80V89Q144 99 133 99H129V107L117 99H107Q96 99 96 89V80Q96 70 107 70Z"
    />
    <g className="qv-il-cut">
      <circle cx={110} cy={84.5} r={2.6} />
      <circle cx={120} cy={84.5} r={2.6} />
      <circle cx={130} cy={84.5} r={2.6} />
    </g>
    <Card x={14} y={82} w={54} h={30} />
  </Frame>
)

/**
 * The lens is written out by hand here. Its circles of radius 32 stand at 62 and 98.8, which is 2
 * * 0.575 * 32 apart, and cross at x 80.4, 26.2 above and below y 56. Moving or resizing a circle
 * means working out this path again.
 */
export const NoFriends = (props: IllustrationProps) => (
  <Frame {...props}>
    <circle className="qv-il-violet" cx={62} cy={56} r={32} />
    <path className="qv-il-cyan" d="M80.4 29.8A32 32 0 0 1 80.4 82.2A32 32 0 0 1 80.4 29.8Z" />
    <circle className="qv-il-s-dash" cx={98.8} cy={56} r={32} strokeWidth={DASH} />
    <IlloPlus x={110} y={56} s={8} />
    <circle className="qv-il-blue" cx={112} cy={12} r={5} />
    <circle className="qv-il-lilac" cx={128} cy={17} r={3.5} />
    <Bar x={52} y={102} w={56} tone="qv-il-card" />
  </Frame>
)

/**
 * Four tiles of 44 with gaps of 6. The dashed one is 41 wide and set in by 1.5, because its stroke
 * adds 1.25 on each side: it then covers 84.25 to 127.75 and stays within the 84 to 128 of its
 * place.
 */
export const NoCommunities = (props: IllustrationProps) => (
  <Frame {...props}>
    <rect className="qv-il-violet" x={34} y={12} width={44} height={44} rx={14} />
    <IlloMark x={56} y={34} r={10} w={4} />
    <rect className="qv-il-blue" x={84} y={12} width={44} height={44} rx={14} />
    <rect className="qv-il-lilac" x={34} y={62} width={44} height={44} rx={14} />
    <rect className="qv-il-s-dash" x={85.5} y={63.5} width={41} height={41} rx={13} strokeWidth={DASH} />
    <IlloPlus x={106} y={84} />
    <circle className="qv-il-card" cx={142} cy={34} r={6} />
  </Frame>
)

/**
 * Ring and bar hang on `y` and share the middle of the card, `y + 17`. The bar starts at 55 and
 * the card ends at 120, so `w` has to stay well below 65.
 */
const NotificationCard = ({ y, w }: { y: number; w: number }) => (
  <g>
    <rect className="qv-il-card" x={20} y={y} width={100} height={34} rx={11} />
    <circle className="qv-il-s-lilac" cx={39} cy={y + 17} r={6.5} strokeWidth={4} />
    <Bar x={55} y={y + 14} w={w} />
  </g>
)

export const NoNotifications = (props: IllustrationProps) => (
  <Frame {...props}>
    <NotificationCard y={34} w={38} />
    <NotificationCard y={75} w={52} />
    <rect className="qv-il-cut" x={90} y={6} width={54} height={54} rx={18} />
    <rect className="qv-il-violet" x={94} y={10} width={46} height={46} rx={14} />
    <IlloMark x={117} y={33} r={10.5} w={4} />
  </Frame>
)

/**
 * The handle is painted first: its upper end would otherwise show on top of the rim and the glass.
 */
export const NoSearchResults = (props: IllustrationProps) => (
  <Frame {...props}>
    <Bar x={14} y={34} w={30} tone="qv-il-card" />
    <Bar x={8} y={58} w={26} tone="qv-il-card" />
    <Bar x={116} y={24} w={32} tone="qv-il-card" />
    <path className="qv-il-s-violet" strokeWidth={12} d="M98 76L122 102" />
    <circle className="qv-il-card" cx={76} cy={52} r={32} />
    <circle className="qv-il-s-lilac" cx={76} cy={52} r={32} strokeWidth={8} />
    <path fill="none" style={{ stroke: 'var(--brand-cyan)' }} strokeWidth={5} d="M59 48A18 18 0 0 1 72 35" />
  </Frame>
)

/**
 * The blue header repeats the left, right and upper edges of the violet sheet, 36, 118 and 18, so
 * a change to one needs the other.
 */
export const NoEvents = (props: IllustrationProps) => (
  <Frame {...props}>
    <rect className="qv-il-violet" x={36} y={18} width={82} height={82} rx={16} />
    <path className="qv-il-blue" d="M36 42V34Q36 18 52 18H102Q118 18 118 34V42Z" />
    <rect className="qv-il-lilac" x={53} y={9} width={8} height={19} rx={4} />
    <rect className="qv-il-lilac" x={93} y={9} width={8} height={19} rx={4} />
    <IlloMark x={74} y={69} r={13} w={5} />
    <Card x={94} y={78} w={54} />
  </Frame>
)

export const NoOnlineMembers = (props: IllustrationProps) => (
  <Frame {...props}>
    <IlloPerson x={34} y={42} tone="qv-il-lilac" />
    <IlloPerson x={80} y={42} tone="qv-il-blue" />
    <IlloPerson x={126} y={42} tone="qv-il-violet" />
    <rect className="qv-il-card" x={24} y={78} width={112} height={10} rx={5} />
    <rect className="qv-il-card" x={44} y={96} width={72} height={10} rx={5} />
  </Frame>
)

/**
 * The connector ends at y 92, the middle of the dashed box (74 + 36 / 2), and stops short of its
 * left edge.
 */
export const NoThreads = (props: IllustrationProps) => (
  <Frame {...props}>
    <path className="qv-il-s-lilac" strokeWidth={5} d="M44 66V78Q44 92 58 92H80" />
    <path className="qv-il-violet" d="M32 10H90Q104 10 104 24V50Q104 64 90 64H32Q18 64 18 50V24Q18 10 32 10Z" />
    <IlloMark x={61} y={37} r={12.5} w={4.8} />
    <rect className="qv-il-s-dash" x={88} y={74} width={54} height={36} rx={13} strokeWidth={DASH} />
    <circle className="qv-il-lilac" cx={126} cy={42} r={6} />
  </Frame>
)

export const NoSavedMessages = (props: IllustrationProps) => (
  <Frame {...props}>
    <path
      className="qv-il-violet"
      d="M64 10H110Q122 10 122 22V106Q122 112 117 108L87 86L57 108Q52 112 52 106V22Q52 10 64 10Z"
    />
    <IlloMark x={87} y={46} r={13} w={5} />
    <Card x={14} y={58} w={52} />
    <circle className="qv-il-lilac" cx={138} cy={30} r={6} />
    <circle className="qv-il-blue" cx={142} cy={52} r={4} />
  </Frame>
)

/**
 * The line starts under the discs and is painted before them, so only the part beyond the cut
 * disc's radius of 26 shows.
 */
export const NoPins = (props: IllustrationProps) => (
  <Frame {...props}>
    <rect className="qv-il-card" x={24} y={40} width={98} height={68} rx={16} />
    <Bar x={40} y={72} w={56} />
    <Bar x={40} y={86} w={36} />
    <path className="qv-il-s-lilac" strokeWidth={5} d="M108 42L88 62" />
    <circle className="qv-il-cut" cx={118} cy={32} r={26} />
    <circle className="qv-il-violet" cx={118} cy={32} r={22} />
    <IlloMark x={118} y={32} r={8} w={3.4} />
  </Frame>
)

/**
 * These circles are 46 apart, not the 34.5 that RING_SPREAD gives for a radius of 30, and no lens
 * is drawn, so IlloMark cannot replace them.
 */
export const NotFound = (props: IllustrationProps) => (
  <Frame {...props}>
    <circle className="qv-il-s-violet" cx={58} cy={52} r={30} strokeWidth={11} />
    <circle className="qv-il-s-dash" cx={104} cy={52} r={30} strokeWidth={DASH} />
    <circle className="qv-il-s-lilac" cx={142} cy={18} r={6} strokeWidth={4} />
    <circle className="qv-il-cyan" cx={18} cy={20} r={4.5} />
    <Bar x={52} y={104} w={56} tone="qv-il-card" />
  </Frame>
)

/**
 * All parts are placed from `y`. With a height of 28, the steps of 34 in ServerError leave gaps of
 * 6.
 */
const Slab = ({ y, tone }: { y: number; tone: string }) => (
  <g>
    <rect className={tone} x={28} y={y} width={104} height={28} rx={10} />
    <rect className="qv-il-cut" x={42} y={y + 11} width={36} height={6} rx={3} />
    <circle className="qv-il-cut" cx={104} cy={y + 14} r={3.2} />
    <circle className="qv-il-cut" cx={116} cy={y + 14} r={3.2} />
  </g>
)

/**
 * The cut disc spans y 40 to 80, exactly from the end of the upper slab to the start of the lower
 * one, so it bites into the middle slab alone.
 */
export const ServerError = (props: IllustrationProps) => (
  <Frame {...props}>
    <Slab y={12} tone="qv-il-blue" />
    <Slab y={46} tone="qv-il-violet" />
    <Slab y={80} tone="qv-il-lilac" />
    <circle className="qv-il-cut" cx={130} cy={60} r={20} />
    <circle className="qv-il-danger" cx={130} cy={60} r={16} />
    <path className="qv-il-s-cut" strokeWidth={4} d="M124.5 54.5L135.5 65.5M135.5 54.5L124.5 65.5" />
  </Frame>
)

/**
 * The shackle is painted first, and its ends at y 52 disappear behind the body, which starts at
 * 48.
 */
export const NoPermission = (props: IllustrationProps) => (
  <Frame {...props}>
    <path className="qv-il-s-lilac" strokeWidth={9} d="M60 52V34A20 20 0 0 1 100 34V52" />
    <rect className="qv-il-violet" x={44} y={48} width={72} height={58} rx={17} />
    <circle className="qv-il-cut" cx={80} cy={72} r={7.5} />
    <rect className="qv-il-cut" x={76.5} y={74} width={7} height={17} rx={3.5} />
    <rect className="qv-il-card" x={14} y={84} width={22} height={22} rx={7} />
    <circle className="qv-il-cyan" cx={132} cy={30} r={5} />
  </Frame>
)

/**
 * The slash is drawn twice on the same path: 12 wide to cut through the arcs, then 5 wide, which
 * leaves a gap of 3.5 on either side.
 */
export const Offline = (props: IllustrationProps) => (
  <Frame {...props}>
    <path className="qv-il-s-lilac" strokeWidth={8} strokeDasharray="14 13" d="M28 52A74 74 0 0 1 132 52" />
    <path className="qv-il-s-violet" strokeWidth={10} d="M52 74A40 40 0 0 1 108 74" />
    <circle className="qv-il-violet" cx={80} cy={98} r={9} />
    <path className="qv-il-s-cut" strokeWidth={12} d="M40 20L122 108" />
    <path className="qv-il-s-muted" strokeWidth={5} d="M40 20L122 108" />
  </Frame>
)

/**
 * A new picture needs an entry here to become a kind. The table has no type annotation on purpose
 * of its keys: a `Record<string, …>` would widen them to `string` and IllustrationKind with them.
 */
export const ILLUSTRATIONS = {
  'no-messages': NoMessages,
  'no-friends': NoFriends,
  'no-communities': NoCommunities,
  'no-notifications': NoNotifications,
  'no-search-results': NoSearchResults,
  'no-events': NoEvents,
  'no-online-members': NoOnlineMembers,
  'no-threads': NoThreads,
  'no-saved-messages': NoSavedMessages,
  'no-pins': NoPins,
  'not-found': NotFound,
  'server-error': ServerError,
  'no-permission': NoPermission,
  offline: Offline,
}

export type IllustrationKind = keyof typeof ILLUSTRATIONS

/**
 * In the order of the table. The cast is needed because `Object.keys` is typed as `string[]`.
 */
export const ILLUSTRATION_KINDS = Object.keys(ILLUSTRATIONS) as IllustrationKind[]
