/*
 * Draws the brand's wordmark, or its symbol when that is asked for or the height is too small. The
 * surface and `mono` choose the set of files. For a surface of `auto`, the images for dark and
 * light are both rendered, each with its own class for the styles to tell them apart.
 */
import { LOGO_SIZE } from '@kelva/brand'
import { type ImageSet, WORDMARKS } from '@kelva/brand/images'
import { useFirstText } from '../../firstLocale'
import { joinClassNames } from '../../joinClassNames'
import { BrandSymbol, pickBrandSource } from './BrandSymbol'
import './Logo.css'

/** Below this height the wordmark cannot be read, so only the symbol is shown. */
const MIN_WORDMARK_HEIGHT = 20

interface LogoImageProps {
  set: ImageSet
  height: number
  alt: string
  hidden: boolean
  lazy: boolean
  className?: string
}

function LogoImage({ set, height, alt, hidden, lazy, className }: LogoImageProps) {
  // Follows the logo's proportions: if it were four times as wide as high, a height of 24 would
  // give 96, and the source would be sought at twice that, 192, to stay sharp on dense screens.
  const width = Math.round((height * LOGO_SIZE.width) / LOGO_SIZE.height)
  return (
    <img
      className={joinClassNames('qv-brand-img', 'qv-logo-img', className)}
      {...pickBrandSource(set, width, 2 * width)}
      width={width}
      height={height}
      alt={alt}
      aria-hidden={hidden || undefined}
      draggable={false}
      decoding="async"
      loading={lazy ? 'lazy' : undefined}
    />
  )
}

export interface WordmarkProps {
  height?: number
  /** The background; `auto` follows the theme. */
  surface?: 'auto' | 'dark' | 'light'
  /** One colour only. */
  mono?: boolean
  decorative?: boolean
  lazy?: boolean
  className?: string
}

export interface LogoProps extends WordmarkProps {
  variant?: 'wordmark' | 'symbol'
}

export function Logo({
  variant = 'wordmark',
  height = 24,
  surface = 'auto',
  mono = false,
  decorative = false,
  lazy = false,
  className,
}: LogoProps) {
  const name = useFirstText()('brand.name')
  // The height wins over the variant: a wordmark of 18 px becomes a symbol.
  if (variant === 'symbol' || height < MIN_WORDMARK_HEIGHT) {
    const oneColour = surface === 'light' ? 'dark' : 'white'
    return (
      <span className={joinClassNames('qv-logo', className)}>
        <BrandSymbol size={height} variant={mono ? oneColour : 'primary'} decorative={decorative} />
      </span>
    )
  }
  const shared = { height, alt: decorative ? '' : name, hidden: decorative, lazy }
  // These two are named after the background: with `mono`, a dark one takes the white files and a
  // light one the ink files.
  const onDark = mono ? WORDMARKS.white : WORDMARKS.dark
  const onLight = mono ? WORDMARKS.ink : WORDMARKS.light
  if (surface !== 'auto') {
    return (
      <span className={joinClassNames('qv-logo', className)}>
        <LogoImage {...shared} set={surface === 'light' ? onLight : onDark} />
      </span>
    )
  }
  // In the second image the attributes after the spread override the shared ones, so the name is
  // announced once and that file loads lazily.
  return (
    <span className={joinClassNames('qv-logo', 'qv-logo--auto', className)}>
      <LogoImage {...shared} set={onDark} className="qv-logo-img--dark" />
      <LogoImage {...shared} set={onLight} className="qv-logo-img--light" alt="" hidden lazy />
    </span>
  )
}

/**
 * The variant follows the spread, so it wins over one in the props.
 */
export const Wordmark = (props: WordmarkProps) => <Logo {...props} variant="wordmark" />
