/*
 * Draws four placeholder rows of two bars each; the first widths must differ because they also
 * serve as React keys.
 */
import { Skeleton } from '@kelva/ui'
import './threadList.css'

const BAR_WIDTHS = [
  [62, 88],
  [44, 72],
  [70, 94],
  [52, 64],
]

export function ThreadListSkeleton() {
  return (
    <div className="thr-skeleton" aria-hidden="true">
      {BAR_WIDTHS.map(([title, preview]) => (
        <div key={title}>
          <Skeleton w={`${title}%`} h={14} />
          <Skeleton w={`${preview}%`} h={10} />
        </div>
      ))}
    </div>
  )
}
