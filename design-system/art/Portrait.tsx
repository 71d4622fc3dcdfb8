/*
 * Builds a head-and-shoulders picture from a small record of colours and feature names, on a
 * 64-unit square. A named persona is looked up in a table, while a persona object is used as it
 * stands. Hair is split into a part behind the head and a part over the face, both chosen by the
 * same style name, and the order in which the shapes are written does all the layering. Missing or
 * unknown features fall back or are left out, so a partial persona still draws.
 */
import { memo, type ReactNode } from 'react'
import { ownValue } from './svg'

/**
 * Just `shirt` and `bg` are required; a persona with nothing else gets the default skin, no hair,
 * no beard and no glasses.
 */
export interface PortraitPersona {
  /** Index into `SKIN_TONES`. */
  skin?: number
  /**
   * Read by both `backHair` and `frontHair`. A name that neither knows draws no hair, and the
   * compiler won't report it because the type is a plain string.
   */
  hair?: string
  /**
   * Set on the groups around the hair, whose shapes carry no fill of their own and inherit it.
   */
  hairC?: string
  beard?: boolean
  /**
   * For a beard that differs from the hair; without it the beard takes `hairC`.
   */
  beardC?: string
  glasses?: boolean
  /** Colour of the beanie. */
  hat?: string
  shirt: string
  bg: string
}

/** From light to dark. */
export const SKIN_TONES = ['#F3D5C0', '#E9BC9A', '#CF9670', '#A06A48', '#6E4632'] as const

/**
 * Stands in both for a missing `skin` and for an index outside `SKIN_TONES`.
 */
const DEFAULT_SKIN = 1
const INK = '#1A1418'

/**
 * `cobalt` has to stay, as it is the default person and the one shown for an unknown id.
 */
export const PORTRAITS: Readonly<Record<string, PortraitPersona>> = {
  cobalt: { skin: 1, hair: 'short', hairC: '#1F1A1C', beard: true, shirt: '#33416A', bg: '#262650' },
  copper: { skin: 0, hair: 'long', hairC: '#9A4A2A', shirt: '#E6DED3', bg: '#3B2542' },
  fjord: { skin: 2, hair: 'curly', hairC: '#2A1E19', shirt: '#3E7263', bg: '#1C3742' },
  beacon: { skin: 1, hair: 'beanie', hairC: '#3B2A22', hat: '#D8653D', shirt: '#262A36', bg: '#34301F' },
  quartz: { skin: 0, hair: 'bun', hairC: '#D3AB68', glasses: true, shirt: '#5B4BB0', bg: '#2A2B47' },
  flint: { skin: 3, hair: 'buzz', hairC: '#17141A', shirt: '#B4472F', bg: '#3B2721' },
  harbor: { skin: 1, hair: 'bob', hairC: '#3B2A22', shirt: '#4C7FA8', bg: '#1E2E46' },
  walnut: { skin: 0, hair: 'side', hairC: '#6B4026', glasses: true, shirt: '#4A4F63', bg: '#2B3038' },
  orchid: { skin: 2, hair: 'long', hairC: '#1C1719', shirt: '#C27896', bg: '#3A2233' },
  pewter: {
    skin: 1,
    hair: 'short',
    hairC: '#9EA2AE',
    beard: true,
    beardC: '#A9ADB8',
    shirt: '#2E4A3B',
    bg: '#1F302A',
  },
  nimbus: { skin: 0, hair: 'bob', hairC: '#8C70FF', shirt: '#23263A', bg: '#2A2344' },
  saffron: { skin: 4, hair: 'curly-short', hairC: '#141113', shirt: '#DDA23A', bg: '#3A3020' },
  reef: { skin: 1, hair: 'pony', hairC: '#4A2F22', shirt: '#2F6E8C', bg: '#1C3040' },
  thistle: { skin: 2, hair: 'side', hairC: '#1F1A1C', beard: true, shirt: '#6C4FB0', bg: '#2B2440' },
  acorn: { skin: 0, hair: 'curly-short', hairC: '#B07A3F', glasses: true, shirt: '#3C3F4C', bg: '#30302A' },
  mustard: { skin: 3, hair: 'curly', hairC: '#1C1517', shirt: '#E8C14A', bg: '#3A2E1E' },
  frost: { skin: 1, hair: 'long', hairC: '#C8B8A6', shirt: '#7A3E5A', bg: '#33233A' },
  tide: { skin: 2, hair: 'buzz', hairC: '#2A201C', shirt: '#2D5F7A', bg: '#1C2E3C' },
}

/** The colour made darker. A CSS filter would need a layer of its own for every picture of a long list. */
const darker = (color: string | undefined, percent: number) => `color-mix(in srgb, ${color} ${percent}%, #000)`

type Curl = readonly [x: number, y: number, r: number]

/**
 * Mirrored pairs around x = 32. The head covers x from 20.8 to 43.2 and is drawn later, so mainly
 * the outer halves of these circles remain visible.
 */
const BACK_CURLS: readonly Curl[] = [
  [20, 22, 6],
  [44, 22, 6],
  [19, 31, 5.5],
  [45, 31, 5.5],
  [20, 39, 4.8],
  [44, 39, 4.8],
]

const TOP_CURLS: readonly Curl[] = [
  [22, 21, 4.6],
  [27, 16.5, 5],
  [33, 15, 5.2],
  [39, 17, 5],
  [42.5, 22, 4.4],
  [24.5, 18.5, 4],
  [36, 19, 4.2],
  [30, 19.5, 4.2],
]

/**
 * The centre serves as the React key, so two curls in one list must not share a centre.
 */
const curls = (list: readonly Curl[]) => list.map(([x, y, r]) => <circle key={`${x} ${y}`} cx={x} cy={y} r={r} />)

/**
 * Shared by the long, bob and pony styles, which differ just in what hangs behind the head.
 */
const PARTED_FRINGE =
  'M20.4 27C19.8 18.6 24.6 14 32 14S44.2 18.6 43.6 27C42.6 23.6 38.6 21.4 32.6 19.8C27.8 20.6 22 23 20.4 27Z'

/**
 * Drawn before the shoulders, neck and face, which then cover its inner part. Styles such as
 * `short`, `side` and `buzz` have nothing to show there and reach the default.
 */
function backHair(style: string | undefined): ReactNode {
  switch (style) {
    case 'long':
      return (
        <path d="M18.5 27C18.5 18.6 23.6 13 32 13S45.5 18.6 45.5 27V44.5Q45.5 48.5 42.4 48.5L38 50.6V35H26V50.6L21.6 48.5Q18.5 48.5 18.5 44.5Z" />
      )
    case 'bob':
      return (
        <path d="M19 27C19 18.8 24 13.5 32 13.5S45 18.8 45 27V36Q45 39.5 42.2 39.5L38.5 41.3V33H25.5V41.3L21.8 39.5Q19 39.5 19 36Z" />
      )
    case 'pony':
      return <path d="M43 24C48 25.6 50.4 32 48.6 38C48 40.2 47.3 42.2 46.5 44C45 40.4 43 36.6 41 33Z" />
    case 'bun':
      // Spans y from 6.6 to 17.8, while the head starts at 15.8, so the bun's lower edge is tucked
      // under the head and the front hair.
      return <circle cx={32} cy={12.2} r={5.6} />
    case 'curly':
      return curls(BACK_CURLS)
    default:
      return null
  }
}

/**
 * Drawn after the face and beard, so it lies over the forehead. A style with a back part needs a
 * case here too, or the persona gets a bare forehead.
 */
function frontHair(style: string | undefined, hat: string | undefined): ReactNode {
  switch (style) {
    case 'short':
      return (
        <path d="M20.6 27.5C19.8 18 24.4 12.5 32 12.5S44.2 18 43.4 27.5C42.6 23.8 40.4 20.9 36.8 19.9L22.8 22.5Z" />
      )
    case 'side':
      return (
        <path d="M20.6 28C19.6 18.2 24 12.5 32 12.5S44.4 17.6 43.4 27C42.2 23 38.6 20.4 32.9 19.8C28.8 22.4 25.4 23.8 22.3 24.4Z" />
      )
    case 'buzz':
      return <path d="M21 26C20.6 18 25 13.2 32 13.2S43.4 18 43 26C41 22.4 37 20.8 32 20.8S23 22.4 21 26Z" />
    case 'long':
    case 'bob':
    case 'pony':
      return <path d={PARTED_FRINGE} />
    case 'bun':
      return (
        <path d="M20.6 27C20 18.4 24.8 13.8 32 13.8S44 18.4 43.4 27C41.4 23.4 37.2 21.6 32 21.6S22.6 23.4 20.6 27Z" />
      )
    case 'curly':
    // `curly` and `curly-short` look the same from the front; the back curls make the difference.
    case 'curly-short':
      return curls(TOP_CURLS)
    // The cap sets its own fill, which overrides the hair colour inherited from the surrounding
    // group, so a persona with this style needs a `hat`. The brim is the same colour mixed down to
    // 86%.
    case 'beanie':
      return (
        <g fill={hat}>
          <path d="M19.5 25.5C19.2 16.8 24.4 11.9 32 11.9S44.8 16.8 44.5 25.5Z" />
          <rect x={18.6} y={21.8} width={26.8} height={5.6} rx={2.8} fill={darker(hat, 86)} />
        </g>
      )
    default:
      return null
  }
}

export const isPortraitId = (value: string | null | undefined): value is string =>
  ownValue(PORTRAITS, value) !== undefined

/**
 * `memo` compares props by reference, so a persona object built anew during each render of the
 * parent makes the portrait draw again; a constant object or an id avoids that.
 */
export interface PortraitProps {
  /** A persona's id, or a persona of one's own. */
  person?: string | PortraitPersona
  size?: number
  /** Leaves out the glow behind the head. */
  plain?: boolean
}

/** An illustrated persona; decorative, its caller names the person. */
export const Portrait = memo(function Portrait({ person = 'cobalt', size = 40, plain }: PortraitProps) {
  // An id without an entry becomes `cobalt`. An object skips the lookup, so its values are not
  // checked here.
  const persona = typeof person === 'string' ? (ownValue(PORTRAITS, person) ?? PORTRAITS.cobalt!) : person
  // `??` matters because 0 is the lightest tone and a valid choice; `||` would turn it into 1. An
  // index such as 9 finds nothing in the list and ends at tone 1.
  const skin = SKIN_TONES[persona.skin ?? DEFAULT_SKIN] ?? SKIN_TONES[DEFAULT_SKIN]
  // Later shapes cover earlier ones: back hair, shirt, neck, ears, head, beard, front hair, then
  // eyes, mouth and glasses. Moving the back hair below the head would hide the face. Over a beard
  // the mouth switches to a light stroke, since the dark ink would be lost there.
  return (
    <svg className="qv-portrait" width={size} height={size} viewBox="0 0 64 64" aria-hidden="true">
      <rect width={64} height={64} fill={persona.bg} />
      {!plain && <circle cx={50} cy={12} r={18} fill="#FFFFFF" opacity={0.05} />}
      <g fill={persona.hairC}>{backHair(persona.hair)}</g>
      <path d="M10.5 64C10.5 52.4 18.6 45.8 32 45.8S53.5 52.4 53.5 64Z" fill={persona.shirt} />
      <path
        d="M27 46.2C28.2 49 29.9 50.4 32 50.4S35.8 49 37 46.2"
        fill="none"
        stroke="#000000"
        strokeWidth={1.6}
        strokeLinecap="round"
        opacity={0.18}
      />
      <rect x={27.2} y={36} width={9.6} height={11} rx={4.2} fill={darker(skin, 90)} />
      <circle cx={20.8} cy={29.6} r={2.5} fill={skin} />
      <circle cx={43.2} cy={29.6} r={2.5} fill={skin} />
      <ellipse cx={32} cy={28.4} rx={11.2} ry={12.6} fill={skin} />
      {persona.beard && (
        <path
          d="M21.2 29.5C21.2 36.8 25.6 40.9 32 40.9S42.8 36.8 42.8 29.5C41.8 32.6 40.2 34.2 37.8 34.5C35.8 34.5 34 32.7 32 32.7S28.2 34.5 26.2 34.5C23.8 34.2 22.2 32.6 21.2 29.5Z"
          fill={persona.beardC ?? persona.hairC}
        />
      )}
      <g fill={persona.hairC}>{frontHair(persona.hair, persona.hat)}</g>
      <circle cx={27.9} cy={29.4} r={1.25} fill={INK} />
      <circle cx={36.1} cy={29.4} r={1.25} fill={INK} />
      <path
        d="M29.2 34.6Q32 36.6 34.8 34.6"
        fill="none"
        stroke={persona.beard ? '#F4E8E0' : INK}
        strokeWidth={1.2}
        strokeLinecap="round"
        opacity={persona.beard ? 0.55 : 0.7}
      />
      {persona.glasses && (
        <g fill="none" stroke={INK} strokeWidth={1.15} opacity={0.85}>
          <rect x={23.4} y={26.2} width={8} height={6.2} rx={2.6} />
          <rect x={32.6} y={26.2} width={8} height={6.2} rx={2.6} />
          <path d="M31.4 28.6H32.6" />
        </g>
      )}
    </svg>
  )
})
