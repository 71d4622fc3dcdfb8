/*
 * Holds the place of four cards of the given height while a grid is being read.
 */
import { Skeleton } from '@kelva/ui'
import './market.css'

export const CardSkeletons = ({ height }: { height: number }) => (
  <div className="eco-grid" aria-busy="true">
    {Array.from({ length: 4 }, (_, index) => (
      <Skeleton key={index} h={height} r="var(--radius-xl)" />
    ))}
  </div>
)
