/*
 * Draws the brand's symbol and the application's icon as images suited to the size at which they
 * appear. Each component chooses a set of files and a translated name and leaves the image to
 * Mark, which takes its source attributes from pickBrandSource.
 */
import { APP_ICON, type ImageSet, SYMBOLS } from '@kelva/brand/images'
import { useFirstText } from '../../firstLocale'
import { joinClassNames } from '../../joinClassNames'
import './Logo.css'

/** The smallest file that stays sharp at `wanted` px, and every other for the browser to choose from. */
export function pickBrandSource(set: ImageSet, drawn: number, wanted = drawn) {
  // The first match is the smallest only if the set runs from small to large. Beyond the largest
  // file the last one is taken, so 600 px from files up to 512 gives the 512 one.
  const file = set.find(([size]) => size >= wanted) ?? set.at(-1)
  return {
    src: file?.[1],
    srcSet: set.map(([size, address]) => `${address} ${size}w`).join(', '),
    sizes: `${drawn}px`,
  }
}

interface MarkProps {
  set: ImageSet
  size: number
  name: string
  /**
   * Empties the `alt` and hides the image from assistive technology.
   */
  decorative: boolean
  className?: string
}

const Mark = ({ set, size, name, decorative, className }: MarkProps) => (
  <img
    className={joinClassNames('qv-brand-img', className)}
    {...pickBrandSource(set, size)}
    width={size}
    height={size}
    alt={decorative ? '' : name}
    aria-hidden={decorative || undefined}
    draggable={false}
    decoding="async"
  />
)

export interface BrandSymbolProps {
  size?: number
  variant?: keyof typeof SYMBOLS
  /**
   * Just changes the default of `variant`; one that is given wins.
   */
  mono?: boolean
  decorative?: boolean
  className?: string
}

export function BrandSymbol({
  size = 32,
  mono = false,
  variant = mono ? 'white' : 'primary',
  decorative = false,
  className,
}: BrandSymbolProps) {
  const name = useFirstText()('brand.name')
  return (
    <Mark
      set={SYMBOLS[variant]}
      size={size}
      name={name}
      decorative={decorative}
      className={joinClassNames('qv-brand-symbol', className)}
    />
  )
}

export interface AppIconProps {
  size?: number
  decorative?: boolean
  className?: string
}

/** The icon of the application in the operating system. */
export function AppIcon({ size = 64, decorative = false, className }: AppIconProps) {
  const name = useFirstText()('brand.appIcon')
  return (
    <Mark
      set={APP_ICON}
      size={size}
      name={name}
      decorative={decorative}
      className={joinClassNames('qv-brand-appicon', className)}
    />
  )
}
