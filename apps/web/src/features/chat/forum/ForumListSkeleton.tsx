/*
 * Draws six placeholder cards in the list or grid layout while forum posts load, with an image
 * block on top only in the grid. The shapes are hidden from screen readers, as they carry no
 * content.
 */
import { joinClassNames, Skeleton } from '@kelva/ui'
import type { ForumLayout } from './forumStorage'
import './forum.css'

export function ForumListSkeleton({ layout }: { layout: ForumLayout }) {
  const isGrid = layout === 'grid'
  return (
    <div className={isGrid ? 'qv-forum-grid' : 'forum-list'} aria-hidden="true">
      {Array.from({ length: 6 }, (_, index) => (
        <div key={index} className={joinClassNames('qv-card qv-post', `qv-post--${layout}`)}>
          {isGrid && <Skeleton h={120} r={0} />}
          <div className="qv-post-main forum-wait">
            <Skeleton w="56%" h={16} />
            <Skeleton w="88%" h={12} />
            <Skeleton w="34%" h={12} />
          </div>
        </div>
      ))}
    </div>
  )
}
