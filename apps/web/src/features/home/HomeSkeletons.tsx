/*
 * Grey shapes that hold the place of the home page and its side part while their data loads. Both
 * are hidden from screen readers.
 */
import { Skeleton } from '@kelva/ui'
import type { ReactNode } from 'react'

/**
 * Calls `draw` with 0 to `count - 1`. The index can serve as the key, since these items never
 * move.
 */
const several = (count: number, draw: (index: number) => ReactNode) => Array.from({ length: count }, (_, i) => draw(i))

/**
 * Follows the order of the real page: friends, then a grid of two columns, then the general grid.
 */
export const HomeSkeleton = () => (
  <div className="home-loading" aria-hidden="true" aria-busy="true">
    <div className="qv-card home-friends">
      {several(9, (index) => (
        <div key={index} className="home-friend">
          <Skeleton circle w={52} h={52} />
          <Skeleton w={44} h={10} />
        </div>
      ))}
    </div>
    <Skeleton w={180} h={20} />
    <div className="home-grid home-grid--2">
      {several(4, (index) => (
        <Skeleton key={index} h={66} r={16} />
      ))}
    </div>
    <Skeleton w={140} h={20} />
    <div className="home-grid">
      {several(3, (index) => (
        <Skeleton key={index} h={196} r={16} />
      ))}
    </div>
  </div>
)

export const HomeAsideSkeleton = () => (
  <div className="home-aside-part" aria-hidden="true" aria-busy="true">
    <Skeleton w={150} h={18} />
    {several(5, (index) => (
      <div key={index} className="home-feed-loading">
        <Skeleton circle w={32} h={32} />
        <div>
          <Skeleton w="85%" h={11} />
          <Skeleton w="30%" h={9} />
        </div>
      </div>
    ))}
  </div>
)
