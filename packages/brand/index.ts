/** Folders and files of the brand, and the few numbers and colours that every use of the marks relies on. */

type Files<Stem extends string> = Record<Stem, Record<string, string>>

/* @__NO_SIDE_EFFECTS__ */
function files<Stem extends string>(folder: string, stems: readonly Stem[], sizes: readonly number[], unit = '') {
  const sized = (stem: Stem) => sizes.map((size) => [size, `${folder}${stem}-${size}${unit}.png`])
  return Object.fromEntries(stems.map((stem) => [stem, Object.fromEntries(sized(stem))])) as Files<Stem>
}

const LOGO_FOLDER = 'brand-source/logo/'
const LOGO_STEMS = [
  'kelva-logo-primary-dark-bg',
  'kelva-logo-primary-light-bg',
  'kelva-logo-monochrome-white',
  'kelva-logo-monochrome-dark',
] as const

/**
 * Every source file by group, stem and size, relative to the package's `assets`. Its calls are marked as pure, so that
 * the application, which has no use for the list, leaves it out.
 */
export const BRAND = {
  logoMasters: /* @__PURE__ */ Object.fromEntries(
    /* @__PURE__ */ LOGO_STEMS.map((stem) => [stem, `${LOGO_FOLDER}${stem}.png`]),
  ) as Record<(typeof LOGO_STEMS)[number], string>,
  logos: files(LOGO_FOLDER, LOGO_STEMS, [256, 512, 1024, 2048], 'w'),
  symbols: files(
    'brand-source/symbol/',
    ['kelva-symbol-primary', 'kelva-symbol-white', 'kelva-symbol-dark'],
    [16, 32, 64, 128, 256, 512, 1024],
  ),
  linuxIcons: files('desktop/linux/', ['kelva'], [16, 24, 32, 48, 64, 128, 256, 512, 1024]),
  trayIcons: files('desktop/tray/', ['kelva-tray-dark', 'kelva-tray-light'], [16, 20, 24, 32, 48]),
}

export const BRAND_COLORS = {
  white: '#FFFFFF',
  deepIndigo: '#0D0B33',
  violet: '#7B5CFF',
  electricBlue: '#3A7BFF',
  cyan: '#00E5FF',
} as const

export const BRAND_GRADIENTS = {
  brand: 'linear-gradient(135deg, #7B5CFF 0%, #3A7BFF 62%, #00E5FF 100%)',
  night: 'linear-gradient(135deg, #0D0B33 0%, #151344 55%, #081B4A 100%)',
} as const

/** The wordmark's proportions. */
export const LOGO_SIZE = { width: 1503, height: 383 } as const

/** The room in px that a mark of a given size keeps free around it. */
export function brandClearSpace(size: number, kind: 'logo' | 'symbol' = 'logo'): number {
  return Math.round(size * (kind === 'logo' ? 0.13 : 0.2))
}
