/** The brand's pictures as the web application ships them: each set maps a size in px to the address of its file. */

export type ImageSet = readonly (readonly [size: number, address: string])[]

// Addresses, since the pictures must not be inlined into scripts: most pages need none of them.
// Every matching file is shipped.
const FILES = import.meta.glob<string>(
  [
    './assets/web/*.png',
    './assets/brand-source/logo/*-*w.png',
    './assets/brand-source/symbol/*-{32,64,128,256}.png',
    './assets/brand-source/symbol/kelva-symbol-primary-512.png',
  ],
  { eager: true, import: 'default', query: '?url&no-inline' },
)

function set(folder: string, sizes: readonly number[], name: (size: number) => string): ImageSet {
  return sizes.map((size) => [size, FILES[`./assets/${folder}/${name(size)}.png`] ?? ''])
}

const logo = (stem: string) => set('brand-source/logo', [256, 512, 1024, 2048], (size) => `${stem}-${size}w`)
const symbol = (stem: string, sizes: readonly number[]) =>
  set('brand-source/symbol', sizes, (size) => `${stem}-${size}`)

export const WORDMARKS = {
  dark: logo('kelva-logo-primary-dark-bg'),
  light: logo('kelva-logo-primary-light-bg'),
  white: logo('kelva-logo-monochrome-white'),
  ink: logo('kelva-logo-monochrome-dark'),
}

export const SYMBOLS = {
  primary: symbol('kelva-symbol-primary', [32, 64, 128, 256, 512]),
  white: symbol('kelva-symbol-white', [32, 64, 128, 256]),
  dark: symbol('kelva-symbol-dark', [32, 64, 128, 256]),
}

export const APP_ICON = set('web', [64, 128, 192, 512], (size) =>
  size < 192 ? `favicon-${size}x${size}` : `icon-${size}`,
)
