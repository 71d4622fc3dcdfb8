/*
 * Registers the card stories with the gallery, each as an entry whose render function creates the
 * story's component. The feed row asks for the panel surface, and the empty state goes into the
 * Feedback group, not with the cards. The title of the latter counts the illustration kinds, so it
 * stays right when kinds are added.
 */
import { ILLUSTRATION_KINDS } from '@kelva/ui/illustrations'
import type { GalleryStory } from '../story'
import { ActiveNowCardStory } from './ActiveNowCardStory'
import { CommunityCardStory } from './CommunityCardStory'
import { ConversationCardStory } from './ConversationCardStory'
import { EmptyStateStory } from './EmptyStateStory'
import { EventCardStory } from './EventCardStory'
import { FeedRowStory } from './FeedRowStory'

/** The cards of the home pages, and the placeholders for empty ones. */
export const CARD_STORIES: readonly GalleryStory[] = [
  { id: 'CommunityCard', group: 'Cards', title: 'CommunityCard', render: () => <CommunityCardStory /> },
  { id: 'EventCard', group: 'Cards', title: 'EventCard', render: () => <EventCardStory /> },
  { id: 'ConversationCard', group: 'Cards', title: 'ConversationCard', render: () => <ConversationCardStory /> },
  { id: 'ActiveNowCard', group: 'Cards', title: 'ActiveNowCard', render: () => <ActiveNowCardStory /> },
  { id: 'FeedRow', group: 'Cards', title: 'FeedRow', surface: 'panel', render: () => <FeedRowStory /> },
  {
    id: 'EmptyState',
    group: 'Feedback',
    title: `EmptyState (${ILLUSTRATION_KINDS.length})`,
    // Draws one placeholder per kind, matching the number in the title.
    render: () => <EmptyStateStory />,
  },
]
