/** Pictures of the sample shop, drawn from a name: each game has a landscape and a figure of its own, and packs show its treasure. */

interface Theme {
  /**
   * The colour at the top of the sky; the gradient runs straight down from here to the next one.
   */
  above: string
  below: string
  /**
   * Used for both rows of hills. The far row is drawn at less than half opacity, so one colour
   * gives two depths.
   */
  land: string
  /**
   * Colours the glow behind the figure and also fills the treasure of a pack.
   */
  light: string
  /** The figure in the landscape, in a field of 100 by 100. */
  figure: string
  /** One piece of what is sold, between −1 and 1. */
  treasure: string
}

/**
 * The first shape of each treasure has no fill of its own and takes the one of the group around
 * it. The shades on top are black or white and partly transparent, so they suit any colour.
 */
const GEM =
  '<path d="M-1-.4-.5-1H.5L1-.4 0 1Z"/><path d="M-1-.4H1L0 1Z" fill="#000" opacity=".22"/><path d="M-.4-.4H.4L0 1Z" fill="#fff" opacity=".3"/>'
const COIN =
  '<circle r="1"/><circle r=".74" fill="none" stroke="#000" stroke-opacity=".2" stroke-width=".12"/><path d="M0-.5.15-.15.5-.1.24.13.31.48 0 .3-.31.48-.24.13-.5-.1-.15-.15Z" fill="#fff" opacity=".75"/>'
const STAR = '<path d="M0-1 .26-.26 1 0 .26.26 0 1-.26.26-1 0-.26-.26Z"/><circle r=".2" fill="#fff" opacity=".8"/>'
const FLAME =
  '<path d="M0-1C.5-.5.8 0 .7.45A.72.72 0 0 1-.7.45C-.75.1-.4-.1-.3-.5-.1-.3 0-.3 0-1Z"/><path d="M0 0C.3.3.35.45.3.65A.33.33 0 0 1-.3.65C-.3.4-.1.3 0 0Z" fill="#fff" opacity=".7"/>'

/**
 * The point given is the middle of the grass edge, not a corner. At size 1 an island is 40 wide,
 * so the large one at 50 with size 1.25 reaches from 25 to 75 in the field of 100.
 */
const island = (x: number, y: number, size: number) =>
  `<g transform="translate(${x} ${y}) scale(${size})"><path d="M-20 0Q-12-7 0-7T20 0L9 10 2 22-4 13-13 9Z" fill="#3b3560"/><path d="M-20 0Q-12-8 0-8T20 0Q0 5-20 0Z" fill="#7fcf8a"/><path d="M-6-7V-15M-6-19L-12-9H0Z" fill="#2f8f6b" stroke="#5a4632" stroke-width="1.5"/><path d="M6-7V-12H12V-6" fill="#ffe9c9"/><path d="M4-12 9-17 14-12Z" fill="#e0616b"/></g>`

/**
 * The keys are the art names used by games and slides; the last two themes serve slides alone. The
 * islands have to stay, because drawArt falls back to them.
 */
const THEMES: Record<string, Theme> = {
  islands: {
    above: '#1b2a6b',
    below: '#6fc3e8',
    land: '#14324f',
    light: '#ffe9a8',
    figure: island(50, 46, 1.25) + island(18, 68, 0.6) + island(84, 24, 0.45),
    treasure: GEM,
  },
  wings: {
    above: '#2a1533',
    below: '#e8734a',
    land: '#2b1a2f',
    light: '#ffd08a',
    figure:
      '<g transform="rotate(-14 50 45)"><path d="M8 48 44 40 50 12 56 40 92 48 56 52 53 70 62 77H38L47 70 44 52Z" fill="#f6efe4"/><path d="M50 12 56 40 92 48 56 52 53 70 62 77H50Z" fill="#c9b9b4"/><circle cx="50" cy="34" r="3.4" fill="#3a4f7a"/></g><path d="M4 86Q30 74 52 78M14 96Q38 84 60 88" fill="none" stroke="#fff" stroke-opacity=".4" stroke-width="1.4"/>',
    treasure: COIN,
  },
  lantern: {
    above: '#0d1b2a',
    below: '#3c6e8f',
    land: '#0b2233',
    light: '#ffcf70',
    figure:
      '<path d="M50 25-400-101V151ZM50 25 500-101V151Z" fill="#ffe9b0" opacity=".22"/><path d="M43 34H57L62 100H38Z" fill="#f2ebe0"/><path d="M42 48H58L59 60H41ZM40 74H60L61 86H39Z" fill="#d9534f"/><rect x="41" y="18" width="18" height="14" rx="2" fill="#ffdf8e"/><path d="M39 32H61V35H39ZM40 18 50 8 60 18Z" fill="#26364a"/>',
    treasure: STAR,
  },
  league: {
    above: '#0f4c7a',
    below: '#8fd6c4',
    land: '#b98a4a',
    light: '#fff3b8',
    figure:
      '<path d="M14 96V44H86V96" fill="none" stroke="#fff" stroke-width="3"/><path d="M26 44V96M38 44V96M50 44V96M62 44V96M74 44V96M14 57H86M14 70H86M14 83H86" stroke="#fff" stroke-opacity=".35"/><circle cx="56" cy="66" r="13" fill="#fff"/><path d="M56 58 63 63 60 71H52L49 63Z" fill="#26364a"/><path d="M56 58V53M63 63 69 61M60 71 64 76M52 71 48 76M49 63 43 61" stroke="#26364a" stroke-width="1.6"/>',
    treasure: COIN,
  },
  caravan: {
    above: '#150f3a',
    below: '#8a4fd0',
    land: '#1d1346',
    light: '#9fe6ff',
    figure:
      '<circle cx="50" cy="44" r="22" fill="#f0a86b"/><path d="M30 36Q50 44 71 37M28 46Q50 55 72 46" stroke="#c96f5c" stroke-width="4" fill="none"/><path d="M29 52C2 66 12 70 50 56S98 24 70 34" fill="none" stroke="#d9f2ff" stroke-width="2.6"/><path d="M12 84 26 80 12 76 15 80ZM34 92 46 88.500 34 85 37 88.500ZM2 94 12 91 2 88 4 91Z" fill="#fff"/>',
    treasure: STAR,
  },
  ember: {
    above: '#2b0f14',
    below: '#c9403a',
    land: '#2a1218',
    light: '#ffc46b',
    figure:
      '<path d="M50 14C66 32 78 46 74 66A24 24 0 0 1 26 66C24 52 36 46 38 30 46 38 50 34 50 14Z" fill="#ff8a3c"/><path d="M50 44C60 56 64 62 61 74A11 11 0 0 1 39 74C39 64 48 60 50 44Z" fill="#ffe08a"/><path d="M22 94 78 82M22 82 78 94" stroke="#6b3f2a" stroke-width="7" stroke-linecap="round"/>',
    treasure: FLAME,
  },
  wardrobe: {
    above: '#241a5e',
    below: '#c46be0',
    land: '#231646',
    light: '#ffe0f2',
    figure:
      '<circle cx="50" cy="50" r="31" fill="none" stroke="#7ff0d0" stroke-width="5"/><path d="M50 19A31 31 0 0 1 81 50" fill="none" stroke="#ff9fe0" stroke-width="5"/><path d="M81 50A31 31 0 0 1 50 81" fill="none" stroke="#8fb4ff" stroke-width="5"/><circle cx="50" cy="50" r="25" fill="#3a2a7a"/><circle cx="50" cy="43" r="9" fill="#ffe0f2"/><path d="M33 67A17 15 0 0 1 67 67 25 25 0 0 1 33 67Z" fill="#ffe0f2"/>',
    treasure: GEM,
  },
  quests: {
    above: '#0b3350',
    below: '#3fb6a8',
    land: '#0c2c3d',
    light: '#fdf0b0',
    figure:
      '<path d="M4 100 50 40 96 100Z" fill="#123f52"/><path d="M50 40 38 56 46 53 51 60 57 53 62 56Z" fill="#fff"/><path d="M50 42V8" stroke="#fff" stroke-width="2.4"/><path d="M51 9 78 16 51 25Z" fill="#ff7a6b"/>',
    treasure: STAR,
  },
}

/**
 * Width and height, used both for the drawing field and as the natural size of the picture. The
 * keys are the allowed shapes, so a new entry widens ArtShape and passes isArt by itself.
 */
const SIZES = {
  poster: [600, 800],
  banner: [1600, 500],
  slide: [1600, 640],
  pack: [480, 360],
  logo: [160, 160],
} as const
export type ArtShape = keyof typeof SIZES
/** Widths in pixels; browsers choose the smallest picture that is large enough. */
export const ART_WIDTHS = [480, 960, 1600] as const

/**
 * Both words are checked against own keys, so inherited names such as “constructor” do not pass.
 * The type narrows the shape only, which is enough because drawArt takes any string as a name.
 */
export const isArt = (name: string, shape: string): shape is ArtShape =>
  Object.hasOwn(THEMES, name) && Object.hasOwn(SIZES, shape)

/** Numbers from 0 to 1 that are the same for the same name. */
function dice(name: string): () => number {
  // Folds the letters into one 32-bit number. Math.imul is needed because an ordinary product of
  // this size would lose its lowest bits.
  let state = [...name].reduce((hash, letter) => Math.imul(hash ^ letter.charCodeAt(0), 16_777_619), 2_166_136_261)
  return () => {
    // The added 1 keeps a state of 0 from staying 0 for good. The sum may leave the 32-bit range
    // for a moment, but the bit operations of the next call bring it back.
    state = Math.imul(state ^ (state >>> 15), 2_246_822_519) + 1
    // Takes 16 bits from the middle and divides by the largest value they can have, so 1 itself
    // can come out. That is fine for scaling, but an index made from it could run past the end of
    // a list.
    return ((state >>> 8) & 0xffff) / 0xffff
  }
}

/** Hills from one edge to the other. */
function hills(roll: () => number, width: number, height: number, top: number, lift: number): string {
  // About one step for every 260 pixels, but no fewer than three: a width of 1600 gives 6 and a
  // poster of 600 gives 3.
  const steps = Math.max(3, Math.round(width / 260))
  // One point more than there are steps, so the first lies on the left edge and the last on the
  // right.
  const points = Array.from({ length: steps + 1 }, (_, index) => {
    // Odd points are peaks and rise by half to all of the lift; even ones are valleys and rise by
    // 0.3 of it at most. For the far hills of a poster that puts peaks between 496 and 592 and
    // valleys between 630 and 688, counted from the top.
    const y = height * (top - lift * (index % 2 ? 0.5 + roll() * 0.5 : roll() * 0.3))
    return [(index * width) / steps, y] as const
  })
  const curves = points.slice(1).map(([x, y], index) => {
    // The list was cut by its first point, so the same index in the full list is the point before.
    const [fromX, fromY] = points[index]!
    // Both control points lie halfway across, each at the height of its own end. Every curve
    // therefore leaves and arrives level, and neighbours join without a kink.
    const middle = Math.round((fromX + x) / 2)
    return `C${middle} ${Math.round(fromY)} ${middle} ${Math.round(y)} ${Math.round(x)} ${Math.round(y)}`
  })
  // Begins and ends on the lower edge, so the closed shape is filled down to the bottom of the
  // picture.
  return `M0 ${height}V${Math.round(points[0]![1])}${curves.join('')}V${height}Z`
}

/**
 * Every star takes four rolls. Another count would therefore also change the hills that are rolled
 * after it.
 */
function stars(roll: () => number, width: number, height: number, count: number): string {
  const all = Array.from({ length: count }, () => {
    // The factor 0.6 keeps stars in the upper part of the sky.
    const [x, y, radius] = [roll() * width, roll() * height * 0.6, 0.6 + roll() * 1.8]
    return `<circle cx="${Math.round(x)}" cy="${Math.round(y)}" r="${radius.toFixed(1)}" opacity="${(0.3 + roll() * 0.6).toFixed(2)}"/>`
  })
  return `<g fill="#fff">${all.join('')}</g>`
}

/**
 * The move stands before the scaling, so x and y are in pixels of the picture and are not scaled
 * themselves. The extra attributes are appended as they are and must begin with a space.
 */
const placed = (content: string, x: number, y: number, scale: number, more = '') =>
  `<g transform="translate(${Math.round(x)} ${Math.round(y)}) scale(${scale.toFixed(3)})"${more}>${content}</g>`

/**
 * Builds the whole SVG as one string. Nothing in it depends on time or chance, so the same name
 * and shape give the same picture. An unknown name gets the look of the islands.
 */
export function drawArt(name: string, shape: ArtShape): string {
  const { above, below, land, light, figure, treasure } = THEMES[name] ?? THEMES.islands!
  const [width, height] = SIZES[shape]
  // Figures and treasure are measured by the shorter side, so they keep their proportions in every
  // shape.
  const size = Math.min(width, height)
  const roll = dice(name)
  const isWide = shape === 'banner' || shape === 'slide'
  const glow = (x: number, y: number, radius: number) =>
    `<circle cx="${Math.round(x)}" cy="${Math.round(y)}" r="${Math.round(radius)}" fill="url(#glow)"/>`

  const landscape = () => {
    // On wide pictures the left side is covered by text.
    const side = size * (isWide ? 0.78 : 0.86)
    // On a banner the side is 390, which puts the figure between 989 and 1379 of 1600. On a poster
    // it is 516 wide and centred, with 42 free on either side.
    const [x, y] = [isWide ? width * 0.74 - side / 2 : (width - side) / 2, isWide ? height * 0.1 : height * 0.2]
    // Later parts cover earlier ones, so the figure stands in front of the far hills and behind
    // the near ones. The order also fixes which rolls go to the stars and which to each row of
    // hills.
    return [
      stars(roll, width, height, isWide ? 60 : 30),
      glow(x + side * 0.55, y + side * 0.4, side * 0.85),
      `<path d="${hills(roll, width, height, 0.86, 0.24)}" fill="${land}" opacity=".4"/>`,
      placed(figure, x, y, side / 100),
      `<path d="${hills(roll, width, height, 1, 0.2)}" fill="${land}" opacity=".92"/>`,
    ]
  }
  // Takes no rolls, so all packs of a theme share one picture. The largest piece comes last and
  // lies over the other two: its scale is 0.24 × 360, or 86.4 pixels from the middle to the edge.
  const pile = () => {
    const pieces = [
      [0.32, 0.62, 0.15],
      [0.68, 0.64, 0.13],
      [0.5, 0.47, 0.24],
    ] as const
    const drawn = pieces.map(([x, y, part]) => placed(treasure, x * width, y * height, part * size, ` fill="${light}"`))
    return [glow(width / 2, height / 2, size * 0.6), ...drawn]
  }
  // A logo is the bare figure on the sky: 128 pixels wide after scaling, with 16 left at either
  // side of the 160. Only the landscape uses the dice.
  const content = shape === 'logo' ? [placed(figure, 16, 14, 1.28)] : shape === 'pack' ? pile() : landscape()
  // The gradients are defined here under the ids that the sky and each glow refer to.
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">`,
    `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="${above}"/><stop offset="1" stop-color="${below}"/></linearGradient>`,
    `<radialGradient id="glow"><stop stop-color="${light}" stop-opacity=".6"/><stop offset=".4" stop-color="${light}" stop-opacity=".2"/><stop offset="1" stop-color="${light}" stop-opacity="0"/></radialGradient></defs>`,
    `<rect width="${width}" height="${height}" fill="url(#sky)"/>`,
    ...content,
    '</svg>',
  ].join('')
}
