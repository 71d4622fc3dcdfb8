/*
 * Draws one person as a fixed-size picture with an optional status badge. The content is settled
 * in order: a picture address, then a known portrait, then initials, which also cover a missing
 * person. The accessible name sits on the image itself or on the wrapper around a portrait or
 * initials, while the badge stays outside that wrapper, so hiding a decorative picture does not
 * hide the status.
 */
import type { CSSProperties, ReactNode } from 'react'
import { isPortraitId, Portrait } from '../../art/Portrait'
import { joinClassNames } from '../../joinClassNames'
import type { ImageRef, PersonView } from '../../views'
import { PresenceDot } from '../PresenceDot/PresenceDot'
import { Initials } from './Initials'
import './Avatar.css'

/** The size of the status glyph on an avatar of a given size. */
export function presenceBadgeSize(avatarSize: number): number {
  // Each limit is inclusive: 24 gives 8, 25 gives 10, and the default avatar size of 40 gives 12.
  if (avatarSize <= 24) return 8
  if (avatarSize <= 32) return 10
  if (avatarSize <= 48) return 12
  return avatarSize <= 80 ? 16 : 22
}

export interface AvatarProps {
  person?: PersonView | null
  /** Wins over the person's picture. */
  image?: ImageRef | null
  /**
   * Wins over the address in both `image` and the person's picture.
   */
  src?: string | null
  name?: string
  initials?: string
  size?: number
  /** Shows the status badge. */
  status?: string | null
  speaking?: boolean
  pulse?: boolean
  /**
   * Has an effect only while `status` is 'offline'.
   */
  dimOffline?: boolean
  /** A visible name is beside it. */
  decorative?: boolean
  className?: string
  /**
   * Spread after the width and height, so it can override them.
   */
  style?: CSSProperties
}

/** A person's picture: the uploaded one, the generated portrait, or initials in the person's own tint. */
export function Avatar({
  person,
  image,
  src,
  name = person?.name,
  initials,
  size = 40,
  status,
  speaking = false,
  pulse = false,
  dimOffline = false,
  decorative = false,
  className,
  style,
}: AvatarProps) {
  // `image` replaces the person's picture as a whole. If it has art but a null address, the
  // person's uploaded picture is not used.
  const picture = image ?? person?.avatar
  const address = src ?? picture?.src
  const accessibleName = decorative ? undefined : name

  let content: ReactNode
  if (address) content = <img src={address} alt={accessibleName ?? ''} decoding="async" draggable={false} />
  else if (initials === undefined && isPortraitId(picture?.art)) content = <Portrait person={picture.art} size={size} />
  else {
    // The tint follows the id, so it survives a change of name; the name is the seed when there is
    // no id. At size 40 the letters are 15 pixels, from 15.2.
    content = <Initials text={initials} name={name} seed={person?.id || name} fontSize={Math.round(0.38 * size)} />
  }

  return (
    <span
      className={joinClassNames(
        'qv-avatar',
        speaking && 'is-speaking',
        pulse && 'qv-avatar--pulse',
        dimOffline && status === 'offline' && 'is-offline',
        className,
      )}
      style={{ width: size, height: size, ...style }}
    >
      <span
        className="qv-avatar-img"
        aria-hidden={decorative || undefined}
        {...(!address && accessibleName && { role: 'img', 'aria-label': accessibleName })}
      >
        {content}
      </span>
      {status && <PresenceDot status={status} size={presenceBadgeSize(size)} />}
    </span>
  )
}
