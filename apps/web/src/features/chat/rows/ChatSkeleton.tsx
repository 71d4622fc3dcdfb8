/*
 * Draws placeholder rows that assistive technology skips. The widths are computed from the index,
 * so they vary by row but stay the same on a new render: index 1 gets 147 and 61%.
 */
import { Skeleton } from '@kelva/ui'

/** Shown instead of messages that are being loaded. */
export function ChatSkeleton({ count = 6 }: { count?: number }) {
  return (
    <div className="chat-skeleton" aria-hidden="true">
      {Array.from({ length: count }, (_, index) => (
        <div key={index} className="chat-skeleton-row">
          <Skeleton circle w={40} h={40} />
          <div>
            <Skeleton w={110 + ((index * 37) % 60)} />
            <Skeleton w={`${38 + ((index * 23) % 45)}%`} />
          </div>
        </div>
      ))}
    </div>
  )
}
