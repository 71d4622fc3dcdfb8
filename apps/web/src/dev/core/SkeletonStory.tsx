/*
 * Mimics a loading list: three rows, each with a round placeholder and two bars.
 */
import { Skeleton } from '@kelva/ui'

/**
 * The bars vary by row so that they look like text: the upper goes 120, 150, 180 and the lower
 * 70%, 58%, 46%.
 */
export function SkeletonStory() {
  return (
    <div className="qv-stage" style={{ display: 'block' }}>
      {[0, 1, 2].map((row) => (
        <div key={row} style={{ display: 'flex', gap: 14, marginBottom: 16 }}>
          <Skeleton w={40} h={40} circle />
          <div style={{ flex: 1 }}>
            <Skeleton w={120 + 30 * row} h={12} style={{ marginBottom: 8 }} />
            <Skeleton w={`${70 - 12 * row}%`} h={12} />
          </div>
        </div>
      ))}
    </div>
  )
}
