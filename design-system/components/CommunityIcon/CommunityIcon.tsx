/*
 * Picks the first picture that is available: an image address, then a known emblem, then initials
 * drawn from the name. Each form gets the same size and corner radius, and each is hidden from
 * screen readers or named depending on whether a label is given.
 */
import { Emblem, isEmblemId } from '../../art/Emblem'
import { joinClassNames } from '../../joinClassNames'
import type { CommunityView, ImageRef } from '../../views'
import { Initials } from '../Avatar/Initials'
import './CommunityIcon.css'

export interface CommunityIconProps {
  community?: Pick<CommunityView, 'id' | 'name'> & { icon?: ImageRef | null }
  /** Wins over the community's icon. */
  image?: ImageRef | null
  name?: string
  size?: number
  radius?: number
  /** Without it the icon is decoration beside a visible name. */
  label?: string
  className?: string
}

/** A community's picture: the uploaded one, the generated emblem, or its initials. */
export function CommunityIcon({
  community,
  image = community?.icon,
  name = community?.name ?? '',
  size = 44,
  radius = Math.round(0.3 * size),
  label,
  className,
}: CommunityIconProps) {
  const hidden = label ? undefined : true
  // Only an undefined image falls back to the community's icon. An explicit null is kept and so
  // leads past it.
  if (image?.src) {
    return (
      <img
        className={joinClassNames('qv-cicon-img', className)}
        src={image.src}
        alt={label ?? ''}
        aria-hidden={hidden}
        width={size}
        height={size}
        style={{ borderRadius: radius }}
        decoding="async"
        draggable={false}
      />
    )
  }
  if (isEmblemId(image?.art)) {
    const emblem = <Emblem id={image.art} size={size} radius={radius} />
    // Without a label or class there is nothing for a wrapper to carry, so the emblem is returned
    // bare.
    if (!label && !className) return emblem
    return (
      <span
        className={joinClassNames('qv-cicon', className)}
        style={{ borderRadius: radius }}
        {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
      >
        {emblem}
      </span>
    )
  }
  // An empty id counts as missing, and the name seeds the initials instead. At the default size of
  // 44 the radius is 13 and the font size 16.
  return (
    <Initials
      className={joinClassNames('qv-cicon-initials', className)}
      name={name}
      seed={community?.id || name}
      fontSize={Math.round(0.36 * size)}
      style={{ width: size, height: size, borderRadius: radius }}
      label={label}
    />
  )
}
