/*
 * Lays out one brand sample as a figure: the surface object becomes the inline style of the
 * ground, the children sit on it, and the label captions it.
 */
import type { ReactNode } from 'react'
import './brand.css'

/**
 * Passed whole as a style object, so its two keys have to stay valid CSS property names; children
 * that inherit their text colour take it from here.
 */
export interface TileSurface {
  background: string
  color: string
}

interface BrandTileProps {
  surface: TileSurface
  label: string
  children: ReactNode
}

/** Samples on a ground of their own, with a caption. */
export function BrandTile({ surface, label, children }: BrandTileProps) {
  return (
    <figure className="brand-tile">
      <div className="brand-tile-ground" style={surface}>
        {children}
      </div>
      <figcaption className="qv-t-micro qv-c-3">{label}</figcaption>
    </figure>
  )
}
