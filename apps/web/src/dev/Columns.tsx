import type { CSSProperties, ReactNode } from 'react'
import './layout.css'

interface ColumnsProps {
  count: number
  /** The narrowest column in px; where there is no room for it, there are fewer columns. */
  least?: number
  gap?: number
  /** Whether all samples of a row are as high as the highest. */
  stretch?: boolean
  children: ReactNode
}

/** A stage whose samples are in columns of the same width. */
export const Columns = ({ count, least = 240, gap = 12, stretch = false, children }: ColumnsProps) => (
  <div
    className="story-columns"
    style={
      {
        '--columns': count,
        '--least': `${least}px`,
        '--gap': `${gap}px`,
        alignItems: stretch ? 'stretch' : 'start',
      } as CSSProperties
    }
  >
    {children}
  </div>
)
