import type { ComponentPropsWithoutRef, ReactNode } from 'react'
import { findIcon, ICON_PATHS, type IconName, type IconShape } from '../../icons'
import { joinClassNames } from '../../joinClassNames'

export function renderIconShape(shape: IconShape, key?: number): ReactNode {
  if (typeof shape === 'string') return <path key={key} d={shape} />
  if ('d' in shape) return <path key={key} d={shape.d} transform={shape.transform} />
  if ('cx' in shape) {
    const { filled, ...circle } = shape
    return <circle key={key} {...circle} {...(filled && { fill: 'currentColor', stroke: 'none' })} />
  }
  return <rect key={key} {...shape} />
}

export interface IconProps extends Omit<ComponentPropsWithoutRef<'svg'>, 'name' | 'stroke'> {
  name: IconName
  /** Width and height in pixels. */
  size?: number
  /** Stroke width in units of the 24-unit grid, so that it scales with the size. */
  stroke?: number
  /** The accessible name; an icon without one is decoration. */
  title?: string
}

/** A line drawing in the colour of the text around it. */
export function Icon({ name, size = 20, stroke = 1.75, className, title, ...rest }: IconProps) {
  return (
    // biome-ignore lint/a11y/noSvgWithoutTitle: decorative without a title, named by it otherwise
    <svg
      viewBox="0 0 24 24"
      width={size}
      height={size}
      fill="none"
      stroke="currentColor"
      strokeWidth={stroke}
      strokeLinecap="round"
      strokeLinejoin="round"
      className={joinClassNames('qv-icon', className)}
      {...(title ? { role: 'img' } : { 'aria-hidden': true })}
      {...rest}
    >
      {title ? <title>{title}</title> : null}
      {(findIcon(name) ?? ICON_PATHS.help).map(renderIconShape)}
    </svg>
  )
}
