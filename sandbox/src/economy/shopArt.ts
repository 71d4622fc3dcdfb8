/** Pictures of the sample shop, drawn from a name: each game has a landscape of its own, and packs show its treasure. */

/** Sky above, sky below, land, light. */
const PALETTES: Record<string, readonly [string, string, string, string]> = {
  islands: ['#1b2a6b', '#6fc3e8', '#14324f', '#ffe9a8'],
  wings: ['#2a1533', '#e8734a', '#2b1a2f', '#ffd08a'],
  lantern: ['#0d1b2a', '#3c6e8f', '#0b2233', '#ffcf70'],
  league: ['#0f4c3a', '#a8d672', '#123b2c', '#fff3b8'],
  caravan: ['#150f3a', '#8a4fd0', '#1d1346', '#9fe6ff'],
  ember: ['#2b0f14', '#c9403a', '#2a1218', '#ffc46b'],
  wardrobe: ['#241a5e', '#c46be0', '#231646', '#ffe0f2'],
  quests: ['#0b3350', '#3fb6a8', '#0c2c3d', '#fdf0b0'],
}

const SIZES = {
  poster: [600, 800],
  banner: [1600, 500],
  slide: [1600, 640],
  pack: [480, 360],
  logo: [160, 160],
} as const
export type ArtShape = keyof typeof SIZES
/** Pixels, for screens that choose the smallest picture that does. */
export const ART_WIDTHS = [480, 960, 1600] as const

export const isArt = (name: string, shape: string): shape is ArtShape =>
  Object.hasOwn(PALETTES, name) && Object.hasOwn(SIZES, shape)

/** Numbers from 0 to 1 that are the same for the same name. */
function dice(name: string): () => number {
  let state = [...name].reduce((hash, letter) => Math.imul(hash ^ letter.charCodeAt(0), 16777619), 2166136261)
  return () => {
    state = Math.imul(state ^ (state >>> 15), 2246822519) + 1
    return ((state >>> 8) & 0xffff) / 0xffff
  }
}

function ridge(roll: () => number, width: number, height: number, top: number, roughness: number): string {
  const steps = Math.max(5, Math.round(width / 130))
  const points = Array.from({ length: steps + 1 }, (_, index) => {
    const lift = roughness * height * (index % 2 ? 0.3 + roll() * 0.7 : roll() * 0.35)
    return `${Math.round((index * width) / steps)} ${Math.round(top * height - lift)}`
  })
  return `M0 ${height}L${points.join('L')}L${width} ${height}Z`
}

const gem = (x: number, y: number, size: number, light: string, shade: string) => {
  const at = (dx: number, dy: number) => `${Math.round(x + dx * size)} ${Math.round(y + dy * size)}`
  const outline = `M${at(-0.5, -0.25)}L${at(-0.25, -0.6)}L${at(0.25, -0.6)}L${at(0.5, -0.25)}L${at(0, 0.6)}Z`
  const facet = `M${at(-0.5, -0.25)}L${at(0.5, -0.25)}L${at(0, 0.6)}Z`
  return `<path d="${outline}" fill="${light}"/><path d="${facet}" fill="${shade}" opacity=".45"/>`
}

export function drawArt(name: string, shape: ArtShape): string {
  const [above, below, land, light] = PALETTES[name] ?? PALETTES.islands!
  const [width, height] = SIZES[shape]
  const roll = dice(name)
  const sun = { x: width * (0.55 + roll() * 0.25), y: height * (0.25 + roll() * 0.15) }
  const size = Math.min(width, height)
  const stars = Array.from({ length: 26 }, () => {
    const [x, y, radius] = [roll() * width, roll() * height * 0.5, 0.6 + roll() * 1.8]
    return `<circle cx="${Math.round(x)}" cy="${Math.round(y)}" r="${radius.toFixed(1)}" opacity="${(0.3 + roll() * 0.6).toFixed(2)}"/>`
  })
  const treasure = [
    [0.36, 0.66, 0.26],
    [0.66, 0.68, 0.22],
    [0.5, 0.52, 0.4],
  ].map(([x, y, part]) => gem(x! * width, y! * height, part! * size, light, above))
  const landscape = [
    `<path d="${ridge(roll, width, height, 0.78, 0.4)}" fill="${land}" opacity=".45"/>`,
    `<path d="${ridge(roll, width, height, 0.92, 0.32)}" fill="${land}" opacity=".75"/>`,
    `<path d="${ridge(roll, width, height, 1, 0.2)}" fill="${land}"/>`,
  ]
  const isTreasure = shape === 'pack' || shape === 'logo'
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">`,
    `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="${above}"/><stop offset="1" stop-color="${below}"/></linearGradient>`,
    `<radialGradient id="glow"><stop stop-color="${light}" stop-opacity=".9"/><stop offset=".25" stop-color="${light}" stop-opacity=".35"/><stop offset="1" stop-color="${light}" stop-opacity="0"/></radialGradient></defs>`,
    `<rect width="${width}" height="${height}" fill="url(#sky)"/><g fill="#fff">${stars.join('')}</g>`,
    `<circle cx="${Math.round(sun.x)}" cy="${Math.round(sun.y)}" r="${Math.round(size * 0.5)}" fill="url(#glow)"/>`,
    ...(isTreasure ? treasure : landscape),
    '</svg>',
  ].join('')
}
