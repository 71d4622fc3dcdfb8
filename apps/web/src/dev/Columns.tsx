import type { CSSProperties, ReactNode } from 'react'
import './layout.css'

/** A stage whose samples stand in columns of one width. */
export const Columns = ({ count, children }: { count: number; children: ReactNode }) => (
  <div className="story-columns" style={{ '--columns': count } as CSSProperties}>
    {children}
  </div>
)
