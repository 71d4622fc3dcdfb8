/*
 * Renders the same sample posts twice, first as a column in the card's default layout, then inside
 * a grid container with `layout="grid"`. The title is the React key, so two posts must not share
 * one.
 */
import { ForumPostCard } from '@kelva/ui'
import { SAMPLE_FORUM_POSTS } from '../sample/forum'
import { stageLabel } from '../sample/stageLabel'

export function ForumPostCardStory() {
  return (
    <div className="qv-stage col stretch" style={{ maxWidth: 720 }}>
      {stageLabel('Liste')}
      {SAMPLE_FORUM_POSTS.map((post) => (
        <ForumPostCard key={post.title} {...post} href="#" />
      ))}
      {stageLabel('Izgara')}
      <div className="qv-forum-grid" style={{ width: '100%' }}>
        {SAMPLE_FORUM_POSTS.map((post) => (
          <ForumPostCard key={post.title} {...post} href="#" layout="grid" />
        ))}
      </div>
    </div>
  )
}
