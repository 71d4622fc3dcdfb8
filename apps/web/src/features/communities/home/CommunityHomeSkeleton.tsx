/*
 * Draws grey placeholders in the grid, column and card classes of the loaded page, so a change to
 * those styles reaches both.
 */
import { Skeleton } from '@kelva/ui'

/** The home page while its content is loading. */
export function CommunityHomeSkeleton() {
  // Always has the side column, as the layout is not known yet; the real grid drops it when no
  // side section is visible.
  return (
    <div className="chome-loading" aria-busy="true">
      <Skeleton h={220} r="var(--radius-xl)" />
      <div className="chome-grid has-side">
        <div className="chome-column">
          <Skeleton w={180} h={20} />
          <div className="chome-cards">
            <Skeleton h={150} r="var(--radius-lg)" />
            <Skeleton h={150} r="var(--radius-lg)" />
            <Skeleton h={150} r="var(--radius-lg)" />
          </div>
          <Skeleton h={180} r="var(--radius-lg)" />
        </div>
        <div className="chome-column">
          <Skeleton w={140} h={20} />
          <Skeleton h={110} r="var(--radius-lg)" />
          <Skeleton h={110} r="var(--radius-lg)" />
        </div>
      </div>
    </div>
  )
}
