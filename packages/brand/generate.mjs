// Draws every picture of the brand from the shapes below. Run it after changing them: node packages/brand/generate.mjs
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { Resvg } from '@resvg/resvg-js'

const HERE = import.meta.dirname
const PUBLIC = join(HERE, '../../apps/web/public')
const DESKTOP = join(HERE, '../../apps/desktop')

const WHITE = '#FFFFFF'
const INDIGO = '#0D0B33'
const UNREAD = '#FF556F'

// Two interlocked rings around the origin: the left one passes over at the top and under at the bottom.
const R = 134
const SPREAD = 0.575 * R

const RINGS_DEFS = `
  <linearGradient id="left" gradientUnits="userSpaceOnUse" x1="-210" y1="-134" x2="60" y2="134">
    <stop offset="0" stop-color="#9A75FF"/><stop offset="0.45" stop-color="#7B5CFF"/><stop offset="1" stop-color="#3A7BFF"/>
  </linearGradient>
  <linearGradient id="right" gradientUnits="userSpaceOnUse" x1="-60" y1="-134" x2="210" y2="134">
    <stop offset="0" stop-color="#5A6BFF"/><stop offset="0.5" stop-color="#3A7BFF"/><stop offset="1" stop-color="#00E5FF"/>
  </linearGradient>`

/** `left` and `right` are the paints of the rings; `width` is their stroke and `gap` the cut where one passes under. */
function rings(left, right, { width = 62, gap = 13 } = {}) {
  const ring = (x) => `<circle cx="${x}" cy="0" r="${R}" fill="none"`
  const cut = (id, over, half) => `
    <mask id="${id}" maskUnits="userSpaceOnUse" x="-300" y="-300" width="600" height="600">
      <rect x="-300" y="-300" width="600" height="600" fill="#fff"/>
      <g clip-path="url(#${half})">${ring(over)} stroke="#000" stroke-width="${width + 2 * gap}"/></g>
    </mask>`
  return `
    <clipPath id="upper"><rect x="-300" y="-300" width="600" height="300"/></clipPath>
    <clipPath id="lower"><rect x="-300" y="0" width="600" height="300"/></clipPath>
    ${cut('under-left', -SPREAD, 'upper')}${cut('under-right', SPREAD, 'lower')}
    <g mask="url(#under-left)">${ring(SPREAD)} stroke="${right}" stroke-width="${width}"/></g>
    <g mask="url(#under-right)">${ring(-SPREAD)} stroke="${left}" stroke-width="${width}"/></g>`
}

const colourRings = (options) => rings('url(#left)', 'url(#right)', options)

const svg = (width, height, body) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><defs>${RINGS_DEFS}</defs>${body}</svg>`

const symbol = (mark) => svg(512, 512, `<g transform="translate(256 256) scale(1.04)">${mark}</g>`)

// Letters are thick lines cut flat at the top and at the foot.
const TOP = 92
const FOOT = 291
const LETTERS = [
  'M654 60V323M654 216L792 60M706 160L826 323', // K
  'M882 60V323M882 116H1000M882 191.5H988M882 267H1000', // E
  'M1062 60V323M1062 267H1168', // L
  'M1160 60L1246 275L1332 60', // V
  'M1316 323L1402 108L1488 323M1350 240H1454', // A
]

function logo(mark, ink) {
  return svg(
    1503,
    383,
    `<g transform="translate(274 191.5) scale(1.13)">${mark}</g>
    <clipPath id="line"><rect x="0" y="${TOP}" width="1503" height="${FOOT - TOP}"/></clipPath>
    <g clip-path="url(#line)" transform="translate(-18 0)" fill="none" stroke="${ink}" stroke-width="48" stroke-miterlimit="10">
      ${LETTERS.map((d) => `<path d="${d}"/>`).join('')}
    </g>`,
  )
}

/** The symbol with a spot cut out for a dot that says that something is unread. */
const unread = (mark) =>
  svg(
    512,
    512,
    `<mask id="free"><rect width="512" height="512" fill="#fff"/><circle cx="396" cy="396" r="140" fill="#000"/></mask>
    <g mask="url(#free)"><g transform="translate(256 256) scale(1.04)">${mark}</g></g>
    <circle cx="396" cy="396" r="108" fill="${UNREAD}"/>`,
  )

/** The operating system's icon: the mark on the night ground. `inset` keeps it inside a mask's safe circle. */
function appIcon(radius, scale) {
  return svg(
    512,
    512,
    `<linearGradient id="night" x1="0" y1="0" x2="1" y2="1">
      <stop offset="0" stop-color="#17135A"/><stop offset="0.55" stop-color="#151344"/><stop offset="1" stop-color="#081B4A"/>
    </linearGradient>
    <rect width="512" height="512" rx="${radius}" fill="url(#night)"/>
    <g transform="translate(256 256) scale(${scale})">${colourRings()}</g>`,
  )
}

const png = (source, width) =>
  new Resvg(source, { fitTo: { mode: 'width', value: width }, font: { loadSystemFonts: false } }).render().asPng()

function write(path, bytes) {
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, bytes)
}

/** An icon file that holds PNG pictures. */
function ico(pictures) {
  const head = Buffer.alloc(6 + 16 * pictures.length)
  head.writeUInt16LE(1, 2)
  head.writeUInt16LE(pictures.length, 4)
  let offset = head.length
  pictures.forEach(({ size, bytes }, i) => {
    const at = 6 + 16 * i
    head.writeUInt8(size % 256, at)
    head.writeUInt8(size % 256, at + 1)
    head.writeUInt16LE(1, at + 4)
    head.writeUInt16LE(32, at + 6)
    head.writeUInt32LE(bytes.length, at + 8)
    head.writeUInt32LE(offset, at + 12)
    offset += bytes.length
  })
  return Buffer.concat([head, ...pictures.map(({ bytes }) => bytes)])
}

const LOGOS = {
  'kelva-logo-primary-dark-bg': logo(colourRings(), WHITE),
  'kelva-logo-primary-light-bg': logo(colourRings(), INDIGO),
  'kelva-logo-monochrome-white': logo(rings(WHITE, WHITE), WHITE),
  'kelva-logo-monochrome-dark': logo(rings(INDIGO, INDIGO), INDIGO),
}
for (const [stem, source] of Object.entries(LOGOS)) {
  write(join(HERE, `assets/brand-source/logo/${stem}.png`), png(source, 1503))
  for (const width of [256, 512, 1024, 2048]) {
    write(join(HERE, `assets/brand-source/logo/${stem}-${width}w.png`), png(source, width))
  }
}

const SYMBOLS = {
  'kelva-symbol-primary': symbol(colourRings()),
  'kelva-symbol-white': symbol(rings(WHITE, WHITE)),
  'kelva-symbol-dark': symbol(rings(INDIGO, INDIGO)),
}
for (const [stem, source] of Object.entries(SYMBOLS)) {
  for (const size of [16, 32, 64, 128, 256, 512, 1024])
    write(join(HERE, `assets/brand-source/symbol/${stem}-${size}.png`), png(source, size))
}

const rounded = appIcon(116, 0.78)
const square = appIcon(0, 0.72)
const maskable = appIcon(0, 0.6)

for (const size of [16, 24, 32, 48, 64, 128, 256, 512, 1024]) {
  write(join(HERE, `assets/desktop/linux/kelva-${size}.png`), png(rounded, size))
}
for (const size of [16, 20, 24, 32, 48]) {
  write(join(HERE, `assets/desktop/tray/kelva-tray-dark-${size}.png`), png(SYMBOLS['kelva-symbol-dark'], size))
  write(join(HERE, `assets/desktop/tray/kelva-tray-light-${size}.png`), png(SYMBOLS['kelva-symbol-white'], size))
}

const WEB_ICONS = { 'favicon-64x64': 64, 'favicon-128x128': 128, 'icon-192': 192, 'icon-512': 512 }
for (const [name, size] of Object.entries(WEB_ICONS)) write(join(HERE, `assets/web/${name}.png`), png(rounded, size))

write(join(PUBLIC, 'favicon.ico'), ico([16, 32, 48].map((size) => ({ size, bytes: png(rounded, size) }))))
write(join(PUBLIC, 'favicon.svg'), rounded)
write(join(PUBLIC, 'favicon-32x32.png'), png(rounded, 32))
// The picture of system notifications.
write(join(PUBLIC, 'favicon-128x128.png'), png(rounded, 128))
for (const size of [192, 512]) {
  write(join(PUBLIC, `icons/icon-${size}.png`), png(rounded, size))
  write(join(PUBLIC, `icons/maskable-${size}.png`), png(maskable, size))
}
write(join(PUBLIC, 'icons/apple-touch-icon.png'), png(square, 180))
write(join(PUBLIC, 'icons/kelva-symbol-128.png'), png(symbol(colourRings()), 128))
// The system draws a notification's badge from its opacity alone.
write(join(PUBLIC, 'icons/badge-128.png'), png(symbol(rings(WHITE, WHITE)), 128))

const icons = join(DESKTOP, 'resources/generated')
const icoOf = (source, sizes) => ico(sizes.map((size) => ({ size, bytes: png(source, size) })))
write(join(icons, 'icon.ico'), icoOf(rounded, [16, 24, 32, 48, 64, 128, 256]))
for (const size of [256, 512, 1024]) write(join(icons, `icon-${size}.png`), png(rounded, size))
write(join(DESKTOP, 'src/pages/kelva-symbol.png'), png(symbol(colourRings()), 144))

// The Store's tiles; the package names the colour behind them.
const tile = (width) =>
  svg(width, 150, `<g transform="translate(${width / 2} 75) scale(${width > 150 ? 0.24 : 0.2})">${colourRings()}</g>`)
write(join(icons, 'appx/StoreLogo.png'), png(rounded, 50))
write(join(icons, 'appx/Square44x44Logo.png'), png(symbol(colourRings()), 44))
write(join(icons, 'appx/Square150x150Logo.png'), png(tile(150), 150))
write(join(icons, 'appx/Wide310x150Logo.png'), png(tile(310), 310))

// macOS colours this one by itself.
for (const [name, size] of Object.entries({ trayTemplate: 18, 'trayTemplate@2x': 36 })) {
  write(join(icons, `tray/${name}.png`), png(symbol(rings('#000', '#000')), size))
}
for (const [name, ink] of Object.entries({ ink: INDIGO, white: WHITE })) {
  const mark = rings(ink, ink)
  for (const [ending, source] of Object.entries({ '': symbol(mark), '-unread': unread(mark) })) {
    write(join(icons, `tray/tray-${name}${ending}.png`), png(source, 32))
    write(join(icons, `tray/tray-${name}${ending}.ico`), icoOf(source, [16, 20, 24, 32, 48]))
  }
}
