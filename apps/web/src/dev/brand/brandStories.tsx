/*
 * Builds the brand chapter of the gallery as a fixed list of numbered stories. Each entry goes
 * through one factory, which derives id and title and wraps the content in an English-language
 * stage. Visual chapters put tiles with shared surface presets into a responsive grid, and written
 * ones hand pairs of term and text to a rule list. The colours, gradients and clear space come
 * from the UI package at run time, so those samples follow its values, while captions and rules
 * are plain text that has to be kept in step by hand.
 */
import { AppIcon, BRAND_COLORS, BRAND_GRADIENTS, BrandSymbol, brandClearSpace, Logo } from '@kelva/ui'
import type { ReactNode } from 'react'
import type { GalleryStory } from '../story'
import { BrandTile, type TileSurface } from './BrandTile'
import { RuleList } from './RuleList'
import './brand.css'

/**
 * Only the two colours that the surfaces need are taken out; the palette story walks through the
 * whole object instead.
 */
const { white, deepIndigo } = BRAND_COLORS
/**
 * Background and text colour swap places between this preset and the light one, so both show the
 * same pair of brand colours.
 */
const DARK_SURFACE: TileSurface = { background: deepIndigo, color: white }
const LIGHT_SURFACE: TileSurface = { background: white, color: deepIndigo }
/**
 * A gradient works here because the tile sets the background shorthand; as a background-color it
 * would be invalid CSS and the ground would stay empty.
 */
const NIGHT_SURFACE: TileSurface = { background: BRAND_GRADIENTS.night, color: white }
const BRAND_SURFACE: TileSurface = { background: BRAND_GRADIENTS.brand, color: white }
/**
 * The one preset made of CSS variables. The browser resolves them where the tile stands, so this
 * ground follows the theme in force there, while the other presets keep their fixed brand values.
 */
const THEME_SURFACE: TileSurface = { background: 'var(--bg-base)', color: 'var(--text-primary)' }

/** As many columns as fit, each at least so wide. */
const tileGrid = (minWidth: number, tiles: ReactNode) => (
  <div
    className="brand-grid"
    style={{ gridTemplateColumns: `repeat(auto-fit, minmax(min(${minWidth}px, 100%), 1fr))` }}
  >
    {tiles}
  </div>
)

/** A mark inside the room that it keeps free around itself. */
const inClearSpace = (space: number, mark: ReactNode) => (
  <span className="brand-clear" style={{ padding: space }}>
    {mark}
  </span>
)

/**
 * Turns a camelCase key into the name of its CSS custom property by putting a hyphen before each
 * capital and lowering it: deepIndigo becomes --kelva-deep-indigo, and white, without a capital,
 * becomes --kelva-white. Digits are left as they are, with no hyphen before them.
 */
const tokenName = (color: string) => `--kelva-${color.replace(/[A-Z]/g, (capital) => `-${capital.toLowerCase()}`)}`

/**
 * Derives what the gallery lists from a few arguments: number 1, key Logo and title Logo give the
 * id BrandLogo and the title "01 Logo", while number 10 already has two digits and gets no zero.
 * Keys must differ between stories, or two of them would share an id. The content is passed as a
 * function and runs only when the story is rendered.
 */
const brandStory = (number: number, key: string, title: string, render: () => ReactNode): GalleryStory => ({
  id: `Brand${key}`,
  group: 'Brand',
  title: `${String(number).padStart(2, '0')} ${title}`,
  source: 'packages/brand · docs/BRAND_KIT.md',
  // The kit is written in English, whose capitals differ from the Turkish page's.
  render: () => (
    <div className="qv-stage brand-stage" lang="en">
      {render()}
    </div>
  ),
})

/**
 * Height in px for the clear space story alone. Measurement, caption and drawn logo all read it,
 * so the three agree when it changes; the other stories set their own heights.
 */
const LOGO_HEIGHT = 48
/**
 * Size in px of the symbol in the clear space story, shared by its measurement, caption and
 * drawing in the same way.
 */
const SYMBOL_SIZE = 64

/**
 * The numbers are written by hand and not taken from the position, so a story inserted in the
 * middle means renumbering those after it. The first argument of tileGrid is the narrowest column
 * in px: with 280, a grid 200 px wide gets one column of 200 px, because min(280px, 100%) gives
 * way before the tile would overflow. In the rule lists the term is also the React key, so terms
 * within one list must differ.
 */
export const BRAND_STORIES: readonly GalleryStory[] = [
  brandStory(1, 'Logo', 'Logo', () =>
    tileGrid(
      280,
      <>
        <BrandTile surface={DARK_SURFACE} label="Primary · dark surface (default)">
          <Logo height={48} surface="dark" />
        </BrandTile>
        <BrandTile surface={LIGHT_SURFACE} label="Primary · light surface">
          <Logo height={48} surface="light" />
        </BrandTile>
      </>,
    ),
  ),
  brandStory(2, 'LogoMono', 'One-colour logo', () =>
    tileGrid(
      280,
      <>
        <BrandTile surface={BRAND_SURFACE} label="Monochrome white · brand colour or photo grounds">
          <Logo height={40} surface="dark" mono />
        </BrandTile>
        <BrandTile surface={LIGHT_SURFACE} label="Monochrome dark · one-colour print, light grounds">
          <Logo height={40} surface="light" mono />
        </BrandTile>
      </>,
    ),
  ),
  brandStory(3, 'Symbol', 'Symbol', () =>
    tileGrid(
      200,
      <>
        <BrandTile surface={DARK_SURFACE} label="Primary">
          <BrandSymbol size={96} decorative />
        </BrandTile>
        <BrandTile surface={BRAND_SURFACE} label="White">
          <BrandSymbol size={96} variant="white" decorative />
        </BrandTile>
        <BrandTile surface={LIGHT_SURFACE} label="Dark">
          <BrandSymbol size={96} variant="dark" decorative />
        </BrandTile>
      </>,
    ),
  ),
  brandStory(4, 'AppIcon', 'App icon', () =>
    tileGrid(
      200,
      <BrandTile surface={NIGHT_SURFACE} label="OS-level identity only (installers, stores, PWA, taskbar)">
        <AppIcon size={96} />
        <AppIcon size={48} />
        <AppIcon size={24} />
      </BrandTile>,
    ),
  ),
  brandStory(5, 'Sizes', 'Sizes', () =>
    tileGrid(
      280,
      <>
        <BrandTile surface={DARK_SURFACE} label="Wordmark from 20 px tall; below that <Logo> shows the symbol">
          <Logo height={20} surface="dark" />
          <Logo height={32} surface="dark" />
          <Logo height={18} surface="dark" />
        </BrandTile>
        <BrandTile surface={DARK_SURFACE} label="Symbol: 16 · 18 (title bar) · 24 · 32 (rail) · 48">
          {[16, 18, 24, 32, 48].map((size) => (
            <BrandSymbol key={size} size={size} decorative />
          ))}
        </BrandTile>
      </>,
    ),
  ),
  brandStory(6, 'ClearSpace', 'Clear space', () => {
    // The space is computed from the same height that the logo is drawn with, and the result
    // serves twice: as the number in the caption and as the padding around the mark.
    const aroundLogo = brandClearSpace(LOGO_HEIGHT, 'logo')
    // Measured separately, because the helper is told which kind of mark it is for; the result for
    // the wordmark is not reused for the symbol.
    const aroundSymbol = brandClearSpace(SYMBOL_SIZE, 'symbol')
    // The marks are wrapped before they enter the tile, so the padding lies between the mark and
    // the edge of its wrapper, apart from whatever spacing the tile itself has.
    return tileGrid(
      280,
      <>
        <BrandTile
          surface={DARK_SURFACE}
          label={`≈ one ring stroke: ${aroundLogo} px around a ${LOGO_HEIGHT} px wordmark`}
        >
          {inClearSpace(aroundLogo, <Logo height={LOGO_HEIGHT} surface="dark" />)}
        </BrandTile>
        <BrandTile surface={DARK_SURFACE} label={`${aroundSymbol} px around a ${SYMBOL_SIZE} px symbol`}>
          {inClearSpace(aroundSymbol, <BrandSymbol size={SYMBOL_SIZE} decorative />)}
        </BrandTile>
      </>,
    )
  }),
  brandStory(7, 'Palette', 'Core palette', () =>
    tileGrid(
      140,
      Object.entries(BRAND_COLORS).map(([name, color]) => (
        <div key={name} className="qv-t-caption qv-c-3">
          <span className="brand-swatch" style={{ background: color }} />
          {tokenName(name)} · {color}
        </div>
      )),
    ),
  ),
  brandStory(8, 'Gradients', 'Gradients', () =>
    tileGrid(
      280,
      <>
        <BrandTile surface={BRAND_SURFACE} label="--kelva-gradient-brand · CTA fills, highlights">
          <h3 className="qv-t-h3">Brand</h3>
        </BrandTile>
        <BrandTile surface={NIGHT_SURFACE} label="--kelva-gradient-night · splash, auth, marketing grounds">
          <h3 className="qv-t-h3">Night</h3>
        </BrandTile>
      </>,
    ),
  ),
  brandStory(9, 'Surfaces', 'Surfaces', () =>
    tileGrid(
      220,
      <>
        <BrandTile surface={NIGHT_SURFACE} label="Splash / loading">
          <BrandSymbol size={72} decorative />
        </BrandTile>
        <BrandTile surface={DARK_SURFACE} label="Auth / onboarding header">
          <Logo height={32} surface="dark" />
        </BrandTile>
        <BrandTile surface={THEME_SURFACE} label="Product chrome (theme tokens)">
          <Logo height={24} />
        </BrandTile>
      </>,
    ),
  ),
  brandStory(10, 'Placement', 'Placement', () => (
    <RuleList
      items={[
        ['Logo (wordmark)', 'auth, onboarding, marketing site header and footer, press, e-mail header, installer art'],
        [
          'BrandSymbol',
          'rail home, desktop title bar, splash, loaders, offline page, compact placements, avatars of KELVA itself',
        ],
        [
          'AppIcon',
          'favicons, PWA, installers, taskbar / dock, stores; the download page and press kit where the app is presented',
        ],
        ['Community and profile colours', 'their own identity layer: never mixed into the KELVA mark or its palette'],
      ]}
    />
  )),
  brandStory(11, 'Motion', 'Motion', () => (
    <RuleList
      items={[
        [
          'Allowed',
          'fade in / out, a gentle scale (≤ 4 %), a slow vertical float, ambient light or glow behind the mark',
        ],
        ['Never', 'rotate, tilt, morph, distort, re-colour or animate parts of the mark'],
        ['Reduced motion', 'every brand animation stops under prefers-reduced-motion'],
      ]}
    />
  )),
  brandStory(12, 'Donts', 'Don’ts', () => (
    <RuleList
      items={[
        ['Redraw', 'no CSS or SVG rebuilds of the rings, no generic infinity icon, no two plain circles'],
        ['Text as logo', 'never type “KELVA” where the logo belongs'],
        ['Edit', 'no stretch, skew, crop, rotate, outline, mask, filter, hue shift or blend mode'],
        ['Wrong surface', 'dark-surface logo on dark grounds, light-surface logo on light grounds'],
      ]}
    />
  )),
  brandStory(13, 'Tokens', 'Tokens', () => (
    <RuleList
      items={[
        [
          '@kelva/tokens/brand.css',
          '--kelva-white, --kelva-deep-indigo, --kelva-violet, --kelva-electric-blue, --kelva-cyan, --kelva-gradient-brand, --kelva-gradient-night',
        ],
        [
          'Product aliases',
          '--brand-violet, --brand-blue, --brand-cyan, --brand-midnight, --brand-gradient follow the kit',
        ],
        ['@kelva/brand', 'BRAND (asset registry), BRAND_COLORS, BRAND_GRADIENTS, LOGO_SIZE, brandClearSpace()'],
      ]}
    />
  )),
  brandStory(14, 'Press', 'Press usage', () => (
    <RuleList
      items={[
        ['Source', 'packages/brand/assets/brand-source'],
        [
          'Site',
          'the press pages (/basin in Turkish, /en/press in English) offer PNG files for each ground and all of them in one archive',
        ],
        ['Screenshots', 'real app captures; the kit’s concept image is not published'],
      ]}
    />
  )),
]
