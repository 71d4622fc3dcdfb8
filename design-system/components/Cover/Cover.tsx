import { type CSSProperties, useState } from 'react'
import { isSceneKind, Scene } from '../../art/Scene'
import { joinClassNames } from '../../joinClassNames'
import type { ImageRef } from '../../views'
import './Cover.css'

export interface CoverProps {
  image?: (ImageRef & { srcSet?: string }) | null
  /** Varies a generated scene. */
  seed?: number
  /** The point of an uploaded picture to keep in view, in percent. */
  focus?: { x: number; y: number } | null
  alt?: string
  className?: string
  style?: CSSProperties
}

/** A banner or cover that fills its box: the uploaded picture, the generated scene, or a plain block. */
export function Cover({ image, seed = 7, focus, alt = '', className, style }: CoverProps) {
  const [brokenSrc, setBrokenSrc] = useState<string | null>(null)
  if (image?.src && image.src !== brokenSrc) {
    return (
      <img
        className={joinClassNames('qv-cover-img', className)}
        src={image.src}
        srcSet={image.srcSet}
        alt={alt}
        decoding="async"
        onError={() => setBrokenSrc(image.src ?? null)}
        style={focus ? { objectPosition: `${focus.x}% ${focus.y}%`, ...style } : style}
      />
    )
  }
  if (isSceneKind(image?.art)) return <Scene kind={image.art} seed={seed} className={className} style={style} />
  return <div className={joinClassNames('qv-cover-fallback', className)} style={style} aria-hidden="true" />
}
