import { ILLUSTRATION_KINDS } from '@kelva/ui/illustrations'
import type { GalleryStory } from '../story'
import { CommunityCardStory } from './CommunityCardStory'
import { EventCardStory } from './EventCardStory'
import { FeedRowStory } from './FeedRowStory'

export const CARD_STORIES: readonly GalleryStory[] = [
  { id: 'CommunityCard', group: 'Cards', title: 'CommunityCard', render: () => <CommunityCardStory /> },
  { id: 'EventCard', group: 'Cards', title: 'EventCard', render: () => <EventCardStory /> },
  { id: 'ConversationCard', group: 'Cards', title: 'ConversationCard', render: () => null },
  { id: 'ActiveNowCard', group: 'Cards', title: 'ActiveNowCard', render: () => null },
  { id: 'FeedRow', group: 'Cards', title: 'FeedRow', surface: 'panel', render: () => <FeedRowStory /> },
  { id: 'EmptyState', group: 'Feedback', title: `EmptyState (${ILLUSTRATION_KINDS.length})`, render: () => null },
]
