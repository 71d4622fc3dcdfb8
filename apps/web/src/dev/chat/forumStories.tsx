/*
 * Lists further gallery stories: the forum card, the highlighted search text, the voice recorder
 * and the composer menu. Three hand over to components of their own, while the highlight is
 * written in place because it has no state. Its text and ranges belong together, since the ranges
 * are positions in that very string.
 */
import { Highlight, type TextRange } from '@kelva/ui'
import type { GalleryStory } from '../story'
import { ComposerMenuStory } from './ComposerMenuStory'
import { ForumPostCardStory } from './ForumPostCardStory'
import { VoiceRecorderStory } from './VoiceRecorderStory'

const FOUND_TEXT = 'Bahar Turnuvası kayıtları açıldı — turnuva 3 hafta sürecek.'
const FOUND_RANGES: readonly TextRange[] = [
  [6, 16],
  [41, 48],
]

export const FORUM_STORIES: readonly GalleryStory[] = [
  { id: 'ForumPostCard', group: 'Cards', title: 'ForumPostCard', render: () => <ForumPostCardStory /> },
  {
    id: 'Highlight',
    group: 'Chat',
    title: 'Highlight · arama eşleşmesi',
    render: () => (
      <p className="story-pad qv-t-body">
        <Highlight text={FOUND_TEXT} ranges={FOUND_RANGES} />
      </p>
    ),
  },
  { id: 'VoiceRecorder', group: 'Chat', title: 'VoiceRecorder', render: () => <VoiceRecorderStory /> },
  { id: 'ComposerMenu', group: 'Chat', title: 'Composer · + menüsü ve ses', render: () => <ComposerMenuStory /> },
]
